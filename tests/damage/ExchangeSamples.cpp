/*
 * Supplies samples of formats that exchange map objects. The maker in written puts a line and a
 * sign into the shared GeoObjectManager, lets the format's writer save them, empties the registry
 * and returns the bytes. Its reader runs the format's read function, then uses and removes
 * whatever arrived. given goes the same way with a fixed text in place of a writer. Objects reach
 * the later steps through the registry, so it must be empty when a sample starts.
 */
#include "Sample.h"

#include "HalcyonGui/exchange/ContainerPacker.h"
#include "HalcyonGui/exchange/ContainerUnpacker.h"
#include "HalcyonGui/exchange/CrsFile.h"
#include "HalcyonGui/exchange/GpxFile.h"
#include "HalcyonGui/exchange/KmlFile.h"
#include "HalcyonGui/exchange/PointText.h"
#include "HalcyonGui/exchange/SignFile.h"
#include "geoobjects/exchange/OvlFile.h"
#include "geoobjects/exchange/XolImporter.h"
#include "tests/geoobjects/Objects.h"

namespace {

using Read = std::function<bool(const QString &file)>;

GeoObjectManager &registry()
{
    return *GeoObjectManager::instance();
}

/// Does what the program does with imported objects: lays them on the terrain and exports them.
void useObjects(const QString &file)
{
    for (GvGeoObject *object : registry().getObjects()) {
        if (auto *path = dynamic_cast<Path *>(object)) {
            path->initQuadtree({corner, corner + V2D(8192, 8192)}, 6);
            path->buildDraping();
            path->writePath2DFile(file);
            // Damage can leave a line with fewer than two points, and no course is written for
            // such a line.
            if (path->getNumPoints() > 1)
                writeCrsFile(file, {path});
        }
    }
    // Nothing here reads the exports back, so they can share a name; what counts is that the
    // writers cope with odd objects.
    writeKmlFile(file, registry().getObjects());
    registry().removeAll();
}

/// \a write is given a line and a sign; both stand in the registry.
Sample written(const std::string &name,
               const std::function<void(const QString &file, Path &line, POI &sign)> &write,
               const Read &read)
{
    const auto make = [=](const std::string &folder) {
        qSetGlobalQHashSeed(0); // the same number must always give the same damage
        CoordManager::instance()->setMapSystem(CoordSystem::GaussKrueger, 3);
        Path *line = makePath({{1000, 1000}, {3000, 1500}, {2000, 4000}});
        POI *sign = makeGeoPoint("Hütte", {8.3, 51.3});
        // Fixed identifiers take the place of those the objects were made with, which could alter
        // the bytes from run to run.
        for (GvGeoObject *object : std::vector<GvGeoObject *>{line, sign}) {
            registry().addObject(object);
            object->setId(1000 + object->getPriority());
        }
        write(QString::fromStdString(folder + name), *line, *sign);
        registry().removeAll();
        return readFile(folder + name);
    };
    return {name, make, asFile(name), [=](const std::string &folder) {
                const bool isRead = read(QString::fromStdString(folder + name));
                // The check needs a registry that was empty before the read; the maker and
                // useObjects both see to that.
                if (!isRead && registry().getObjectCount() > 0)
                    std::abort(); // a failure has changed something
                useObjects(QString::fromStdString(folder + "export"));
                return isRead;
            }};
}

Sample given(const std::string &name, const std::string &text, const Read &read)
{
    return written(
        name, [=](const QString &file, Path &, POI &) { writeText(file.toStdString(), text); },
        read);
}

Read asLine(bool (Path::*read)(const QString &))
{
    // The line belongs to the unique_ptr until the read succeeds. A failed read therefore destroys
    // it and leaves the registry empty, as written demands.
    return [read](const QString &file) {
        auto line = std::make_unique<Path>();
        return (*line.*read)(file) && registry().addObject(line.release());
    };
}

bool readCourses(const QString &file)
{
    const Bytes bytes = readFile(file.toStdString());
    const auto courses =
        readCrsCourses({reinterpret_cast<const char *>(bytes.data()), int(bytes.size())});
    // An unreadable file yields an empty list here and false below; a readable one without courses
    // still counts as read.
    for (const CrsCourse &course : courses.value_or(std::vector<CrsCourse>())) {
        auto *line = new Path;
        for (const PathPoint &point : course.points)
            line->appendPoint(point, true);
        registry().addObject(line);
    }
    return courses.has_value();
}

bool readSigns(const QString &file)
{
    // The import needs the numbers of the part, which come out of the file itself. The result
    // tells whether they could be read, whatever the import does.
    const auto part = readSignFilePart(file);
    if (part)
        importSignFile(file, {9, part->x(), part->y()});
    return part.has_value();
}

void pack(const QString &file, Path &line, POI &)
{
    // The link and its document are set up before the packer runs, so that there is a linked file
    // for it to pack.
    line.setLink(file + ".txt");
    writeText(line.getLink().toStdString(), "a linked document");
    ContainerPacker(file, registry().getObjects()).write();
}

bool unpack(const QString &file)
{
    ContainerUnpacker container(file);
    // A step runs only if the one before succeeded, and writeFiles counts as a success when its
    // result is empty.
    return container.state() == ContainerUnpacker::Ready && container.writeProject()
           && container.writeFiles().isEmpty();
}

const char swissShapes[] = R"(<overlays><overlay><shapes>
<shape type="ellipse" lineColor="#FF8000"><points><point x="600000" y="200000"/>
<point x="610000" y="210000"/></points></shape>
<shape type="text"><points><point x="600000" y="200000"/></points><text>Bern</text></shape>
</shapes></overlay></overlays>)";

} // namespace

Samples exchangeSamples()
{
    using File = const QString &;
    // GpxFile, OvlFile and XolImporter report success as 0, hence the comparisons. The \xFC in
    // points.csv is ü in Latin-1 and not valid UTF-8, so the sample also covers text in an older
    // encoding.
    return {
        written(
            "tour.gpx",
            [](File f, Path &line, POI &sign) {
                GpxFile().write(f, {&line, &sign});
            },
            [](File f) { return GpxFile().read(f) == 0; }),
        written(
            "tour.ovl",
            [](File f, Path &line, POI &sign) {
                OvlFile({&line, &sign}).write(f);
            },
            [](File f) { return OvlFile().read(f) == 0; }),
        written(
            "tour.pth", [](File f, Path &line, POI &) { line.writePath2DFile(f); },
            asLine(&Path::readPath2DFile)),
        written(
            "tour.txt", [](File f, Path &line, POI &) { line.writeCoordinateText(f, 3); },
            asLine(&Path::readCoordinateText)),
        written(
            "tour.crs", [](File f, Path &line, POI &) { writeCrsFile(f, {&line}); }, readCourses),
        written(
            "signs.sgn",
            [](File f, Path &, POI &sign) {
                writeSignFile(f, {&sign}, {9, 5, 5});
            },
            readSigns),
        written("tour.lfz", pack, unpack),
        given("shapes.xol", swissShapes,
              [](File f) { return XolImporter::instance()->importFile(f) == 0; }),
        given("points.csv", "Liste\r\n7.5,47.2,\"Gipfel, Kreuz\"\r\n8,48,\"H\xFCtte\"\r\n",
              [](File f) { return readPointText(f).has_value(); }),
    };
}
