#pragma once

#include <QMainWindow>

class DeviceBase;
class QMdiArea;
class QMdiSubWindow;
class SLPath;
class SLUser;
class SLWindowManager;
class WinVelmontDeviceStatus;
class WinVelmontPrintViewer;
class WinVelmontPWCResult;
class WinVelmontSelectTraining;
class WinVelmontTextMode;
class WinVelmontTraining;
class WinVelmontTrainingOverview;
class WinVelmontTrainingStatus;
class WinVelmontUserStatus;

/// The window of the training module. ApplicationProxy makes it once; closing it ends the module,
/// and the next start shows it again.
class WinVelmontMain : public QMainWindow
{
    Q_OBJECT

public:
    explicit WinVelmontMain(QWidget *parent = nullptr, Qt::WindowFlags flags = Qt::Window);
    ~WinVelmontMain() override;

    bool showModule();
    void endModule();

    // The window's own copies, or null. They go at the logout: keep no pointer.
    SLUser *currentUser() const;
    DeviceBase *currentDevice() const;
    SLPath *currentCourse() const;

    // Null until the constructor has built them, the device status first.
    WinVelmontDeviceStatus *getDeviceStatus() const { return m_deviceStatus; }
    QMdiArea *getArea() const { return m_area; }
    WinVelmontUserStatus *getUserStatus() const { return m_userStatus; }
    WinVelmontTraining *getTraining() const { return m_training; }
    WinVelmontTrainingStatus *getTrainingStatus() const { return m_trainingStatus; }
    WinVelmontTrainingOverview *getTrainingOverview() const { return m_trainingOverview; }
    WinVelmontTextMode *getTextMode() const { return m_textMode; }
    WinVelmontSelectTraining *getSelectTraining() const { return m_selectTraining; }
    SLWindowManager *getWindowManager() const { return m_windowManager; }
    WinVelmontPWCResult *getPWCResult() const { return m_pwcResult; }
    WinVelmontPrintViewer *getPrintViewer() const { return m_printViewer; }

    /// Puts a window into the area, in a frame with nothing but a title bar.
    QMdiSubWindow *addFrame(QWidget *window);

    /// Switches off what would take the arrow keys from a running training.
    void setTrainingControlsEnabled(bool on);
    void openBigMenu(); ///< does not block
    /// Brings the stored totals of a rider's training up to its last sample.
    void calcUserDistances(int rider);

    /// The host's map windows while the module runs, or null.
    QWidget *win2D = nullptr, *win3D = nullptr;
    /// Null while their windows fill the screen.
    QMdiSubWindow *frame2D = nullptr, *frame3D = nullptr, *frameOverview = nullptr;

public slots:
    virtual void slotNormalView(bool on);
    virtual void slotFullscreenView(bool on);
    virtual void slotTextView(bool on);
    void slotProfileClosed();
    void slotSaveTraining();
    void slotLogout();

private:
    WinVelmontDeviceStatus *m_deviceStatus = nullptr;
    QMdiArea *m_area = nullptr;
    WinVelmontUserStatus *m_userStatus = nullptr;
    WinVelmontTraining *m_training = nullptr;
    WinVelmontTrainingStatus *m_trainingStatus = nullptr;
    WinVelmontTrainingOverview *m_trainingOverview = nullptr;
    WinVelmontTextMode *m_textMode = nullptr;
    WinVelmontSelectTraining *m_selectTraining = nullptr;
    SLWindowManager *m_windowManager = nullptr;
    WinVelmontPWCResult *m_pwcResult = nullptr;
    WinVelmontPrintViewer *m_printViewer = nullptr;
};
