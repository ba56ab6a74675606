#pragma once

#include <QObject>

#include <functional>

/// Tells a widget that the release of a held mouse button will not reach it: a dialog or a menu
/// has opened, or the widget was hidden. It belongs to the widget.
class DragWatch : public QObject
{
public:
    DragWatch(QWidget *widget, std::function<void()> breakOff);
    bool isHeld() const { return m_isHeld; } ///< whether a button is, that was pressed there

protected:
    bool eventFilter(QObject *receiver, QEvent *event) override;

private:
    bool takesTheRelease(const QObject *receiver, const QEvent *event) const;
    void setHeld(bool isHeld);

    std::function<void()> m_breakOff;
    bool m_isHeld = false;
};
