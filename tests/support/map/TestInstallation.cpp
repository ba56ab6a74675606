#include "TestInstallation.h"

#include "HalcyonGui/widgets/Look.h"
#include "core/CoordManager.h"
#include "core/VersionControl.h"
#include "core/XML_File.h"
#include "resources/files/QtfWriter.h"
#include "resources/files/QthfWriter.h"
#include "resources/pictures/RawPicture.h"

#include <QDir>

namespace {

constexpr double south = 5680000;
constexpr int dataSets = 2, tilePixels = 256, tileHeights = 17;
const char *const names[dataSets] = {"West", "Ost"};
const std::string rootTile = "3";

void write(const QString &name, const QByteArray &text)
{
    QFile file(name);
    if (!file.open(QIODevice::WriteOnly) || file.write(text) != text.size())
        qFatal("The test installation can't be written.");
}

/// Red grows to the east, green to the north; blue tells the data set.
RawPicture drawMap(int dataSet)
{
    RawPicture picture = *RawPicture::create(tilePixels, tilePixels, 3);
    for (int y = 0; y < tilePixels; ++y) {
        for (int x = 0; x < tilePixels; ++x) {
            uint8_t *pixel = picture.row(y) + 3 * x;
            pixel[0] = uint8_t(x);
            pixel[1] = uint8_t(tilePixels - 1 - y);
            pixel[2] = uint8_t(200 * dataSet);
        }
    }
    return picture;
}

} // namespace

TestInstallation::TestInstallation(int edition)
    : m_folderBefore(QDir::currentPath()), m_west(findEdition(edition).zone * 1e6 + 450000)
{
    installLook();
    QDir::setCurrent(m_dir.path());
    QDir().mkdir("SD");
    write("Version.txt", findEdition(edition).word.toLatin1() + "\r\n");
    XML_File language;
    language.openForSave("language.xml", "Language-Config-File");
    language.writeString("BASEDIR", m_dir.path() + '/');
    language.close();
    writeDataSets();
    for (int i = 0; i < dataSets; ++i) {
        writeMap(i);
        writeTerrain(i);
    }

    // It tells that no map product is installed; the data sets are there all the same.
    *VersionControl::instance() = VersionControl();
    VersionControl::instance()->load(false);
    CoordManager::instance()->setMapSystem(findEdition(edition).coordinateSystem,
                                           findEdition(edition).zone);
}

TestInstallation::~TestInstallation()
{
    CoordManager::destroyInstance();
    *VersionControl::instance() = VersionControl();
    QDir::setCurrent(m_folderBefore);
}

BBox2D TestInstallation::box(int dataSet) const
{
    const P2D corner(m_west + dataSet * size / 2, south);
    return {corner, corner + V2D(size, size)};
}

void TestInstallation::writeDataSets() const
{
    XML_File file;
    file.openForSave("SD/Dataconfig.xml", "Databasis-Config-File");
    file.writeInt("NUMBEROFELEMENTS2D", dataSets);
    file.writeInt("NUMBEROFELEMENTS3D", dataSets);
    for (int i = 0; i < dataSets; ++i) {
        XML_File map = file.addListChild("DATA2D", i);
        map.writeString("NAME", names[i]);
        map.writeDouble("COORD_LU_X", box(i).min.x);
        map.writeDouble("COORD_LU_Y", box(i).min.y);
        map.writeDouble("COORD_RO_X", box(i).max.x);
        map.writeDouble("COORD_RO_Y", box(i).max.y);
        map.writeString("MAP_FILE", QString(names[i]) + ".qtf");
        map.writeDouble("MPP", size / tilePixels);
        map.writeInt("MIN_DIST", 10);
        map.writeInt("MAX_DIST", 8000);
    }
    for (int i = 0; i < dataSets; ++i) {
        XML_File scene = file.addListChild("DATA3D", i);
        scene.writeString("NAME", names[i]);
        scene.writeString("CONFIGFILENAME", QString(names[i]) + ".cfg");
        scene.writeDouble("MPP", size / tilePixels);
        scene.writeDouble("MINHEIGHT", 50);
    }
    file.close();
}

void TestInstallation::writeMap(int dataSet) const
{
    QtfHeader header;
    header.width = header.height = header.tileWidth = header.tileHeight = tilePixels;
    header.tileFileExtension = "png";
    header.modelBox = header.quadtreeBox = box(dataSet);
    QtfWriter writer;
    writer.open(std::string(names[dataSet]) + ".qtf", header);
    writer.addTile(rootTile, drawMap(dataSet));
    writer.close();
}

void TestInstallation::writeTerrain(int dataSet) const
{
    const std::string name = names[dataSet];
    write(QString(names[dataSet]) + ".cfg",
          QByteArray::fromStdString("PARAMMRMODEL " + name + "-heights.qthf\nNORTH 0.4 0.7 0.9\n"
                                    + "SOUTH 0.8 0.9 1.0\nFOGCOLOR 0.7 0.7 0.7\n" + "TEXTUREPIC "
                                    + name + ".qtf\nENDMATERIAL\n"));
    const BBox2D ground = box(dataSet);
    HeightfieldData tile;
    tile.nx = tile.ny = tileHeights;
    tile.box = {P3D(ground.min.x, ground.min.y, heightAt(ground.min.x)),
                P3D(ground.max.x, ground.max.y, heightAt(ground.max.x))};
    tile.heights.resize(tileHeights, tileHeights);
    for (int i = 0; i < tile.heights.count(); ++i)
        tile.heights.set(i, heightAt(ground.min.x + i % tileHeights * size / (tileHeights - 1)));

    QthfHeader header;
    header.heightFormat = header.normalFormat = "float";
    header.noHeightValue = -9999;
    header.modelBox = header.quadtreeBox = tile.box;
    QthfWriter writer;
    writer.open(name + "-heights.qthf", header);
    writer.addTile(rootTile, tile);
    writer.close();
}
