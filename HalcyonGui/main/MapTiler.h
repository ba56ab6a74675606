#pragma once

#include <QMargins>
#include <QObject>
#include <QRect>
#include <array>

class QMdiArea;
class QMdiSubWindow;

/// Places the two map windows in the workspace. They share it, side by side or one above the other
/// where it is narrow, until the user moves or resizes one of them. From then on both stay where he
/// has put them, and their buttons within the workspace.
class MapTiler : public QObject
{
public:
    MapTiler(QMdiArea *workspace, QMdiSubWindow *first, QMdiSubWindow *second);

    void share();

    /// Where a map window belongs while it is neither minimised nor maximised. It may be elsewhere
    /// at present, because the workspace is too small.
    QRect getPlace(const QMdiSubWindow *frame);
    void setPlace(const QMdiSubWindow *frame, const QRect &place);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    struct Map
    {
        QMdiSubWindow *frame = nullptr;
        QRect place;
        QMargins overhang;    ///< how far the user has pushed it over the workspace's edges
        bool isThere = false; ///< false while it is minimised or maximised, and on the way back
        QRect given;          ///< its geometry when it was put there: another one is the user's
    };

    Map &mapOf(const QObject *frame);
    void put(Map &map);
    void takeUpMove(Map &map);
    void fitToArea();
    void takeBack(); ///< those that are neither minimised nor maximised any more

    QWidget *m_area;
    QRect m_room; ///< the area that the maps were last fitted to
    std::array<Map, 2> m_maps;
};
