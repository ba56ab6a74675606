/*
 * Supplies samples of the program's own records: scene, design and feature settings, a vector
 * tile, the place database, XML lists, settings and a project. Where data is packed or enciphered
 * on disk, as with the vector tile and the places, the maker returns the bare bytes and the writer
 * wraps them after the damage, so that it reaches the inner parser. Settings and projects pass
 * through process-wide singletons; readProject needs an empty GeoObjectManager and leaves it
 * empty.
 */
#include "Sample.h"

#include "HalcyonGui/main/update/UpdateList.h"
#include "base/CipherKeys.h"
#include "core/ConfigManager.h"
#include "core/ProjectManager.h"
#include "core/VersionControl.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "integration/profile/SpeedProfile.h"
#include "mapdata/DatabaseMediator.h"
#include "mapdata/DatabasePageCipher.h"
#include "mapdata/DatabaseWriter.h"
#include "mapdata/StreamCipher.h"
#include "mapdata/blobVolume.h"
#include "mapdata/features/DesignRegistry.h"
#include "mapdata/features/FeatureManager.h"
#include "mapdata/features/FeaturePOI.h"
#include "mapdata/features/FeatureSimpleStreet.h"
#include "mapdata/features/FeatureStreetName.h"
#include "resources/files/CCfgFileResource.h"
#include "tests/mapdata/features/FeatureFixture.h"

#include <sqlite3.h>

namespace {

Sample text(const std::string &name, const std::string &content,
            const std::function<bool(const std::string &file)> &read)
{
    return {name, [=](const std::string &) { return toBytes(content); }, asFile(name),
            [=](const std::string &folder) { return read(folder + name); }};
}

// --- Scenes and the vector layer

bool readScene(const std::string &file)
{
    CfgScene scene;
    scene.load(file);
    // Either a material or a size will do, as damage may take one and leave the other.
    return !scene.materials.empty() || scene.sizeX > 0;
}

std::string makeDesigns()
{
    std::string designs = "POI\r\n5540\r\nICONFILE\r\nTank.png\r\nEND\r\n";
    // Writes one record for each street class from 1 to the last. readDesigns asks for class 1 and
    // for the type 5540 written above, so both must stay.
    for (int streetClass = 1; streetClass <= DesignRegistry::lastStreetClass; ++streetClass)
        designs += "STREET\r\n" + std::to_string(streetClass)
                   + "\r\nBACKCOLOR\r\n0.5 0 0\r\nWIDTH\r\n1 5\r\nEND\r\n";
    return designs;
}

bool readDesigns(const std::string &file)
{
    DesignRegistry designs;
    designs.readDesignConfig(file);
    return designs.getPoiDesign(5540) || designs.getStreetDesign(1);
}

Bytes makeVectorTile(const std::string &)
{
    auto poi = std::make_unique<FeaturePOI>();
    poi->setCategory(8);
    poi->setPoiType(designedPoiType);
    poi->setPosition({100, 200});
    auto lane = std::make_unique<FeatureSimpleStreet>();
    lane->setShape(makeShape({{0, 0}, {200, 0}, {200, 50}}));
    auto name = std::make_unique<FeatureStreetName>();
    // Needs the shape set above, and must come before lane is moved into the set, which leaves the
    // pointer null.
    lane->createNamePositions(*name);

    FeatureSet set(1);
    set.addList(makeList(std::move(poi)));
    set.addList(makeList(makeHighway(3, {{0, 0}, {10, 20}, {30, 20}})));
    set.addList(makeList(std::move(lane)));
    set.addList(makeList(std::move(name)));
    LoadSaveFeature tile;
    set.writeTile(tile);
    return tile.getBytes();
}

void writeVectorTile(const std::string &folder, const Bytes &content)
{
    blobVolume volume(folder + "tiles.blob", blobVolume::Create, blobVolume::CompressAlways);
    volume.reserveEntries(1);
    // The content goes in as damaged, but the volume around it is sound, so the damage shows when
    // the tile is parsed and not when it is unpacked.
    volume.writeEntry("3.bin", content.data(), int(content.size()), false, true);
    volume.close();
    writeText(folder + "list", "tiles.blob\n");
}

bool readVectorTile(const std::string &folder)
{
    FeatureManager layer;
    layer.openContainerList(folder + "list");
    // Set before the request, so that the tile is loaded by the time the pointer below is tested.
    layer.setSynchronous(true);
    FeatureSet *set = layer.getFeatureSet(1);
    return set && !set->getLists().empty();
}

// --- The place database

/// As a plain file: damaged pages are enciphered afterwards.
Bytes makePlaces(const std::string &folder)
{
    const std::string file = folder + "plain.db";
    DatabaseWriter places(file, placeTables(), false);
    places.insert("GvAdminBndy", {1, 101, "NEUSTADT", 4, 0.0, 0.0});
    places.insert("GvPLZ", {1, 1067, 9.0, 50.0});
    // The ids run from 1 to 59 and include the 7 that readPlaces asks for. So many rows fill
    // several of the small pages set below.
    for (int id = 1; id < 60; ++id)
        places.insert("GvPOI", {id, "NEUE APOTHEKE", 9565, 9.0, 50.0, 101, "Domweg", "4a", "R",
                                "Neustadt", "Domweg 4a", "0221", "eins", "zwei", 7});
    places.insert("GvNames", {1, "DOMWEG"});
    places.insert("GvStreetInfo", {1, 1, 2, 20, 1, 19, 101, 101, 9.0, 50.0});
    places.insert("GvCityNames", {1, "Neustadt", 1});
    places.finish();

    // Small pages, so that damage meets many kinds of them.
    sqlite3 *connection = nullptr;
    sqlite3_open(file.c_str(), &connection);
    // On an existing database a new page size takes effect only with the VACUUM, which rebuilds
    // the file.
    sqlite3_exec(connection, "PRAGMA page_size = 512; VACUUM", nullptr, nullptr, nullptr);
    sqlite3_close(connection);
    return readFile(file);
}

// content is taken by value because transform enciphers it in place.
void writePlaces(const std::string &folder, Bytes content)
{
    StreamCipher(CipherKeys::get().databasePages).transform(content.data(), content.size());
    writeFile(folder + "places.dbc", content);
}

bool readPlaces(const std::string &folder)
{
    DatabaseMediator service(folder + "places.dbc");
    // Makes the requests below fill their results before they return, so that these can be tested
    // at the end without waiting.
    service.setSynchronous(true);
    int ticket = 0;
    std::unique_ptr<FeaturePOIData> poi;
    std::unique_ptr<FeatureStreetNameData> street;
    service.requestPOIInfo(ticket, 7, poi);
    service.requestStreetNameInfo(ticket, 1, street);

    std::unique_ptr<PlaceSearchResult> places;
    // A search takes two calls: this one hands in a filter, and the next, without a filter, has a
    // place for the result. The street search below goes the same way.
    service.requestPlaceSearch(ticket, "NEU", std::make_unique<SearchFilter>());
    service.requestPlaceSearch(ticket, "NEU", nullptr, &places);
    std::unique_ptr<StreetSearchResult> streets;
    // The postal code 1067 written with five digits is 01067, and so begins with the 01 searched
    // for.
    service.requestStreetSearch(ticket, "01", "NEUSTADT", "DOM", "4",
                                std::make_unique<SearchFilter>());
    service.requestStreetSearch(ticket, "01", "NEUSTADT", "DOM", "4", nullptr, &streets);
    // One answer out of four is enough, since damage in one table need not touch the others.
    return (poi && !poi->name.empty()) || (street && !street->names.empty())
           || (places && places->rowCount() > 0) || (streets && streets->rowCount() > 0);
}

// --- XML files

const char *const dataSets =
    "<?xml version=\"1.0\"?>\n<D><NUMBEROFELEMENTS2D>2</NUMBEROFELEMENTS2D>"
    "<NUMBEROFELEMENTS3D>1</NUMBEROFELEMENTS3D>"
    "<DATA2D_0><NAME>Karte</NAME><MPP>2.5</MPP><MIN_DIST>300</MIN_DIST></DATA2D_0>"
    "<DATA2D_1><NAME>Luftbild</NAME><EXPORTLEVEL>3</EXPORTLEVEL></DATA2D_1>"
    "<DATA3D_0><NAME>Relief</NAME><MINHEIGHT>150</MINHEIGHT></DATA3D_0></D>\n";

bool readDataSets(const std::string &file)
{
    VersionControl installation;
    installation.readDataSetConfig(QString::fromStdString(file));
    // Either kind of data set will do. The sample announces two and one, and damage can make these
    // counts disagree with the entries that follow.
    return installation.get2DDataSetCount() + installation.get3DDataSetCount() > 0;
}

const char *const updates =
    "<Updates><Product><Name>Karte</Name><Update><Name>Daten</Name>"
    "<Version>1203</Version><File>a.bin</File></Update></Product></Updates>";

bool readUpdates(const std::string &file)
{
    const Bytes bytes = readFile(file);
    return !parseUpdateList(QByteArray::fromStdString({bytes.begin(), bytes.end()}), "Karte")
                .empty();
}

Bytes makeSettings(const std::string &folder)
{
    // The order in the file can follow the iteration of a QHash, and a fixed seed keeps the bytes
    // the same from run to run.
    qSetGlobalQHashSeed(0);
    ConfigManager::instance()->save(QString::fromStdString(folder + "settings.xml"), false);
    return readFile(folder + "settings.xml");
}

bool readSettings(const std::string &folder)
{
    return ConfigManager::instance()->load(QString::fromStdString(folder + "settings.xml"), false);
}

Bytes makeSpeeds(const std::string &folder)
{
    SpeedSettings speeds;
    speeds.add({"Läufer", AssumedSpeeds::standard()});
    speeds.save(QString::fromStdString(folder + "speeds.xml"));
    return readFile(folder + "speeds.xml");
}

bool readSpeeds(const std::string &folder)
{
    SpeedSettings speeds;
    speeds.load(QString::fromStdString(folder + "speeds.xml"));
    return !speeds.speedProfiles.empty();
}

/// A recorded line, an area and every kind of sign.
Bytes makeProject(const std::string &)
{
    qSetGlobalQHashSeed(0); // of the order of attributes
    GeoObjectManager &registry = *GeoObjectManager::instance();
    for (const int kind : {Path::Line, Path::Area}) {
        auto *path = new Path(kind);
        for (const P2D &position :
             {P2D(3451000, 5681000), {3453000, 5681500}, {3452000, 5684000}}) {
            PathPoint point;
            point.setPosition(position);
            // Only the line gets times and heights, so the project holds points with and without
            // them.
            if (kind == Path::Line) {
                point.setDateTime(QDateTime({2024, 6, 15}, {9, 30}));
                point.setHeight(250);
            }
            path->appendPoint(point);
        }
        registry.addObject(path);
    }
    registry.addObject(new POI(POI::Picture2D, POI::Text3D));
    registry.addObject(new POI(POI::Marker2D, POI::None3D));
    // Identifiers come from the clock; the same number must always give the same damage.
    for (GvGeoObject *object : registry.getObjects())
        object->setId(1000 + object->getPriority());
    // The text is taken while the objects are still registered; removing them then leaves an empty
    // registry for readProject.
    const QString text = ProjectManager::instance()->toXmlString();
    registry.removeAll();
    return toBytes(text.toLatin1().toStdString());
}

/// Opens it and does what the program then does with whatever it holds.
bool readProject(const std::string &folder)
{
    GeoObjectManager &registry = *GeoObjectManager::instance();
    const bool isOpen =
        ProjectManager::instance()->openProject(QString::fromStdString(folder + "project.lft"));
    // A project that fails to open must not leave objects behind. Aborting sets this apart from an
    // ordinary refusal, which just returns false.
    if (!isOpen && registry.getObjectCount() > 0)
        std::abort();
    for (GvGeoObject *object : registry.getObjects()) {
        if (auto *path = dynamic_cast<Path *>(object)) {
            // The square has sides of 8192 and encloses the points that makeProject uses.
            path->initQuadtree({{3450000, 5680000}, {3458192, 5688192}}, 6);
            path->buildDraping();
        }
    }
    // The snapshot brings the objects back after the registry was emptied, and the XML is then
    // made from the restored ones. It also outlives the last removal, so the result can still ask
    // whether there were objects.
    const ObjectSnapshot snapshot = registry.takeSnapshot();
    registry.removeAll();
    registry.restoreSnapshot(snapshot);
    ProjectManager::instance()->toXmlString();
    registry.removeAll();
    return isOpen && !snapshot.objects.empty();
}

} // namespace

Samples recordSamples()
{
    // Writer and reader of an entry meet in a file name, so the name given to asFile must be the
    // one that the reader opens. text takes care of that by using one name for both.
    return {
        text("scene.cfg",
             "NORTH 0 1 0\r\nPARAMMRMODEL a.cfg\r\nSIZEX 800\r\nSPHEREPOS 1 2\r\n"
             "MATERIALNAME Wiese\r\nAMBIENT 1 0.5 0 1\r\nDETAILPIC rock.png 0.7\r\nENDMATERIAL\r\n",
             readScene),
        text("designs.cfg", makeDesigns(), readDesigns),
        text("features.cfg", "BBOX\r\n3450000 5680000 3458192 5688192\r\nMAXCACHED\r\n200\r\n",
             [](const std::string &file) { return FeatureManager().readFeatureConfig(file); }),
        {"vector-tile", makeVectorTile, writeVectorTile, readVectorTile},
        {"places.dbc", makePlaces, writePlaces, readPlaces},
        text("data-sets.xml", dataSets, readDataSets),
        text("updates.xml", updates, readUpdates),
        {"settings.xml", makeSettings, asFile("settings.xml"), readSettings},
        {"speeds.xml", makeSpeeds, asFile("speeds.xml"), readSpeeds},
        {"project.lft", makeProject, asFile("project.lft"), readProject},
    };
}
