#pragma once

#include <QObject>

class QAbstractScrollArea;

/// In a scrolling \a area the mouse wheel only scrolls: it never changes what a control in there is
/// set to, focused or not, nor moves the focus. Belongs to the area.
class WheelGuard : public QObject
{
public:
    explicit WheelGuard(QAbstractScrollArea *area);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QAbstractScrollArea *m_area;
};
