#pragma once

#include "gps/heartrate/CicloHac.h"

#include <QCoreApplication>
#include <QSize>
#include <QStringList>

class ProfileSeries;
class QPainter;

/// Seven zones, coloured from green to dark red, into which the values of a chart fall.
struct Zones
{
    Q_DECLARE_TR_FUNCTIONS(WinHeightProfile)

public:
    std::array<double, 6> ends{}; ///< each is the first value of the next zone
    QStringList legend;
    int bottom = 0, top = 0; ///< the values of no bar and of a full one

    static Zones ofGradient();
    /// Those of altitude and speed divide the range of the \a values.
    static Zones ofChannel(CicloChannel channel, const std::vector<int> &values);

    int zoneOf(double value) const; ///< 0 to 6
};

// The charts below the profile, on a black ground. Without values they stay empty.
void drawLegend(QPainter &painter, const Zones &zones);
void drawChannelPlot(QPainter &painter, QSize size, const std::vector<int> &values,
                     const Zones &zones);
/// The height as a bar in the colour of the gradient.
void drawGradientPlot(QPainter &painter, QSize size, const ProfileSeries &series);
/// The height over the tour time.
void drawTimePlot(QPainter &painter, QSize size, const ProfileSeries &series);
