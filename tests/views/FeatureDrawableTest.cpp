/*
 * Checks which saved tiles a FeatureDrawable brings in for the map tiles asked of it. A temporary
 * folder gets an edition word, a design for one POI type and three tiles, each with a single POI
 * whose id and place tell its level. Tiles are then requested and drawn, and looking up those
 * places shows what arrived. The managers are singletons, so the test points them at its folder
 * and resets them at the end.
 */
#include "views/FeatureDrawable.h"

#include "core/VersionControl.h"
#include "engine/TileKey.h"
#include "mapdata/features/FeatureManager.h"
#include "mapdata/features/FeaturePOI.h"
#include "resources/textures/GlContext.h"
#include "views/Viewer2D.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

constexpr int poiType = 5540;

// Goes down from the root by child 0 each time, so a tile from here is an ancestor of each deeper
// one.
unsigned westernTile(int level)
{
    unsigned key = TileKey::root;
    while (TileKey::level(key) < level)
        key = TileKey::child(key, 0);
    return key;
}

/// The POI of a tile stands at 100 m times the tile's level, which is also its id.
void writeTile(int level)
{
    auto poi = std::make_unique<FeaturePOI>();
    poi->setId(level);
    poi->setCategory(1);
    poi->setPoiType(poiType);
    poi->setPosition(V2D(100 * level, 100));
    FeatureList list;
    list.features.push_back(std::move(poi));
    FeatureSet tile(keyFromName(TileKey::name(westernTile(level))));
    tile.addList(std::move(list));
    ASSERT_TRUE(FeatureManager::instance()->saveTile(tile.getKey(), tile));
}

} // namespace

TEST(FeatureDrawableTest, mapTilesBringTheFeaturesOfTheirLevel)
{
    if (!GlContext::makeCurrent())
        GTEST_SKIP() << "no OpenGL here";
    const QString folderBefore = QDir::currentPath();
    QTemporaryDir dir;
    QDir::setCurrent(dir.path());
    QDir().mkdir("features");
    const std::pair<const char *, QByteArray> files[] = {
        {"Version.txt", findEdition(6).word.toLatin1() + "\r\n"},
        {"features/designs.cfg", "POI\n" + QByteArray::number(poiType) + "\nEND\n\n"}};
    for (const auto &[name, text] : files) {
        QFile file(name);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
    }
    VersionControl::instance()->load(false);
    const int first = VersionControl::instance()->getTileLevelFirst();
    const int last = VersionControl::instance()->getTileLevelEnd() - 1;
    // Equal levels would give both tiles the same id and place, and the checks below could not
    // tell them apart.
    ASSERT_LT(first, last);

    FeatureManager *layer = FeatureManager::instance();
    layer->setFolder(dir.path().toStdString());
    for (const int level : {first - 1, first, last})
        writeTile(level);
    Viewer2D view(nullptr, "view", {}, V3D(0, 0, 10), V3D(2000, 2000, 1000));
    FeatureDrawable features(&view);
    // Nothing is saved at last + 2; the request has to be met by the tile two levels up, whose POI
    // has the id last.
    for (const int level : {first - 1, first, last + 2})
        features.requestTile(westernTile(level));
    GlContext::makeCurrent();
    features.draw();
    EXPECT_FALSE(layer->needsRedraw());
    EXPECT_EQ(layer->findPoiAt(100 * (first - 1), 100), 0) << "coarse tiles have none";
    EXPECT_EQ(layer->findPoiAt(100 * first, 100), first);
    EXPECT_EQ(layer->findPoiAt(100 * last, 100), last) << "fine tiles share their ancestor's";

    layer->setFolder({});
    *VersionControl::instance() = VersionControl();
    QDir::setCurrent(folderBefore);
}
