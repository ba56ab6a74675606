#include "apps/aerolux/Start.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/map/Win3D.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "HalcyonGui/widgets/Look.h"
#include "apps/aerolux/GvApplication.h"
#include "apps/aerolux/WLoading.h"
#include "apps/aerolux/WMain.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "core/Messages.h"
#include "core/ProgramKind.h"
#include "core/VersionControl.h"
#include "documents/FileDialogs.h"
#include "documents/PlainMessage.h"
#include "engine/DispOpenGL.h"
#include "geoobjects/drawing/POIDraw2D.h"
#include "geoobjects/drawing/POIDraw3D.h"
#include "mapdata/features/FeatureManager.h"
#include "platform/EndProcess.h"
#include "platform/InstallValues.h"
#include "platform/PhysicalMemory.h"
#include "platform/QtPaths.h"
#include "resources/handles/MemoryBudget.h"
#include "resources/pictures/PictureLoader.h"
#include "resources/pictures/ShuffleTable.h"
#include "resources/textures/GlContext.h"
#include "views/CoordGrid.h"
#include "views/Globals.h"
#include "views/ScaleInfo.h"
#include "views/WAerolux.h"

#include <QDir>
#include <QLibraryInfo>
#include <QSurfaceFormat>
#include <QTranslator>
#include <ace/Init_ACE.h>
#include <malloc.h>

namespace {

struct Texts
{
    Q_DECLARE_TR_FUNCTIONS(main)
};

void showBox(const QString &caption, const QString &text, const QString &button)
{
    QMessageBox box(QMessageBox::Information, caption, text);
    box.setTextFormat(Qt::PlainText);
    box.addButton(button, QMessageBox::AcceptRole);
    box.exec();
}

/// Drawing without a graphics card takes and frees megabytes with each frame. To give them back to
/// the system in between would cost more time than the drawing.
void keepFreedMemory()
{
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    mallopt(M_TOP_PAD, 4 << 20);
}

/// The map windows move between parent windows: only shared contexts keep their textures.
void prepareOpenGL()
{
    QSurfaceFormat format;
    format.setVersion(2, 1);
    format.setProfile(QSurfaceFormat::CompatibilityProfile);
    format.setDepthBufferSize(24);
    format.setStencilBufferSize(8);
    QSurfaceFormat::setDefaultFormat(format);
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
}

/// Windows grow by whole steps with the screen's resolution, and only their letters in between:
/// lines stay sharp, and a screen of 1920 x 1080 at 150 % does not shrink to 960 x 540.
void prepareScaling()
{
    QCoreApplication::setAttribute(Qt::AA_EnableHighDpiScaling);
    QCoreApplication::setAttribute(Qt::AA_UseHighDpiPixmaps);
    QGuiApplication::setHighDpiScaleFactorRoundingPolicy(
        Qt::HighDpiScaleFactorRoundingPolicy::RoundPreferFloor);
}

/// Started from elsewhere, the program goes to where it is installed.
void enterInstallFolder()
{
    if (QFile::exists(resolvePath(QString("Version.txt"))))
        return;
    const InstallValues values = InstallValues::installed();
    for (const int edition : editionNumbers()) {
        const QString folder =
            values.text(findEdition(edition).registryKey + "\\Aerolux\\2.0", "INSTDIR");
        if (!folder.isNull() && QDir::setCurrent(resolvePath(folder)))
            return;
    }
}

void showMessagesInBoxes()
{
    MessageHook hook;
    hook.tell = [](const QString &caption, const QString &text) {
        showPlainMessage(QMessageBox::Warning, caption, text, QApplication::activeWindow());
    };
    const auto askWith = [](QMessageBox::StandardButtons buttons) {
        return [buttons](const QString &caption, const QString &text) {
            return showPlainMessage(QMessageBox::Question, caption, text,
                                    QApplication::activeWindow(), buttons, QMessageBox::No)
                   == QMessageBox::Yes;
        };
    };
    hook.ask = askWith(QMessageBox::Yes | QMessageBox::No);
    hook.askWithAbort = askWith(QMessageBox::Yes | QMessageBox::No | QMessageBox::Abort);
    hook.fatal = [](const QString &caption, const QString &text) {
        showPlainMessage(QMessageBox::Critical, caption, text, QApplication::activeWindow());
    };
    setMessageHook(hook);
}

void endAsIncomplete()
{
    showBox(Texts::tr("Fehler"),
            Texts::tr("Die Installation ist unvollständig.") + '\n'
                + VersionControl::instance()->getFault(),
            Texts::tr("&Abbruch"));
    endProcess(1);
}

void loadInstallation()
{
    if (!VersionControl::instance()->load(false))
        endAsIncomplete();
}

bool hasLanguages()
{
    return ConfigManager::instance()->getTranslationCount() >= 2;
}

/// The program's own texts, and those of the toolkit's dialogs. Without a file the German texts of
/// the program show.
void installTranslation()
{
    const QString code = ConfigManager::instance()->getLanguageCode();
    const QString base = VersionControl::instance()->getTranslationBase();
    QString file = resolvePath(hasLanguages() ? base + '_' + code + ".qm" : base + ".qm");
    if (!QFile::exists(file)) {
        file =
            askForFileToOpen(nullptr, Texts::tr("Übersetzungsdatei '%1' nicht gefunden!").arg(base),
                             QDir::currentPath(), "*.qm");
    }
    static QTranslator program, toolkit;
    if (program.load(file))
        QCoreApplication::installTranslator(&program);
    if (toolkit.load("qtbase_" + (code.isEmpty() ? "de" : code),
                     QLibraryInfo::location(QLibraryInfo::TranslationsPath)))
        QCoreApplication::installTranslator(&toolkit);
    VersionControl::instance()->translateTexts();
}

/// False when the user gives up.
bool waitForDataMedium()
{
    VersionControl &installation = *VersionControl::instance();
    const QString root = installation.getDataDirectory(), medium = installation.getDataMediumName();
    const auto isThere = [&] {
        return root.isEmpty()
               || QFile::exists(resolvePath(root + installation.getSceneConfigName()));
    };
    if (isThere())
        return true;
    do {
        const QString text = Texts::tr("Bitte legen Sie den Datenträger ") + medium
                             + Texts::tr(" in das Laufwerk ") + root + Texts::tr(" ein!");
        if (QMessageBox::information(nullptr, medium, text, QMessageBox::Retry | QMessageBox::Abort,
                                     QMessageBox::Retry)
            != QMessageBox::Retry)
            return false;
    } while (!isThere());
    if (!installation.readDataMedium())
        endAsIncomplete();
    return true;
}

/// One edition also shows the aerial pictures of the partner's route planner.
void addPartnerData()
{
    VersionControl &installation = *VersionControl::instance();
    QString folder;
    if (installation.getEdition() != 1 || !VersionControl::readRoutePlannerFolder(folder))
        return;
    const int first2D = installation.get2DDataSetCount();
    const int first3D = installation.get3DDataSetCount();
    installation.readDataSetConfig(folder + "/SD/DataConfig.xml");

    const QString copyright = Texts::tr("Luftbilder © Kestrel Data Service GmbH");
    if (DataSet2D *added = installation.get2DDataSet(first2D)) {
        added->name = "Luftbilder";
        added->baseFolder = folder + '/';
        added->copyright = copyright;
        added->external = true;
        installation.get2DDataSet(0)->name = "TK 25";
    }
    if (DataSet3D *added = installation.get3DDataSet(first3D)) {
        added->name = "Luftbilder";
        added->baseFolder = folder + '/';
        added->copyright = copyright;
        installation.get3DDataSet(0)->name = "TK 25";
    }
}

/// Relative to the data directory: the first data set's, or the edition's own.
QString sceneConfigName()
{
    VersionControl &installation = *VersionControl::instance();
    if (const DataSet3D *scene = installation.get3DDataSet(0))
        return scene->configFileName;
    return "SD/" + installation.getScenePrefix() + "00_00.cfg";
}

void checkOpenGL()
{
    if (GlContext::makeCurrent() && getOpenGLVersion() >= 1.3)
        return;
    endWaitCursor();
    showBox(Texts::tr("Warnung"),
            Texts::tr("Dieser Rechner verwendet eine veraltete OpenGL-Version < 1.3.\nVerschiedene "
                      "Funktionen entfallen daher."),
            Texts::tr("&Ok"));
    beginWaitCursor();
}

void loadVectorLayer()
{
    if (!VersionControl::instance()->hasVectorLayer())
        return;
    FeatureManager &features = *FeatureManager::instance();
    features.openContainerList("features/features.blob");
    features.readFeatureConfig("features/features.cfg");
}

void placeStartCamera()
{
    const ConfigManager &settings = *ConfigManager::instance();
    const P3D nowhere(0, 0, 0);
    if (settings.startEye != nowhere && settings.startCenter != nowhere
        && settings.startUp != V3D(0, 0, 0))
        g_display3D->getCamera()->setLookAt(settings.startEye, settings.startCenter,
                                            settings.startUp);
    else
        g_view3D->resetCamera(false);
    g_view3D->announceCamera();
    g_display3D->setIncompleteTextureFlag(false);
}

} // namespace

int startAerolux(int argc, char **argv)
{
    keepFreedMemory();
    ACE::init();
    qSetGlobalQHashSeed(0); // the same settings give the same file
    setMapProgram(true);
    prepareOpenGL();
    prepareScaling();
    GvApplication application(argc, argv);
    installLook();
    showMessagesInBoxes();

    enterInstallFolder();
    loadInstallation();
    VersionControl &installation = *VersionControl::instance();

    silenceTiffWarnings();
    initResourceMemoryBudget(uint32_t(0.6 * getPhysicalMemorySize()));
    ShuffleTable::build(installation.getRowShuffleSeed(), 1024);

    ConfigManager &settings = *ConfigManager::instance();
    settings.loadUserSettings(false);
    installTranslation();
    if (!waitForDataMedium())
        return 0;

    beginWaitCursor();
    WLoading title("titel_" + (hasLanguages() ? settings.getLanguageCode() : "de") + ".f3d");
    g_scaleInfo = new ScaleInfo;
    g_coordGrid = new CoordGrid;
    PicSignDraw2D::iconSize = PicSignDraw3D::iconSize = installation.getMarkerIconSize();
    addPartnerData();

    CoordManager &coordinates = *CoordManager::instance();
    coordinates.setMapSystem(installation.getCoordinateSystem(), installation.getZone());

    auto *window = new WinHalcyon(installation.getProductCaption(), sceneConfigName(),
                                  installation.getDataDirectory());
    QObject::connect(&application, &GvApplication::sigMediumRemoved, window,
                     &WinHalcyon::slotMediumRemoved);
    QObject::connect(&application, &GvApplication::sigMediumInserted, window,
                     &WinHalcyon::slotMediumInserted);
    if (installation.getEdition() == 6)
        window->setIcon(QIcon(":/icons/aerolux-streets.svg"));
    checkOpenGL();
    settings.loadUserSettings(true);
    window->slotApplyOptions();

    WMain heartbeat;
    g_view3D->setMinimumHeight(installation.getMinHeight());
    P2D min, max;
    if (g_view3D->getTerrainBox(&min, &max))
        coordinates.setMapBox(BBox2D(min, max));
    placeStartCamera();
    loadVectorLayer();
    window->showAtStart();
    heartbeat.start();
    if (QApplication::arguments().contains("/velmont"))
        window->slotErgoStrideline();

    title.hide();
    endWaitCursor();
    eventLoopRunning = true;
    QApplication::exec();
    endProcess(0);
}
