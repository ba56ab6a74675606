/*
 * Sorts values into seven coloured zones and paints the legends and charts that use them. A zone
 * number from zoneOf is the index into both zoneColors and the legend, which ties a bar to its
 * legend entry. The bar charts pick one sample for each pixel column, turn it into a share of the
 * range with shareOf and leave the scaling to drawBar; the time plot draws a line instead and adds
 * a time axis.
 */
#include "HalcyonGui/profile/ZoneCharts.h"

#include "HalcyonGui/profile/ProfileSeries.h"

#include <QPainter>
#include <algorithm>
#include <limits>

namespace {

constexpr QRgb zoneColors[] = {qRgb(166, 245, 46), qRgb(245, 245, 46), qRgb(245, 219, 46),
                               qRgb(245, 185, 46), qRgb(245, 120, 46), qRgb(245, 50, 46),
                               qRgb(179, 13, 9)};

// 0 at the bottom, 1 at the top: 150 between 100 and 200 gives 0.5. A range without extent gives 0
// instead of a division by zero. Values outside the range give shares below 0 or above 1.
double shareOf(double value, double bottom, double top)
{
    return top == bottom ? 0 : (value - bottom) / (top - bottom);
}

Zones divideRange(const std::vector<int> &values)
{
    Zones zones;
    if (!values.empty()) {
        zones.bottom = *std::min_element(values.begin(), values.end());
        zones.top = *std::max_element(values.begin(), values.end());
    }
    // The division drops the remainder, which goes to the last zone. Values from 100 to 175 give a
    // width of 10: six zones up to 160, and the seventh runs to 175.
    const int width = (zones.top - zones.bottom) / 7;
    for (int i = 0; i < 7; ++i) {
        const int begin = zones.bottom + i * width, end = i < 6 ? begin + width : zones.top;
        if (i < 6)
            zones.ends[i] = end;
        // From the second zone on, the text starts one higher, so that no number is printed in two
        // ranges.
        zones.legend << QString("%1 - %2").arg(i == 0 ? begin : begin + 1).arg(end);
    }
    return zones;
}

void drawBar(QPainter &painter, int x, int fullHeight, double share, int zone)
{
    // The clamp keeps values beyond a fixed scale, such as a pulse above 200, within the chart. As
    // y grows downwards, the bar starts at fullHeight - height: a share of 0.25 of 80 pixels fills
    // 20 from y = 60.
    const int height = int(std::clamp(share, 0.0, 1.0) * fullHeight);
    painter.fillRect(x, fullHeight - height, 1, height, QColor(zoneColors[zone]));
}

void useSmallWhiteLetters(QPainter &painter)
{
    QFont font = painter.font();
    font.setPixelSize(10);
    painter.setFont(font);
    painter.setPen(Qt::white);
}

void drawTimeAxis(QPainter &painter, const QRect &plot, double tourMinutes)
{
    const int left = plot.left(), bottom = plot.top() + plot.height() + 5;
    useSmallWhiteLetters(painter);
    painter.drawLine(left, bottom, left + plot.width(), bottom);
    painter.setPen(QPen(Qt::white, 1, Qt::DotLine));
    // Eleven marks divide the tour into tenths. For a tour of 95 minutes the fifth mark stands at
    // 47.5, rounded to 48 and written as "0:48h", and the last one reads "1:35h".
    for (int i = 0; i <= 10; ++i) {
        const int x = left + plot.width() * i / 10;
        const qint64 minutes = qRound64(tourMinutes * i / 10);
        const QString text = QString::asprintf("%lld:%02lldh", minutes / 60, minutes % 60);
        // The furthest start at which the text still ends 19 pixels right of the plot. With the
        // margins of drawTimePlot that is the last pixel column of the surface.
        const int lastX = left + plot.width() + 19 - painter.fontMetrics().horizontalAdvance(text);
        painter.drawLine(x, bottom, x, plot.top());
        painter.drawText(std::min(x - 10, lastX), bottom + 12, text);
    }
}

} // namespace

Zones Zones::ofGradient()
{
    // min() is the smallest positive normal double and not the most negative one, so a gradient of
    // exactly 0 falls into zone 0 and a slight climb into zone 1. Bottom and top stay 0, since
    // drawGradientPlot scales its bars by height.
    return {{std::numeric_limits<double>::min(), 5, 10, 15, 20, 30},
            {tr("< 0 %"), tr("0 - 4 %"), tr("5 - 9 %"), tr("10 - 14 %"), tr("15 - 19 %"),
             tr("20 - 29 %"), tr("> 30 %")}};
}

Zones Zones::ofChannel(CicloChannel channel, const std::vector<int> &values)
{
    // Pulse, temperature and cadence have a fixed scale that ignores the values, so the charts of
    // different tours can be compared.
    switch (channel) {
    case CicloChannel::Pulse:
        return {{80, 100, 120, 140, 160, 180},
                {"60 - 80", "80 - 100", "100 - 120", "120 - 140", "140 - 160", "160 - 180",
                 "180 - 200"},
                60,
                200};
    case CicloChannel::Temperature:
        return {{-10, 0, 10, 20, 30, 40},
                {"< -10° ", "-9 - 0°", "1 - 10°", "11 - 20°", "21 - 30°", "31 - 40°", "> 41°"},
                -20,
                60};
    case CicloChannel::Cadence:
        return {
            {36, 71, 106, 141, 176, 211},
            {"0 - 35", "36 - 70", "71 - 105", "106 - 140", "141 - 175", "176 - 210", "211 - 240"},
            0,
            240};
    default:
        return divideRange(values);
    }
}

int Zones::zoneOf(double value) const
{
    // The first end above the value gives the zone, so the ends must ascend. A gradient of 12
    // passes the ends up to 10 and stops at 15, which is index 3. Beyond the last end the result
    // is 6.
    return std::upper_bound(ends.begin(), ends.end(), value) - ends.begin();
}

void drawLegend(QPainter &painter, const Zones &zones)
{
    useSmallWhiteLetters(painter);
    for (int zone = 0; zone < zones.legend.size(); ++zone) {
        const int y = 5 + 15 * zone;
        painter.fillRect(5, y, 10, 10, QColor(zoneColors[zone]));
        painter.drawText(20, y + 10, zones.legend[zone]);
    }
}

void drawChannelPlot(QPainter &painter, QSize size, const std::vector<int> &values,
                     const Zones &zones)
{
    if (values.empty())
        return;
    for (int x = 0; x < size.width(); ++x) {
        // As x stays below the width, the index stays below the number of values. With 1000 values
        // on 400 pixels, column 100 shows value 250; with fewer values than pixels, values repeat.
        const int value = values[values.size() * x / size.width()];
        drawBar(painter, x, size.height(), shareOf(value, zones.bottom, zones.top),
                zones.zoneOf(value));
    }
}

void drawGradientPlot(QPainter &painter, QSize size, const ProfileSeries &series)
{
    // Each bar needs a point and its successor.
    if (series.getNumPoints() < 2)
        return;
    const Zones zones = Zones::ofGradient();
    const double lowest = series.getMinValue(), highest = series.getMaxValue();
    for (int x = 0; x < size.width(); ++x) {
        // Scaling by one less than the number of points keeps index + 1 within the series. The
        // 64-bit product cannot overflow for long series.
        const int index = int(qint64(series.getNumPoints() - 1) * x / size.width());
        const P2D from = series.getPoint(index), to = series.getPoint(index + 1);
        drawBar(painter, x, size.height(), shareOf(from.y, lowest, highest),
                zones.zoneOf(series.getGradientBetween(from.x, to.x)));
    }
}

void drawTimePlot(QPainter &painter, QSize size, const ProfileSeries &series)
{
    const std::vector<double> &minutes = series.getCumulativeMinutes();
    if (minutes.empty())
        return;
    // 10 pixels stay free at the left and top, 20 at the right and bottom, where the time axis
    // puts its labels.
    const QRect plot(10, 10, size.width() - 30, size.height() - 30);
    const double lowest = series.getMinValue(), highest = series.getMaxValue();
    // The line starts in the top left corner of the plot, so line.last() exists for the first
    // comparison below.
    QPolygon line({plot.topLeft()});
    // The minutes must hold an entry for each point of the series, as both are read with the same
    // index.
    for (int i = 0; i < series.getNumPoints(); ++i) {
        const double depth = 1 - shareOf(series.getPoint(i).y, lowest, highest);
        const QPoint point(plot.left() + int(plot.width() * shareOf(minutes[i], 0, minutes.back())),
                           plot.top() + int(plot.height() * depth));
        // Neighbouring points that fall on the same pixel are added once, which keeps the line
        // short for long series.
        if (point != line.last())
            line << point;
    }
    painter.setPen(Qt::red);
    painter.drawPolyline(line);
    drawTimeAxis(painter, plot, minutes.back());
}
