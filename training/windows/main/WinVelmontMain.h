#pragma once

#include "documents/HoldsChanges.h"

#include <QMainWindow>
#include <memory>

class DeviceBase;
class KeyMapperExecuter;
class QMdiArea;
class QMdiSubWindow;
class SLPath;
class SLTraining;
class SLUser;
class SLWindowManager;
class Ui_GUI_VelmontMain;
class WinVelmontBigMenu;
class WinVelmontDeviceStatus;
class WinVelmontPrintViewer;
class WinVelmontPWCResult;
class WinVelmontSelectTraining;
class WinVelmontSelectTrainingdata;
class WinVelmontTextMode;
class WinVelmontTraining;
class WinVelmontTrainingOverview;
class WinVelmontTrainingStatus;
class WinVelmontUserStatus;
struct Session;

/// The window of the training module. ApplicationProxy makes it once; closing it ends the module,
/// and the next start shows it again.
class WinVelmontMain : public QMainWindow, public HoldsChanges
{
    Q_OBJECT

public:
    explicit WinVelmontMain(QWidget *parent = nullptr, Qt::WindowFlags flags = Qt::Window);
    ~WinVelmontMain() override;

    bool showModule();
    void endModule();

    // The window's own copies, or null. They go at the logout: keep no pointer. The studio has
    // no current user, and the device of its first rider.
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
    SLWindowManager *getWindowManager() const { return m_windowManager.get(); }
    WinVelmontPWCResult *getPWCResult() const { return m_pwcResult; }
    WinVelmontPrintViewer *getPrintViewer() const { return m_printViewer; }

    /// Puts a window into the area, in a frame with nothing but a title bar.
    QMdiSubWindow *addFrame(QWidget *window);
    /// Deletes the frame and clears the pointer; its window is then hidden and has no parent.
    void removeFrame(QMdiSubWindow *&frame);

    /// Switches off what would take the arrow keys from a running training.
    void setTrainingControlsEnabled(bool on);
    void openBigMenu(); ///< does not block
    /// Brings the stored totals of a rider's training up to its last sample.
    bool calcUserDistances(int rider);
    /// A ride that goes on is stored without a question, and goes on when that fails.
    bool settleChanges() override;

    /// The host's map windows while the module runs, or null.
    QWidget *win2D = nullptr, *win3D = nullptr;
    /// Null while their windows fill the screen.
    QMdiSubWindow *frame2D = nullptr, *frame3D = nullptr, *frameOverview = nullptr;

public slots:
    virtual void slotNormalView(bool on);
    virtual void slotFullscreenView(bool on);
    virtual void slotTextView(bool on);
    void slotProfileClosed();
    bool slotSaveTraining(); ///< false: it stays unsaved, and the user is told
    void slotLogout();

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    // WinVelmontMain.cpp: building, start and end
    void buildArea();
    void connectActions();
    void updateActions();
    QString statusText() const;
    QMap<int, QAction *> courseTypeActions() const;
    void greetUser();
    void closeDialogs();
    void slotSettings();
    void slotDevicePrograms();
    void slotHelp();
    void warnLater(const QString &text);

    // WinVelmontMainUsers.cpp
    bool reachDatabase();
    void slotLogin();
    void askWhoTrains();
    void slotStudio();
    void slotUsers();
    void slotPassword();
    void beginSession(Session session, int courseType);
    void endSession();
    void closeOpenViews();

    // WinVelmontMainTraining.cpp
    void selectCourse(int courseType);
    void setCourse(const SLPath &course);
    void showCourse();
    void dropCourse();
    bool editPresets(int page, bool isForStart = false);
    bool mayTestRiders();
    void slotStart();
    void endTraining();
    bool endAndAskToKeep();
    bool finishTraining();
    void slotEvaluate();
    void slotEvaluateSeveral();
    void evaluate(const std::vector<SLUser> &users);
    void slotComparison();
    void slotGhostRace();
    SLTraining pickOwnTraining(int mode);

    // WinVelmontMainViews.cpp
    void setViewMode(int mode);
    void makeRoomForRows();
    int layoutOwner() const;
    void applyStoredLayout();
    void slotSaveView();
    void slotDefaultView();
    void slotFont();
    void slotVoice(bool on);

    std::unique_ptr<Ui_GUI_VelmontMain> m_ui;
    std::unique_ptr<Session> m_session;
    std::unique_ptr<KeyMapperExecuter> m_executer;
    QStringList m_complaints; ///< about the start, for when the window is up

    WinVelmontDeviceStatus *m_deviceStatus = nullptr;
    QMdiArea *m_area = nullptr;
    WinVelmontUserStatus *m_userStatus = nullptr;
    WinVelmontTraining *m_training = nullptr;
    WinVelmontTrainingStatus *m_trainingStatus = nullptr;
    WinVelmontTrainingOverview *m_trainingOverview = nullptr;
    WinVelmontTextMode *m_textMode = nullptr;
    WinVelmontSelectTraining *m_selectTraining = nullptr;
    std::unique_ptr<SLWindowManager> m_windowManager;
    WinVelmontBigMenu *m_bigMenu = nullptr;
    WinVelmontSelectTrainingdata *m_storedTrainings = nullptr;
    WinVelmontPWCResult *m_pwcResult = nullptr;
    WinVelmontPrintViewer *m_printViewer = nullptr;
};
