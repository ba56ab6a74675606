#pragma once

#include <QTime>
#include <qwt_scale_draw.h>

/// Labels an axis of seconds with times.
class TimeScaleDraw : public QwtScaleDraw
{
public:
    /// A null \a base is midnight; \a format is QTime's, such as "hh:mm".
    TimeScaleDraw(const QTime &base, const QString &format) : m_base(base), m_format(format) {}

    QwtText label(double value) const override
    {
        return (m_base.isNull() ? QTime(0, 0) : m_base).addSecs(int(value)).toString(m_format);
    }

private:
    QTime m_base;
    QString m_format;
};
