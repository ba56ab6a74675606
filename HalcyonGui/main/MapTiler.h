#pragma once

#include <QObject>
#include <QRect>
#include <array>

class QMdiArea;
class QMdiSubWindow;

/// Shares the workspace between the two map windows: side by side, or one above the other where it
/// is narrow. They follow its size until somebody moves, resizes or hides one of them.
class MapTiler : public QObject
{
public:
    MapTiler(QMdiArea *workspace, QMdiSubWindow *first, QMdiSubWindow *second);

    void tile();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool isUntouched() const;

    QWidget *m_area;
    std::array<QMdiSubWindow *, 2> m_frames;
    std::array<QRect, 2> m_places; ///< where tile() has left them
};
