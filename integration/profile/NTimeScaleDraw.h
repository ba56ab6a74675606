#pragma once

#include <qwt_scale_draw.h>

/// Labels an axis of the profile diagrams: with numbers and their unit, or minutes as "hh:mm:ss".
class NTimeScaleDraw : public QwtScaleDraw
{
public:
    NTimeScaleDraw(bool timeMode, int labelDecimals, const QString &unitSuffix)
        : m_timeMode(timeMode), m_labelDecimals(labelDecimals), m_unitSuffix(unitSuffix)
    {
    }

    void setTimeMode(bool timeMode);
    /// As many decimals as tell the labels of a visible range of that width apart.
    void setPrecisionForRange(double range);

    QwtText label(double value) const override;

private:
    bool m_timeMode;
    int m_labelDecimals;
    QString m_unitSuffix;
};
