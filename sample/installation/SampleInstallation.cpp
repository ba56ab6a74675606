/*
 * Builds the sample installation in a table of steps, which write() runs in order until one fails,
 * keeping the name of that step. Later steps rely on earlier ones: the folders come first, and the
 * volume lists are made from the containers found on disk, so they follow the map data. With
 * m_mapLevels 0, the steps for map data, places and overview write nothing, while the others still
 * do their part. MapSystemScope switches the shared coordinate service for just those steps that
 * need the edition's grid.
 */
#include "sample/installation/SampleInstallation.h"

#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "core/VersionControl.h"
#include "core/WindowSettings.h"
#include "core/XML_File.h"
#include "gps/devices/GpsDevices.h"
#include "mapdata/PoiTypes.h"
#include "mapdata/SearchFilter.h"
#include "platform/InstallValues.h"
#include "platform/WriteFile.h"
#include "platform/device/DeviceLink.h"
#include "sample/installation/ExampleProject.h"
#include "sample/installation/FeatureFiles.h"
#include "sample/installation/HelpPages.h"
#include "sample/installation/MapCourses.h"
#include "sample/installation/OverviewFiles.h"
#include "sample/installation/RegionFiles.h"
#include "sample/installation/RiderPictures.h"
#include "sample/installation/SampleDevice.h"
#include "sample/installation/SamplePlaces.h"
#include "sample/installation/SearchPictures.h"
#include "sample/painting/TitlePicture.h"
#include "sample/training/SampleRiders.h"
#include "sample/training/SampleSettings.h"
#include "sample/training/SampleTraining.h"
#include "training/plugin/ModuleFiles.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QDir>

namespace {

const QString productName = "Musterland";

// An entry without a code counts as German where a file name needs a code in any case.
QString codeOf(const LanguageEntry &language)
{
    return language.code.isEmpty() ? "de" : language.code;
}

/// A name of its own for each language, when the edition has several.
QString localized(const QString &base, const LanguageEntry &language, const QString &ending)
{
    // With the code "en", base and ".qm" give "base_en.qm"; without a code, "base.qm".
    return language.code.isEmpty() ? base + ending : base + '_' + language.code + ending;
}

/// Results show in both views; the newer search has all its categories on.
void writeSearchSettings(XML_File search, const Edition &edition)
{
    search.writeString("EventDisplay", "2D3D");
    search.writeBool("MarkDestination", false);
    // Edition 6 has the newer search with keys of its own; the others end here with the older
    // ones.
    if (edition.number != 6) {
        search.writeString("RestrictSearchArea", "2D");
        search.writeInt("SurroundingArea", 10);
        return;
    }
    SearchFilter categories;
    // The filter is filled type by type, so that the saved list names every type poiTypes() knows.
    for (const int type : poiTypes())
        categories.addPoiType(type);
    search.writeInt("Radius3DPosition", 5);
    search.writeString("PLZArea", "");
    search.writeString("POIFilter", categories.getPoiTypeList());
}

/// The settings of the panels at the first start.
struct FirstWindows : WindowSettings
{
    // The edition is kept by reference and must live as long as this object; the folder is copied.
    FirstWindows(const Edition &edition, const QString &fileFolder)
        : edition(edition), fileFolder(fileFolder)
    {
    }

    // Writes the sections of the panels while writeSettings() has this object registered with the
    // manager.
    void writeWindowSettings(XML_File &windows) override
    {
        XML_File gps = windows.addChild("GPS");
        GpsDevices(edition.number).saveSettings(gps);
        writeSearchSettings(windows.addChild("SEARCH"), edition);
        XML_File mapExport = windows.addChild("PDA");
        mapExport.writeString("PDADIR", "\\Storage Card");
        mapExport.writeInt("EXPORTFORMAT", 1);
        // The four kinds of files share one folder.
        XML_File paths = windows.addChild("PATHS");
        for (const char *kind : {"WAYPOINTS", "TRACKS", "ROUTES", "GEOCACHES"})
            paths.writeString(kind, fileFolder);
    }
    // There is nothing to take over from a file: this object exists only for saving.
    bool readWindowSettings(XML_File &) override { return true; }

    const Edition &edition;
    QString fileFolder; ///< for the files of GPS receivers
};

/// The coordinate service works in the edition's grid while this lives.
class MapSystemScope
{
public:
    // The members below have already stored the former grid when this body runs, so the switch
    // loses nothing.
    explicit MapSystemScope(const Edition &edition)
    {
        m_coordinates.setMapSystem(edition.coordinateSystem, edition.zone);
    }
    // Also runs on an early return, so no step leaves its grid behind for the next one.
    ~MapSystemScope() { m_coordinates.setMapSystem(m_system, m_zone); }

private:
    // Must stay the first member: the next two are initialized through it, in the order of
    // declaration.
    CoordManager &m_coordinates = *CoordManager::instance();
    const int m_system = m_coordinates.getMapSystem(), m_zone = m_coordinates.getMapZone();
};

/// Settings with which a new user sees the whole region and its relief.
Settings firstSettings(const Edition &edition, const SampleRegion &region)
{
    Settings settings;
    settings.mipmapping = settings.trilinear = true;
    settings.showToolbar = settings.showCoords = settings.showLevel = settings.showHeight = true;
    settings.map2DBilinear = settings.map2DScaleBar = settings.showHeight2D = true;
    settings.pathWidth = 3;
    settings.pathColor1 = ColorRGBA(208, 32, 32);
    settings.pathColor2 = ColorRGBA(32, 64, 208);
    settings.pathColor3 = ColorRGBA(240, 160, 0);
    settings.gridColor = ColorRGBA(96, 96, 96);
    settings.heightfieldQuality = 2;
    settings.coordSystem = edition.coordinateSystem;
    settings.baudRate = 4800;
    settings.gpsUpdateInterval = 1;
    settings.gpsMaxWaypoints = settings.gpsMaxTrackPoints = 500;
    // Needs an edition with at least one language.
    settings.language = edition.languages.front().langId;

    // From the south of the region towards its middle.
    const V2D corner = region.data.min - region.quadtree.min;
    // The view is given relative to the corner of the quadtree, so the offset of the data within
    // it is added. The eye is 4500 metres south of the point it looks at (8700 - 4200) and 2100
    // metres higher.
    settings.startEye = P3D(corner.x + 7000, corner.y + 4200, 2600);
    settings.startCenter = P3D(corner.x + 7000, corner.y + 8700, 500);
    settings.startUp = V3D(0, 0, 1);
    return settings;
}

// One map of the data set list. LU is filled from the lower left corner of the data and RO from
// the upper right one, without the rest of the quadtree.
void writeMap(XML_File record, const SampleRegion &region, const SampleRegion::View &view)
{
    record.writeString("NAME", view.name);
    record.writeDouble("COORD_LU_X", region.data.min.x);
    record.writeDouble("COORD_LU_Y", region.data.min.y);
    record.writeDouble("COORD_RO_X", region.data.max.x);
    record.writeDouble("COORD_RO_Y", region.data.max.y);
    record.writeString("MAP_FILE", view.mapFile);
    record.writeDouble("MPP", region.metresPerPixel);
    record.writeInt("MIN_DIST", 200);
    record.writeInt("MAX_DIST", 16000);
}

// A scene has no corners of its own here; it refers to the scene file that writeMapData() writes
// for the same view.
void writeScene(XML_File record, const SampleRegion &region, const SampleRegion::View &view)
{
    record.writeString("NAME", view.name);
    record.writeString("CONFIGFILENAME", view.sceneFile);
    record.writeDouble("MPP", region.metresPerPixel);
    record.writeDouble("MINHEIGHT", 50);
}

} // namespace

// The folder is made absolute at once, so a later change of the working directory does not move
// the installation.
SampleInstallation::SampleInstallation(const QString &folder, const Edition &edition, int mapLevels)
    : m_folder(QDir(folder).absolutePath()), m_edition(edition), m_region(edition),
      m_mapLevels(mapLevels)
{
}

bool SampleInstallation::write()
{
    // The steps are const methods and cannot record anything in this object; a failure is noted
    // only in the loop below.
    const struct
    {
        const char *name;
        bool (SampleInstallation::*write)() const;
    } steps[] = {
        {"folders", &SampleInstallation::makeFolders},
        {"edition", &SampleInstallation::writeVersion},
        {"language file", &SampleInstallation::writeLanguageFile},
        {"settings", &SampleInstallation::writeSettings},
        {"translations", &SampleInstallation::writeTranslations},
        {"title pictures", &SampleInstallation::writeTitlePictures},
        {"data sets", &SampleInstallation::writeDataSets},
        {"map product", &SampleInstallation::writeProduct},
        {"map data", &SampleInstallation::writeMapData},
        {"places", &SampleInstallation::writePlaces},
        {"example project", &SampleInstallation::writeExample},
        {"overview map", &SampleInstallation::writeOverview},
        {"help and pictures of the search", &SampleInstallation::writeGuides},
        {"volume lists", &SampleInstallation::writeVolumeLists},
        {"device", &SampleInstallation::writeDevice},
        {"training folder", &SampleInstallation::writeTraining},
        // Last: whoever finds them finds a complete installation.
        {"install values", &SampleInstallation::writeInstallValues},
    };
    for (const auto &step : steps) {
        if (!(this->*step.write)()) {
            m_failure = step.name;
            return false;
        }
    }
    return true;
}

bool SampleInstallation::makeFolders() const
{
    // The values of an earlier run go before anything else changes. If this run breaks off, no
    // file is left that leads to a half-written installation.
    QFile::remove(valuesFile());
    // Program and product get the same subfolders, since files of the same relative name are
    // written to both.
    for (const QString &folder : {programFolder(), productFolder()}) {
        for (const char *name : {"DEM", "TD", "SD", "PD", "OD"}) {
            if (!QDir().mkpath(folder + '/' + name))
                return false;
        }
    }
    return true;
}

bool SampleInstallation::writeVersion() const
{
    return writeFile(programFolder() + "/Version.txt", m_edition.word.toLatin1() + "\r\n");
}

bool SampleInstallation::writeLanguageFile() const
{
    XML_File file;
    if (!file.openForSave(programFolder() + "/language.xml", "Language-Config-File"))
        return false;
    // The path ends with a slash, unlike what programFolder() returns.
    file.writeString("BASEDIR", programFolder() + '/');
    return file.close();
}

bool SampleInstallation::writeSettings() const
{
    const VersionControl installation;
    const QString shipped = programFolder() + '/' + installation.getSettingsBase() + ".xml";
    const QString ofUser = programFolder() + '/' + installation.getUserSettingsBase() + ".xml";

    ConfigManager &manager = *ConfigManager::instance();
    // Refers to the settings part of the shared manager, so the assignments below replace the
    // settings and leave the rest of the manager alone.
    Settings &settings = manager;
    // The manager can only save its own settings, so the first ones take their place for a while.
    // There must be no return before they are put back below.
    const Settings before = std::exchange(settings, firstSettings(m_edition, m_region));
    // Set after the exchange, because firstSettings() does not know the program folder.
    settings.projectDir = programFolder() + '/' + projectFolderName;
    FirstWindows windows(m_edition, settings.projectDir);
    manager.setWindowSettings(&windows);
    // The shipped settings are rewritten on each run, those of the user only when there are none
    // yet, so that his changes survive.
    const bool isWritten =
        manager.save(shipped, true) && (QFile::exists(ofUser) || manager.save(ofUser, true));
    // windows is a local object; the manager must let go of it before it ends.
    manager.setWindowSettings(nullptr);
    settings = before;
    return isWritten;
}

bool SampleInstallation::writeTranslations() const
{
    const QString base = VersionControl().getTranslationBase();
    // The translations are read from a folder beside that of the running program, so they must
    // have been built before.
    const QString built = QCoreApplication::applicationDirPath() + "/../translations/" + base;
    for (const LanguageEntry &language : m_edition.languages) {
        // The source always carries a code, the copy only if the language has one: for an empty
        // code, "_de.qm" is read and ".qm" written. A language without a readable source fails the
        // step.
        QFile file(built + '_' + codeOf(language) + ".qm");
        if (!file.open(QIODevice::ReadOnly)
            || !writeFile(localized(programFolder() + '/' + base, language, ".qm"), file.readAll()))
            return false;
    }
    return true;
}

bool SampleInstallation::writeTitlePictures() const
{
    // Drawn and encoded once, then written for each language. The files hold PNG data in spite of
    // their ending.
    QBuffer picture;
    if (!drawTitlePicture(m_edition.dataMediumName).save(&picture, "PNG"))
        return false;
    for (const LanguageEntry &language : m_edition.languages) {
        if (!writeFile(programFolder() + "/titel_" + codeOf(language) + ".f3d", picture.data()))
            return false;
    }
    return true;
}

bool SampleInstallation::writeDataSets() const
{
    XML_File file;
    if (!file.openForSave(programFolder() + "/SD/Dataconfig.xml", "Databasis-Config-File"))
        return false;
    // Each view appears in both lists under the same index, as a map and as a scene; the counts
    // must match the entries that follow.
    const int count = int(m_region.views.size());
    file.writeInt("NUMBEROFELEMENTS2D", count);
    file.writeInt("NUMBEROFELEMENTS3D", count);
    for (int i = 0; i < count; ++i)
        writeMap(file.addListChild("DATA2D", i), m_region, m_region.views[i]);
    for (int i = 0; i < count; ++i)
        writeScene(file.addListChild("DATA3D", i), m_region, m_region.views[i]);
    return file.close();
}

bool SampleInstallation::writeProduct() const
{
    XML_File file;
    if (!file.openForSave(productFolder() + "/product.cfg", "Product-Config-File"))
        return false;
    const std::pair<int, const char *> names[] = {
        {1031, "Musterland 1:25000"},
        {1033, "Sample Land 1:25000"},
        {1036, "Pays modèle 1:25000"},
        {1040, "Paese modello 1:25000"},
    };
    // The first name also serves as the general one, so the order of the table matters.
    file.writeString("NAME", names[0].second);
    file.writeInt("TRANSLATIONS", int(std::size(names)));
    int index = 0;
    for (const auto &[langId, name] : names) {
        // Indices run from 0 to 3, one less than the count written above.
        XML_File translation = file.addListChild("TRANSLATION", index++);
        translation.writeInt("LANGID", langId);
        translation.writeString("NAME", name);
    }
    return file.close();
}

bool SampleInstallation::writeMapData() const
{
    // No levels means an installation without map data. Otherwise RegionFiles needs at least 3, so
    // 1 and 2 are not valid here.
    if (m_mapLevels == 0)
        return true;
    const RegionFiles files(m_region, programFolder(), productFolder(), m_mapLevels);
    // The views have fixed roles: the first is the drawn map, the second the aerial picture, so
    // there must be at least two. Scenes are written for every view.
    return files.writeHeights() && files.writeHeightPicture() && files.writeMap(m_region.views[0])
           && files.writeAerialPicture(m_region.views[1])
           && std::all_of(m_region.views.begin(), m_region.views.end(),
                          [&](const SampleRegion::View &view) { return files.writeScene(view); });
}

bool SampleInstallation::writePlaces() const
{
    if (m_mapLevels == 0)
        return true;
    // The region's corner is given in the edition's grid, so the coordinate service has to work in
    // it while the places are written.
    const MapSystemScope grid(m_edition);
    const SamplePlaces places(Landscape::instance(), m_region.data.min);
    const bool isWritten =
        places.writeClassicDatabase(programFolder() + "/orte.dbc", m_edition)
        && (!m_edition.vectorLayer || places.writeDatabase(programFolder() + "/orteRNAV.dbc"));
    // The features build on the same places, and are written only after the databases have
    // succeeded.
    return isWritten && (!m_edition.vectorLayer || writeFeatures(places));
}

bool SampleInstallation::writeFeatures(const SamplePlaces &places) const
{
    const FeatureFiles files(m_region, places, programFolder());
    return files.writeTiles() && files.writeDesigns();
}

bool SampleInstallation::writeExample() const
{
    // The marker pictures do not depend on map data, so they come before the check for levels.
    if (!writeMarkerPictures(programFolder()))
        return false;
    if (m_mapLevels == 0)
        return true;
    // Track and project are placed at the region's corner in the grid, so both are written within
    // the scope.
    const MapSystemScope grid(m_edition);
    return writeExampleTrack(programFolder(), m_region.data.min)
           && writeExampleProject(programFolder(), m_region.data.min);
}

bool SampleInstallation::writeOverview() const
{
    return m_mapLevels == 0 || writeOverviewFiles(m_region, productName, programFolder() + "/OD");
}

bool SampleInstallation::writeGuides() const
{
    // The search pictures belong only to editions with a selection marker; for the others the help
    // pages suffice.
    return writeHelpPages(m_edition, programFolder())
           && (!m_edition.selectionMarker || writeSearchPictures(programFolder()));
}

/// The product's lists name its containers; the program's own lists lead there, and do so before
/// the program has rebuilt them for the first time.
bool SampleInstallation::writeVolumeLists() const
{
    // The two lists of the map data come first, then those that the edition adds.
    QStringList lists{m_region.pictureList, m_region.heightList};
    for (const VolumeList &list : m_edition.volumeLists)
        lists << list.folder + '/' + list.fileName;
    return std::all_of(lists.begin(), lists.end(), [&](const QString &list) {
        // Containers are looked for in the folder where the list itself lies, as it is on disk at
        // this moment. Steps that add containers to the product must therefore run earlier.
        const QDir folder = QFileInfo(productFolder() + '/' + list).dir();
        QByteArray names, paths;
        for (const QString &container : folder.entryList({"*.blob"}, QDir::Files, QDir::Name)) {
            // For "a.blob" the product's list gets just "a.blob", the program's list the path with
            // the product folder in front. A folder without containers gives two empty lists and
            // is no failure.
            names += container.toUtf8() + '\n';
            paths += folder.filePath(container).toUtf8() + '\n';
        }
        return writeFile(productFolder() + '/' + list, names)
               && writeFile(programFolder() + '/' + list, paths);
    });
}

/// With the folder from which the user copies his files to it.
bool SampleInstallation::writeDevice() const
{
    // The recorded track is converted from this grid to geographic coordinates.
    const MapSystemScope grid(m_edition);
    return QDir().mkpath(programFolder() + "/Pfade")
           && writeSampleDevice(deviceFolder(), m_region.data.min);
}

bool SampleInstallation::writeTraining() const
{
    // Both paths end with a slash because the writers append names directly, as
    // writeRiderPictures() does with "Media/".
    const QString install = trainingFolder() + '/', data = dataFolder() + "/VELMONT/TrailMotion/";
    if (!writeTrainingFolder(install, data) || !writeSampleSettings(install, data)
        || !writeSampleRiders(data) || !writeRiderPictures(install))
        return false;
    // Needed only from here on, for the courses on the map; the files before them do not use the
    // grid set here.
    const MapSystemScope grid(m_edition);
    // Without map data the training folder is still complete except for these courses.
    return m_mapLevels == 0 || writeMapCourses(install, m_region.data.min);
}

bool SampleInstallation::writeInstallValues() const
{
    InstallValues values;
    // Program and product are entered under the edition's key, each with its own folder as
    // INSTDIR.
    values.set(m_edition.registryKey + "\\Aerolux\\2.0", "INSTDIR", programFolder());
    values.set(m_edition.registryKey + '\\' + productName + "\\2.0", "INSTDIR", productFolder());
    values.set(ModuleFiles::installKey, ModuleFiles::installValue, trainingFolder());
    const QString tours = m_folder + "/tours"; // stands for the device firm's training software
    values.set("SOFTWARE\\VELMONT\\STRIDELINE2_INSTALL", "", tours);
    values.set(DeviceLink::settingKey, DeviceLink::settingName, deviceFolder());
    // The folder is made before the values that lead to it are saved. The file is the one that
    // makeFolders() removes at the start.
    return QDir().mkpath(tours) && values.save(valuesFile());
}
