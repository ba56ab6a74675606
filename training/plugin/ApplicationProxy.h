#pragma once

#include "training/plugin/HostCallbacks.h"

#include <QPointer>
#include <QString>
#include <memory>
#include <vector>

class ApplicationKeyFilter;
class QApplication;
class SLAutomaticLogout;
class WidgetMoveFilter;
class WinVelmontMain;
struct CourseHeader;

/// Stands between the training module and the program that it runs in, its host: holds what the
/// host has handed over, knows the module's folders, starts and ends the module. GUI thread only.
class ApplicationProxy
{
public:
    /// Made at the first call and never destroyed.
    static ApplicationProxy *instance();
    virtual ~ApplicationProxy();

    // What the host calls.

    /// May be changed at any time.
    HostCallbacks &callbacks() { return m_callbacks; }
    /// Finds the folders and keeps the three objects, which stay the host's. The windows may be
    /// null; they lie in the module's main window from execute() until the module ends.
    void initialize(QApplication *application, QWidget *window2D, QWidget *window3D);
    void initFolders();
    /// Copies the headers. Replaced copies live until the module ends: a list may still show them.
    void setCourseHeaders(const std::vector<CourseHeader *> &headers);
    /// Starts the module unless it runs. It ends when its main window is closed.
    void execute();
    /// Frees the paths of openProfile() and gives the panel keys back to the main window.
    void profileClosed();

    // The module's life.

    bool isRunning() const { return m_isRunning; }
    /// Whether the host is the map program, where a few things differ: see core/ProgramKind.h.
    bool isMapProgram() const;
    QString getModuleVersion() const { return isMapProgram() ? "1.0.6" : "1.1.2"; }
    void shutdown();
    WinVelmontMain *getMainWindow() const { return m_mainWindow; } ///< null before the first start
    void setMainWindow(WinVelmontMain *window) { m_mainWindow = window; }
    ApplicationKeyFilter *getKeyFilter() const; ///< null unless running
    SLAutomaticLogout *getAutomaticLogout() const { return m_automaticLogout.get(); } ///< likewise
    void setAutoLogoutActive(bool on);

    /// Report the moves of the frame around a map window to the window manager.
    void installWin2DMoveFilter();
    void installWin3DMoveFilter();
    void removeWin2DMoveFilter();
    void removeWin3DMoveFilter();

    // Folders end with a separator. The install folder is empty when it is not known.

    static QString findInstallDir(); ///< without making the other folders
    QString getInstallDir() const { return m_installDir; }
    QString getDataDir() const { return m_dataDir; }
    QString getDocumentsDir() const { return m_documentsDir; }
    QString getHelpFile() const;

    // What the module asks of the host: see HostCallbacks. Without the callback nothing happens,
    // and the result is 0, false or German.

    QApplication *getApplication() const { return m_application; }
    QWidget *getHost2DWindow() const { return m_window2D; }
    QWidget *getHost3DWindow() const { return m_window3D; }
    void returnWin2D();
    void returnWin3D();
    quint16 getLangID() const;

    std::vector<CourseHeader *> getCourseHeaders() const; ///< they stay the proxy's
    SLPath *getCoursePath(const QString &id);             ///< the host's, or null
    int showPath(SLPath *course);
    void center2DOnPath(SLPath *course);
    /// Takes the paths over.
    void openProfile(const std::vector<SLPath *> &paths);

    void setPosition(double x, double y, int rider);
    void setPositionName(const QString &label, int rider);
    void setPositionSize(double size, double second);
    void hideAllPositions();
    V3D get3DFrom2D(double x, double y);
    void set3DPosition(double eyeX, double eyeY, double eyeZ, double targetX, double targetY,
                       double targetZ);
    void update2D();
    void update3D();

    bool setInlayPOIText(int inlay, const QString &firstLine, const QString &secondLine);
    void showInlayPOI(int inlay);
    void hideInlayPOI(int inlay);
    void hideInlayPOIs();
    void setInlayPOIPositions();
    void showBottomBackground();

private:
    ApplicationProxy();
    void connectKeys();

    QString m_installDir, m_dataDir, m_documentsDir;
    QApplication *m_application = nullptr;
    QWidget *m_window2D = nullptr, *m_window3D = nullptr;
    /// A filter is a child of what it watches and may go with it.
    QPointer<WidgetMoveFilter> m_moveFilter2D, m_moveFilter3D;
    bool m_isRunning = false;
    WinVelmontMain *m_mainWindow = nullptr;
    QPointer<ApplicationKeyFilter> m_keyFilter;
    std::unique_ptr<SLAutomaticLogout> m_automaticLogout;
    std::vector<std::unique_ptr<CourseHeader>> m_courseHeaders, m_replacedHeaders;
    std::vector<std::unique_ptr<SLPath>> m_profilePaths;
    HostCallbacks m_callbacks;
};
