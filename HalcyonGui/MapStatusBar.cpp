/*
 * Fits a text into the room beside two data state labels, which are made when a state is first
 * reported, and only where VersionControl has them.
 */
#include "HalcyonGui/MapStatusBar.h"

#include "core/VersionControl.h"

#include <QLabel>
#include <QStatusBar>

void MapStatusBar::showText(const QString &text)
{
    // The labels sit at the right end, so all from m_loading's left edge on is taken: with a width
    // of 800 and x at 600, that is 200 pixels.
    const int labels = m_missing ? m_bar->width() - m_loading->x() : 0;
    const int margin = m_bar->fontMetrics().averageCharWidth() * 3;
    m_bar->showMessage(
        m_bar->fontMetrics().elidedText(text, Qt::ElideMiddle, m_bar->width() - labels - margin));
}

void MapStatusBar::showDataState(bool isLoading, bool isMissing)
{
    if (!VersionControl::instance()->hasLoadingLabels())
        return;
    if (!m_loading) {
        m_loading = addLabel("DataLoading", 70);
        m_missing = addLabel("MissingData", 100);
    }
    m_loading->setText(isLoading ? tr("Lade Daten") : " ");
    m_missing->setText(isMissing ? tr("Detaildaten fehlen") : " ");
}

QLabel *MapStatusBar::addLabel(const char *name, int minimumWidth)
{
    auto *label = new QLabel(m_bar);
    label->setObjectName(name);
    label->setAlignment(Qt::AlignCenter);
    label->setMinimumSize(minimumWidth, 15);
    m_bar->addPermanentWidget(label);
    return label;
}
