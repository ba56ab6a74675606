// A host that links nothing of the module: it knows the library by its file and its header.
#include "apps/velmont/Velmont.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/training/TestHost.h"
#include "tests/support/training/TrainingFolders.h"

#include <QAction>
#include <QApplication>
#include <QLabel>
#include <QLineEdit>
#include <QProcess>
#include <QPushButton>
#include <QTest>
#include <QTranslator>
#include <QTreeWidget>
#include <clocale>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <sqlite3.h>

namespace {

// Paths start from the folder of the executable, so the working directory of the test run does not
// matter.
QString besideThisProgram(const QString &name)
{
    return QCoreApplication::applicationDirPath() + '/' + name;
}

QString library()
{
    return besideThisProgram("../lib/libvelmont.so");
}

// A program that fails or does not end in time is reported as a test failure, but what it wrote is
// still returned. Empty lines are dropped, so the size of the list is the number of lines with
// text.
QStringList outputOf(const QString &program, const QStringList &arguments)
{
    QProcess process;
    process.start(program, arguments);
    EXPECT_TRUE(process.waitForFinished() && process.exitCode() == 0) << program.toStdString();
    return QString(process.readAllStandardOutput()).split('\n', Qt::SkipEmptyParts);
}

// Opens the file for reading only, as the module may be writing to it. The first column of all
// rows is joined without a separator, so two rows of "1" give "11", and no row gives an empty
// text.
QString ask(const QString &databaseFile, const char *query)
{
    sqlite3 *database = nullptr;
    sqlite3_open_v2(databaseFile.toUtf8(), &database, SQLITE_OPEN_READONLY, nullptr);
    QString answer;
    const auto takeRow = [](void *text, int, char **values, char **) {
        *static_cast<QString *>(text) += values[0];
        return 0;
    };
    sqlite3_exec(database, query, takeRow, &answer, nullptr);
    sqlite3_close(database);
    return answer;
}

void click(const QWidget &window, const char *button)
{
    window.findChild<QPushButton *>(button)->click();
}

bool showsLabel(const QWidget &window, const QString &text)
{
    const auto labels = window.findChildren<QLabel *>();
    return std::any_of(labels.begin(), labels.end(),
                       [&](const QLabel *label) { return label->text() == text; });
}

// Registers the answer to a dialog before it opens. The class is compared by its name in Qt's
// meta-object, because the host has no declaration of the module's dialogs; for a window of
// another class the handler does nothing and returns false.
void expectDialog(const char *className, std::function<void(QWidget &)> answer)
{
    Dialogs::expectWindow(className, [=](QWidget &window) {
        if (window.inherits(className))
            answer(window);
        return window.inherits(className);
    });
}

// Returns null while the module has no main window. The callers use the result unchecked, so they
// may run only after TM_Execute has created it.
QWidget *moduleWindow()
{
    for (QWidget *window : QApplication::topLevelWidgets()) {
        if (window->objectName() == "VelmontTrailMotion")
            return window;
    }
    return nullptr;
}

void trigger(const char *action)
{
    moduleWindow()->findChild<QAction *>(action)->trigger();
}

struct PlugInTest : testing::Test
{
    // RTLD_NOW resolves all functions at once, so a missing one gives null here instead of ending
    // the process at its first call. RTLD_LOCAL keeps the module's symbols out of the host's.
    void *module = dlopen(library().toUtf8(), RTLD_NOW | RTLD_LOCAL);

// Takes the type from the header and the address from the library. decltype does not evaluate its
// operand, so the host needs no link to the function, yet each call is checked against the
// declared signature.
#define EXPORTED(name) reinterpret_cast<decltype(&name)>(dlsym(module, #name))

    // Hands over the callbacks before TM_Initialize, then the map and the courses. Windows and
    // headers are passed by address, so the host must live as long as the module uses them.
    void setUpHost(TestHost &host)
    {
        const HostCallbacks callbacks = TestHost::callbacks();
        EXPORTED(TM_SetCloseCallback)(callbacks.close);
        EXPORTED(TM_SetReturnWin2DCallback)(callbacks.returnWin2D);
        EXPORTED(TM_SetReturnWin3DCallback)(callbacks.returnWin3D);
        EXPORTED(TM_SetGetPathCallback)(callbacks.getPath);
        EXPORTED(TM_SetShowPathCallback)(callbacks.showPath);
        EXPORTED(TM_SetOpenProfileCallback)(callbacks.openProfile);
        EXPORTED(TM_SetSetPositionCallback)(callbacks.setPosition);
        EXPORTED(TM_SetSetPositionNameCallback)(callbacks.setPositionName);
        EXPORTED(TM_SetSetPositionSizeCallback)([](double, double) {});
        EXPORTED(TM_SetHideAllPositionsCallback)([] {});
        EXPORTED(TM_SetGet3DFrom2DCallback)(callbacks.get3DFrom2D);
        EXPORTED(TM_SetSet3DPositionCallback)
        ([](double, double, double, double, double, double) {});
        // A lambda converts to a plain function pointer only without captures, so this one checks
        // its argument and not the host.
        EXPORTED(TM_SetCenter2DOnBBoxCallback)([](BBox2D box) { EXPECT_FALSE(box.isEmpty()); });
        EXPORTED(TM_SetUpdate2DCallback)([] {});
        EXPORTED(TM_SetUpdate3DCallback)([] {});
        EXPORTED(TM_SetGetLangIDCallback)([]() -> quint16 { return 0x0407; });
        EXPORTED(TM_SetGetActLanguageShortNameCallback)([] { return QString("de"); });
        EXPORTED(TM_SetShowInlayPOICallback)([](int) {});
        EXPORTED(TM_SetHideInlayPOICallback)([](int) {});
        EXPORTED(TM_SetHideInlayPOIsCallback)([] {});
        EXPORTED(TM_SetSetInlayPOIPositionsCallback)([] {});
        EXPORTED(TM_SetSetInlayPOITextCallback)([](int, QString, QString) { return true; });
        EXPORTED(TM_SetShowBottomBackgroundCallback)([] {});
        EXPORTED(TM_Initialize)(qApp, &host.window2D, &host.window3D, 0);
        BBox2D map({3490000, 5490000}, {3500000, 5500000});
        // The box now reaches from 3490000 to 3510000 and from 5490000 to 5510000, 20000 each way.
        map.extend({3510000, 5510000});
        EXPORTED(TM_InitCoordManager)(1, 3, map);
        EXPORTED(TM_SetCourseHeaders)(&host.headers);
    }
};

TEST_F(PlugInTest, exportsItsFunctionsAloneAndNeedsNothingOfTheMap)
{
    const QStringList symbols = outputOf("nm", {"-D", "--defined-only", library()});
    EXPECT_EQ(symbols.size(), 29);
    // T marks a global function in the code section. Equal counts here and above mean that nothing
    // but TM_ functions is exported.
    EXPECT_EQ(symbols.filter(" T TM_").size(), 29);

    const QStringList needed = outputOf("readelf", {"-d", library()}).filter("NEEDED");
    // Without this, a readelf that printed nothing would pass the next check as well.
    EXPECT_FALSE(needed.isEmpty());
    EXPECT_EQ(needed.filter(QRegExp("GL|Magick|tiff|ftgl")).join('\n').toStdString(), "");
}

TEST_F(PlugInTest, aNewRiderRidesACourseOfTheHostToItsEndAndEvaluatesIt)
{
    ASSERT_NE(module, nullptr) << dlerror();
    EXPECT_EQ(EXPORTED(TM_GetDLLVersion)(), 1000);
    // Copied into a string, because a later setlocale call may overwrite the buffer it returned.
    // The last check compares it with the locale after the module has run.
    const std::string locale = setlocale(LC_ALL, nullptr);
    TrainingFolders folders;
    outputOf(besideThisProgram("make-training-folder"), {folders.install, folders.data});
    TestHost host;
    host.addCourse("Über den Hof", 12);
    QTranslator translator;
    ASSERT_TRUE(translator.load(besideThisProgram("../tests/translations/FewTexts.qm")));
    // Installed before the module builds its windows, so that their texts are looked up in it.
    QCoreApplication::installTranslator(&translator);
    setUpHost(host);

    EXPORTED(TM_Execute)();
    // TM_Execute has already returned here, so the login has to open later, when deliverEvents
    // runs. The new-user button then opens the second dialog from inside this answer, and OK is
    // clicked once that one is closed.
    expectDialog("WinVelmontLogin", [](QWidget &login) {
        EXPECT_TRUE(showsLabel(login, "Who is training?")) << "the host's translation";
        click(login, "pbNewUser");
        click(login, "pbOk");
    });
    expectDialog("WinVelmontUsers", [](QWidget &users) {
        users.findChild<QLineEdit *>("leName")->setText("Berg");
        click(users, "pbSave");
        click(users, "pbCancel");
    });
    deliverEvents();

    trigger("actionAnimation");
    const auto *selection = moduleWindow()->findChild<QWidget *>("GUI_VelmontSelectTraining");
    auto *courses = selection->findChild<QTreeWidget *>("tree");
    // value(0) gives null instead of reading past an empty list when the course is missing.
    courses->setCurrentItem(courses->findItems("Über den Hof", Qt::MatchRecursive).value(0));
    click(*selection, "pbNext");
    EXPECT_EQ(host.shownCourse, host.headers[0]->idText);
    trigger("actionStart");
    QTest::keyClick(moduleWindow(), Qt::Key_Space);

    const QString database = folders.data + ModuleFiles::userDatabase;
    // qWaitFor keeps the event loop running, so the ride goes on while the database is asked again
    // and again, for at most 60 seconds.
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return ask(database, "SELECT Finished FROM CourseInfo") == "1"; }, 60000));
    EXPECT_GT(host.positions[0].y(), 5500003);
    // Registered before the action, since the question may come up while trigger is still running.
    Dialogs::expectMessage("gespeichert werden?", QMessageBox::Yes);
    trigger("actionEnd");

    expectDialog("WinVelmontSelectTrainingdata", [](QWidget &dialog) { click(dialog, "pbApply"); });
    trigger("actionEvaluate");
    ASSERT_EQ(host.profile.size(), 1u);
    // The profile handed to the host has one point for each recorded row.
    EXPECT_EQ(host.profile[0]->getPointCount(),
              ask(database, "SELECT COUNT(*) FROM TrainingData").toInt());
    EXPECT_TRUE(host.profile[0]->getPoint(0)->hasPulse());
    EXPORTED(TM_ProfileClosed)();

    moduleWindow()->close();
    EXPECT_EQ(host.ending, QStringList({"Close", "ReturnWin2D", "ReturnWin3D"}));
    // As ask joins all rows, this also shows that exactly one training was stored.
    EXPECT_EQ(ask(database, "SELECT Name FROM Training"), "Animation - Über den Hof");
    EXPECT_EQ(setlocale(LC_ALL, nullptr), locale);
}

} // namespace
