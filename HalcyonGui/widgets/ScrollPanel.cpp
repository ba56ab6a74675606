#include "HalcyonGui/widgets/ScrollPanel.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QEvent>
#include <QScrollBar>
#include <QTabBar>

namespace {

bool wouldChange(const QWidget *control)
{
    return qobject_cast<const QAbstractSpinBox *>(control)
           || qobject_cast<const QComboBox *>(control) || qobject_cast<const QTabBar *>(control)
           || (qobject_cast<const QAbstractSlider *>(control)
               && !qobject_cast<const QScrollBar *>(control));
}

/// Leaves the wheel to the panel. Controls may come into it at any time, so the whole program's
/// events are looked through.
class WheelGuard : public QObject
{
public:
    explicit WheelGuard(QWidget *panel) : QObject(panel), m_panel(panel)
    {
        qApp->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const bool isWheel = event->type() == QEvent::Wheel;
        if ((!isWheel && event->type() != QEvent::Show) || !watched->isWidgetType())
            return false;
        auto *control = static_cast<QWidget *>(watched);
        if (control == m_panel || !m_panel->isAncestorOf(control))
            return false;
        if (isWheel && wouldChange(control)) {
            event->ignore(); // it goes on to the parents
            return true;
        }
        if (control->focusPolicy() == Qt::WheelFocus) // the next key would be for the control
            control->setFocusPolicy(Qt::StrongFocus);
        return false;
    }

private:
    QWidget *m_panel;
};

} // namespace

ScrollPanel::ScrollPanel(QWidget *parent) : QScrollArea(parent)
{
    new WheelGuard(this);
    setFrameShape(NoFrame);
    setFocusPolicy(Qt::NoFocus);
    setWidgetResizable(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Preferred);
}

QSize ScrollPanel::sizeHint() const
{
    return widget() ? widget()->sizeHint().expandedTo(widget()->minimumSize()) : QSize();
}

QSize ScrollPanel::minimumSizeHint() const
{
    QSize size = QScrollArea::minimumSizeHint();
    if (widget()) {
        size.setWidth(std::max(widget()->minimumSizeHint().width(), widget()->minimumWidth())
                      + verticalScrollBar()->sizeHint().width());
    }
    return size;
}

bool ScrollPanel::viewportEvent(QEvent *event)
{
    if (event->type() == QEvent::LayoutRequest)
        updateGeometry();
    return QScrollArea::viewportEvent(event);
}
