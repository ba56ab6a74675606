#pragma once

#include "integration/HalcyonFacade.h"
#include "integration/ProjectCourses.h"
#include "integration/RiderMarkers.h"

#include <QRect>
#include <memory>

class CourseLine;
class LentWindow;
class MapProgramPause;
class ScreenInlays;

/// The map program as the host of the training module: it starts the module in place of the main
/// window, lends it both map windows, and does on the map what the module asks for through
/// HostCallbacks, where each request is described. GUI thread only.
class VelmontFacade : public HalcyonFacade
{
public:
    VelmontFacade(QApplication *owner, QWidget *mainWindow);
    ~VelmontFacade() override;

    /// Whether the driver of the training devices lies in the module's install folder.
    bool isAvailable() const { return m_isAvailable; }
    bool isRunning() const { return m_isRunning; }

    void startModule() override;
    /// The module's end, after its window was closed; the two map windows come back afterwards.
    void close() override;

    /// Without bars and deaf to mouse and keys, until it is returned.
    QWidget *dock2DWindow();
    QWidget *dock3DWindow();
    void return2DWindow();
    void return3DWindow();

    quint16 getLangID() const;
    QString getLanguageShortName() const;

    SLPath *getPath(const QString &idText) { return m_courses.getPath(idText); }
    void showPath(const SLPath *course);
    /// Shows copies of the paths in the profile diagram, over \a trainingWindow.
    void openProfile(const std::vector<SLPath *> &paths, QWidget *trainingWindow);

    V3D get3DFrom2D(double x, double y) const;
    void set3DPosition(const P3D &eye, const P3D &target);
    void update2D();
    void update3D();

    // Markers and inlays exist only while the module runs; else these do nothing.
    void setPosition(double x, double y, int rider);
    void setPositionName(const QString &name, int rider);
    void setPositionSize(double size, double distance);
    void hideAllPositions();
    const RiderMarkers *getMarkers() const { return m_markers.get(); }

    bool setInlayPOIText(int id, const QString &text1, const QString &text2);
    void showInlayPOI(int id);
    void hideInlayPOI(int id);
    void hideInlayPOIs();
    void setInlayPOIPositions();
    void showBottomBackground();

private:
    void offerCourses();
    void closeProfile();

    bool m_isAvailable = false, m_isRunning = false;
    std::unique_ptr<MapProgramPause> m_pause;
    std::unique_ptr<LentWindow> m_lent2D, m_lent3D;
    std::unique_ptr<RiderMarkers> m_markers;
    std::unique_ptr<ScreenInlays> m_inlays;
    ProjectCourses m_courses;

    std::vector<std::unique_ptr<CourseLine>> m_profileLines;
    QRect m_profileFrame; ///< before the module took the diagram; null while it has not
    QMetaObject::Connection m_profileClosed;
};

/// The one facade; null before and after the main window.
extern VelmontFacade *g_velmontFacade;
