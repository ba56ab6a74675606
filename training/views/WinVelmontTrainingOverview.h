#pragma once

#include "training/views/TrainingWindow.h"

#include <QPolygonF>
#include <memory>

class BarCurve;
class PlotPositionMarkerFilter;
class QwtPlot;
class SLPath;
class SLUser;

/// The course of the running training, as bars or as a height profile, with the riders on it and
/// the controller's message across it.
class WinVelmontTrainingOverview : public TrainingWindow
{
    Q_OBJECT

public:
    explicit WinVelmontTrainingOverview(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontTrainingOverview() override;

    /// \a course is read here and in slotCourseChanged(), nowhere else.
    void prepareCourse(const SLPath *course, int courseType, int deviceKind, int riderCount,
                       double maxValue, double minValue, double maxIncline, int minIncline);
    /// A replayed training rides along in slot 1.
    void setGhost(bool on);
    /// Follows the riders and redraws, when anything has changed.
    void updateScales();

    /// Around a change of frames.
    void forgetMoveFilter() { forgetFrame(); }
    void renewMoveFilter();

public slots:
    void setBigDeviceStatus(const QString &status);
    void slotChangeScale(bool inOut); ///< true: a narrower window
    /// Kilometres on a map course, else seconds.
    void setPosition(double position, int user);
    void setPositionName(const QString &name, int user);
    void slotCourseChanged();

private:
    enum class Diagram { None, Power, PowerAndIncline, SpeedAndIncline, Pulse, Heights };

    static Diagram diagramFor(const SLPath &course, int deviceKind);
    const SLUser *riderAtHand() const;
    void readCourseValues();
    void showBars(double maxValue, double minValue, double maxIncline, int minIncline);
    void showHeightProfile();
    void scaleMapCourse(double first, double last);
    void scaleProgram(double first, double last);

    QwtPlot *m_plot;
    PlotPositionMarkerFilter *m_markers;
    BarCurve *m_valueBars = nullptr;
    BarCurve *m_inclineBars = nullptr;
    QPolygonF m_series1, m_series2;

    const SLPath *m_course = nullptr;
    std::unique_ptr<SLUser> m_user;
    Diagram m_diagram = Diagram::None;
    int m_courseType = 0;
    int m_deviceKind = 0;
    int m_riderCount = 0;
    int m_scaleIndex = 2;
    bool m_hasGhost = false;
    bool m_isDirty = true;
};
