/*
 * Fills the status bar with a read-out that takes all the free width, and two labels on the right
 * that are hidden until showDataState() has something to report. The read-out gives way when the
 * window gets narrow.
 */
#include "HalcyonGui/map/MapStatusBar.h"

#include "HalcyonGui/map/MapTexts.h"
#include "core/VersionControl.h"

#include <QLabel>
#include <QPainter>
#include <QStatusBar>

namespace {

class ElidedLabel : public QLabel
{
public:
    // With a minimum width of 0, a long text cannot keep the window from being made narrower.
    QSize minimumSizeHint() const override { return {0, QLabel::minimumSizeHint().height()}; }

protected:
    void paintEvent(QPaintEvent *) override
    {
        const QRect area = contentsRect();
        // Shortened anew at each painting, so the text fits after a change of size too; text()
        // itself stays whole.
        QPainter(this).drawText(area, Qt::AlignLeft | Qt::AlignVCenter,
                                fontMetrics().elidedText(text(), Qt::ElideLeft, area.width()));
    }
};

/// Takes no room while it has nothing to tell.
QLabel *addDataLabel(QStatusBar *bar, const char *name, MapText text, int minimumWidth)
{
    // The bar's parent decides between the 2D and the 3D translation, so it has to be the map
    // window.
    auto *label = new QLabel(mapText(bar->parent(), text));
    label->setObjectName(name);
    label->setAlignment(Qt::AlignCenter);
    label->setMinimumSize(minimumWidth, 15);
    bar->addPermanentWidget(label);
    label->hide();
    return label;
}

} // namespace

MapStatusBar::MapStatusBar(QStatusBar *bar)
    : m_text(new ElidedLabel), m_loading(addDataLabel(bar, "DataLoading", MapText::Loading, 70)),
      m_missing(addDataLabel(bar, "MissingData", MapText::DataMissing, 100))
{
    m_text->setObjectName("ReadOut");
    m_text->setContentsMargins(4, 0, 4, 0);
    bar->addWidget(m_text, 1);
}

void MapStatusBar::showText(const QString &text)
{
    m_text->setText(text);
}

void MapStatusBar::showDataState(bool isLoading, bool isMissing)
{
    // In an edition without these labels both stay hidden, whatever the state.
    const bool hasLabels = VersionControl::instance()->hasLoadingLabels();
    m_loading->setVisible(hasLabels && isLoading);
    m_missing->setVisible(hasLabels && isMissing);
}
