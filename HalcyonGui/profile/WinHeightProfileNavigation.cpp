/*
 * Draws the profile and lets the user move about in it: the height axis, the position mark and the
 * zoom. The state is in m_view, m_zoomedWidth and m_mark, and drawing() makes a fresh layout from
 * the profile, the view and the widget size whenever columns and distances must be converted. A
 * mouse press starts positioning or a zoom drag, moves continue it, and the release ends both
 * through endDrag() before it zooms. Changes to the view end in redraw(), which also renews the
 * print preview.
 */
#include "HalcyonGui/profile/WinHeightProfile.h"

#include "HalcyonGui/profile/Event2SignalConverter.h"
#include "base/NumberText.h"
#include "geoobjects/model/Path.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QAction>
#include <QLineEdit>
#include <QMessageBox>
#include <QMouseEvent>
#include <QPainter>
#include <QRubberBand>
#include <QScrollArea>
#include <QScrollBar>

namespace {

constexpr int narrowestBand = 10, widestDrawing = 32767; ///< pixels

HeightAxis typedAxis(const QLineEdit *lower, const QLineEdit *upper)
{
    return {parseInt(lower->text().toStdString()), parseInt(upper->text().toStdString())};
}

} // namespace

// The drawing

ProfileDrawing WinHeightProfile::drawing() const
{
    // The layout takes the size of the widget at this moment, so one obtained before a resize or
    // zoom must not be used afterwards.
    return {m_profile, m_view, m_wid->size()};
}

void WinHeightProfile::slotWidPaintEvent(QPaintEvent *event)
{
    QPainter painter(m_wid);
    drawing().drawProfile(painter, event->rect());
    if (m_mark)
        drawing().drawPositionMark(painter, *m_mark);
}

/// The window's own update() would leave out the surfaces that fill their background.
void WinHeightProfile::redraw()
{
    for (QWidget *surface : findChildren<Event2SignalConverter *>())
        surface->update();
    renewPrintPreview();
}

void WinHeightProfile::fitDrawing()
{
    // The height follows the viewport; the width does too unless the zoom needs more. A viewport
    // of 800 by 300 with a zoomed width of 2400 gives 2400 by 300.
    m_wid->setFixedSize(m_dRight->viewport()->size().expandedTo({m_zoomedWidth, 0}));
    redraw();
}

bool WinHeightProfile::eventFilter(QObject *viewport, QEvent *event)
{
    if (event->type() == QEvent::Resize)
        fitDrawing();
    return QMainWindow::eventFilter(viewport, event);
}

void WinHeightProfile::slotToggleMarkPoints()
{
    m_view.hideLinePoints = !m_view.hideLinePoints;
    // The action means showing the points while the flag means hiding them, hence the negation.
    m_markPointsAction->setChecked(!m_view.hideLinePoints);
    redraw();
}

// The limits of the height axis

void WinHeightProfile::setHeightAxis(const HeightAxis &axis)
{
    // The view and both fields change together, so the fields name the axis actually drawn.
    m_view.heights = axis;
    m_edUBorder->setText(QString::number(axis.upperLimit));
    m_edLBorder->setText(QString::number(axis.lowerLimit));
    redraw();
}

/// With an empty field the axis fits the profile again.
void WinHeightProfile::takeLimits()
{
    if (m_profile.isEmpty())
        return;
    const ProfileSeries &series = m_profile.series;
    // Typed limits in the wrong order leave the axis as it is, without a message; slotSetBorders()
    // is the one that complains.
    const HeightAxis typed = typedAxis(m_edLBorder, m_edUBorder);
    if (m_edUBorder->text().isEmpty() || m_edLBorder->text().isEmpty())
        setHeightAxis(HeightAxis::forHeights(series.getMinValue(), series.getMaxValue()));
    else if (typed.lowerLimit < typed.upperLimit)
        setHeightAxis(typed);
}

void WinHeightProfile::slotSetBorders()
{
    const HeightAxis typed = typedAxis(m_edLBorder, m_edUBorder);
    const bool isFilled = !m_edUBorder->text().isEmpty() && !m_edLBorder->text().isEmpty();
    if (isFilled && typed.lowerLimit < typed.upperLimit)
        return setHeightAxis(typed);

    // The fields get back the axis in force before the box opens, so nothing reads the refused
    // limits while it is open.
    setHeightAxis(m_view.heights);
    QMessageBox::warning(this, tr("Achtung"),
                         isFilled
                             ? tr("Die obere Darstellungsgrenze muss größer als die untere sein")
                             : tr("Beide Felder müssen ausgefüllt sein"));
}

// The position mark

void WinHeightProfile::slotSetPositionClk(int x)
{
    const ProfileDrawing layout = drawing();
    const int endX = int(layout.xOf(m_profile.totalLength()));
    if (m_profile.isEmpty() || x < ProfileDrawing::marginLeft || x > endX)
        return;

    // Repaints only a strip around the mark: at column 200, the columns 198 to 203. It runs once
    // before the change to wipe the old mark and once after it to draw the new one.
    const auto redrawMark = [&] {
        if (m_mark)
            m_wid->update(int(layout.xOf(*m_mark)) - 2, 0, 6, m_wid->height());
    };
    redrawMark();
    // endX is cut to a whole column and could stand for a little less than the full length, so the
    // last column is set to the exact end.
    m_mark = x == endX ? m_profile.totalLength() : layout.distanceAt(x);
    redrawMark();
    updateMarkValues();
    showMarkOnMap();
}

void WinHeightProfile::showMarkOnMap()
{
    Path *line = path();
    if (!line || !m_mark || !m_coupleAction->isChecked() || !isVisible())
        return;
    const P2D position = m_profile.placeAt(*m_mark).position;
    // The marker and the camera get the same whole coordinates.
    const int x = int(position.x), y = int(position.y);
    line->setMarkPosition(P2D(x, y));
    line->setMarkVisible(true);
    emit setCameraPosition(x, y);
}

void WinHeightProfile::clearPathMarker()
{
    Path *line = path();
    if (!line)
        return;
    line->setMarkVisible(false);
    if (g_view2D)
        g_view2D->redraw();
}

void WinHeightProfile::slotConnectTo2D()
{
    // Serves both states of the action: the marker goes first, and showMarkOnMap() sets it again
    // only while coupling is on.
    clearPathMarker();
    showMarkOnMap();
}

// The zoom

void WinHeightProfile::drawZoomRectangle(int endX)
{
    const QRect plot = drawing().plotArea();
    // The drag may go either way, so the ends are sorted. The drag must have begun, as
    // m_dragStartX is read without a check.
    const auto [left, right] = std::minmax(*m_dragStartX, endX);
    m_zoomBand->setGeometry(plot & QRect(left, plot.top(), right - left, plot.height()));
    m_zoomBand->show();
}

void WinHeightProfile::zoomIn(int fromX, int toX)
{
    // Read before the zoom changes, as the same column means another distance afterwards.
    const double firstDistance = drawing().distanceAt(fromX);
    // The band is stretched to the width of the view: 801 pixels and a band of 200 give a zoom of
    // 4 and a drawing of 3204 pixels. Bands under ten pixels count as ten, which also rules out a
    // division by zero.
    m_view.zoom = (m_wid->width() - 1.0) / std::max(toX - fromX, narrowestBand);
    m_zoomedWidth = std::min(int(m_wid->width() * m_view.zoom), widestDrawing);
    // The drawing must have its new width before the scroll position is worked out from it.
    fitDrawing();
    m_dRight->horizontalScrollBar()->setValue(qRound(drawing().xOf(firstDistance))
                                              - ProfileDrawing::marginLeft);
}

void WinHeightProfile::zoomOut()
{
    m_view.zoom = 1;
    m_zoomedWidth = 0;
    fitDrawing();
}

// The mouse: the left button moves the mark, the right one zooms

void WinHeightProfile::slotMousePressed(QMouseEvent *event)
{
    if (m_profile.isEmpty())
        return;
    if (event->button() == Qt::LeftButton) {
        m_wid->setCursor(Qt::SplitHCursor);
        m_positioning = true;
        slotSetPositionClk(event->x());
    } else if (event->button() == Qt::RightButton && m_zoomedWidth == 0) {
        m_wid->setCursor(QIcon(":/icons/zoom-in.svg").pixmap(32));
        // Only an unzoomed drawing starts a drag. When zoomed, m_dragStartX stays empty, which the
        // release takes as the wish to zoom out.
        m_dragStartX = std::max(event->x(), ProfileDrawing::marginLeft);
    }
}

void WinHeightProfile::slotMouseMoved(QMouseEvent *event)
{
    if (m_dragStartX)
        drawZoomRectangle(event->x());
    if (m_positioning) {
        const int endX = int(drawing().xOf(m_profile.totalLength()));
        // Dragging past an end holds the mark there; slotSetPositionClk() alone would ignore such
        // a column.
        slotSetPositionClk(std::clamp(event->x(), ProfileDrawing::marginLeft, endX));
    }
}

void WinHeightProfile::slotMouseReleased(QMouseEvent *event)
{
    // Copied first because endDrag() resets it.
    const std::optional<int> startX = m_dragStartX;
    endDrag();
    if (event->button() != Qt::RightButton)
        return;

    const int endX = std::clamp(event->x(), ProfileDrawing::marginLeft, m_wid->width() - 1);
    // A right click without movement on an unzoomed drawing has equal ends and does nothing.
    if (!startX)
        zoomOut();
    else if (*startX != endX)
        zoomIn(std::min(*startX, endX), std::max(*startX, endX));
}

void WinHeightProfile::endDrag()
{
    m_wid->setCursor(Qt::ArrowCursor);
    m_zoomBand->hide();
    m_positioning = false;
    m_dragStartX.reset();
}
