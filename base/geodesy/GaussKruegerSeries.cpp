#include "base/geodesy/GaussKruegerSeries.h"

#include "base/geodesy/GeoDatumConverter.h"

#include <cmath>

GaussKruegerSeries::GaussKruegerSeries(const Ellipsoid &ellipsoid)
{
    const double a = ellipsoid.semiMajorAxis, b = a * (1 - ellipsoid.flattening);
    const double e2 = (a * a - b * b) / (b * b), e4 = e2 * e2, e6 = e4 * e2, e8 = e4 * e4;
    const double c = a * a / b;
    m_secondEccentricity2 = e2;
    m_polarRadius = c;

    m_arc[0] = c * (1 - 3.0 / 4 * e2 + 45.0 / 64 * e4 - 175.0 / 256 * e6 + 11025.0 / 16384 * e8);
    m_arc[1] = c * (-3.0 / 8 * e2 + 15.0 / 32 * e4 - 525.0 / 1024 * e6 + 2205.0 / 4096 * e8);
    m_arc[2] = c * (15.0 / 256 * e4 - 105.0 / 1024 * e6 + 2205.0 / 16384 * e8);
    m_arc[3] = c * (-35.0 / 3072 * e6 + 315.0 / 12288 * e8);

    m_footpoint[0] = 3.0 / 8 * e2 - 3.0 / 16 * e4 + 213.0 / 2048 * e6 - 255.0 / 4096 * e8;
    m_footpoint[1] = 21.0 / 256 * e4 - 21.0 / 256 * e6 + 533.0 / 8192 * e8;
    m_footpoint[2] = 151.0 / 6144 * e6 - 453.0 / 12288 * e8;
}

double GaussKruegerSeries::meridianArc(double latitude) const
{
    return m_arc[0] * latitude + m_arc[1] * std::sin(2 * latitude)
           + m_arc[2] * std::sin(4 * latitude) + m_arc[3] * std::sin(6 * latitude);
}

void GaussKruegerSeries::forward(double latitude, double longitude, double &x, double &y) const
{
    const double cosine = std::cos(latitude), t = std::tan(latitude), t2 = t * t, t4 = t2 * t2;
    const double eta2 = m_secondEccentricity2 * cosine * cosine;
    const double n = m_polarRadius / std::sqrt(1 + eta2);
    const double l = longitude * cosine, l2 = l * l;

    x = meridianArc(latitude)
        + n * t * l2
              * (1.0 / 2 + l2 * (5 - t2 + 9 * eta2) / 24 + l2 * l2 * (61 - 58 * t2 + t4) / 720);
    y = n * l
        * (1 + l2 * (1 - t2 + eta2) / 6
           + l2 * l2 * (5 - 18 * t2 + t4 + eta2 * (14 - 58 * t2)) / 120);
}

void GaussKruegerSeries::inverse(double x, double y, double &latitude, double &longitude) const
{
    const double sigma = x / m_arc[0];
    const double footpoint = sigma + m_footpoint[0] * std::sin(2 * sigma)
                             + m_footpoint[1] * std::sin(4 * sigma)
                             + m_footpoint[2] * std::sin(6 * sigma);

    const double cosine = std::cos(footpoint), t = std::tan(footpoint), t2 = t * t, t4 = t2 * t2;
    const double eta2 = m_secondEccentricity2 * cosine * cosine, v2 = 1 + eta2;
    const double d = y / (m_polarRadius / std::sqrt(v2)), d2 = d * d;

    latitude = footpoint
               + t * d2
                     * (-v2 / 2 + d2 * (5 + 3 * t2 + 6 * eta2 - 6 * t2 * eta2) / 24
                        - d2 * d2 * (61 + 90 * t2 + 45 * t4) / 720);
    longitude =
        d / cosine * (1 - d2 * (1 + 2 * t2 + eta2) / 6 + d2 * d2 * (5 + 28 * t2 + 24 * t4) / 120);
}
