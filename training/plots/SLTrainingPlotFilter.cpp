/*
 * Paints the legend's entries one below the other and turns a click on one into a change of the
 * active scale. Painting and clicking both use entryRect, so what is seen is what can be hit.
 */
#include "training/plots/SLTrainingPlotFilter.h"

#include "training/plots/PlotSupport.h"

#include <QMouseEvent>
#include <QPainter>
#include <qwt_plot.h>

QRect SLTrainingPlotFilter::entryRect(int index) const
{
    const QFontMetrics metrics = plot().canvas()->fontMetrics();
    return {10, 5 + index * metrics.height(), metrics.horizontalAdvance(m_labels[index]),
            metrics.height()};
}

void SLTrainingPlotFilter::paintOverlay(QPainter &painter)
{
    for (int i = 0; i < m_count; ++i) {
        painter.setPen(textColorFor(m_colors[i]));
        painter.drawText(entryRect(i), Qt::AlignLeft | Qt::TextDontClip, m_labels[i]);
        painter.setPen(Qt::black);
        // Scales count from 1, entries from 0.
        if (i + 1 == m_activeScale)
            painter.drawRect(entryRect(i));
    }
}

void SLTrainingPlotFilter::mouseReleased(const QMouseEvent &event)
{
    for (int i = 0; i < m_count; ++i) {
        // A click on the entry that is already active emits nothing.
        if (entryRect(i).contains(event.pos()) && m_activeScale != i + 1) {
            m_activeScale = i + 1;
            emit activScaleChanged(m_activeScale);
        }
    }
}
