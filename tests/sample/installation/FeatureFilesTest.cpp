/*
 * Writes the feature layer of a sample region and reads it back with the program's own classes.
 * The first test unpacks the tiles of the finest level from their container and compares streets
 * and symbols with the landscape they were made from. The second reads the design file and looks
 * for the icon of each poi type.
 */
#include "sample/installation/FeatureFiles.h"

#include "core/CoordManager.h"
#include "mapdata/PoiTypes.h"
#include "mapdata/blobVolumeList.h"
#include "mapdata/features/DesignRegistry.h"
#include "mapdata/features/FeatureCity.h"
#include "mapdata/features/FeatureHighway.h"
#include "mapdata/features/FeatureSet.h"
#include "mapdata/features/FeatureTileKey.h"
#include "mapdata/features/LoadSaveFeature.h"
#include "sample/landscape/SegmentGrid.h"
#include "sample/painting/RegionTile.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <map>

// The order of the members matters: places needs the corner of the region, and files is built from
// both of them and from the folder.
struct FeatureFilesTest : testing::Test
{
    QTemporaryDir dir;
    const SampleRegion region{findEdition(6)};
    const SamplePlaces places{Landscape::instance(), region.data.min};
    const FeatureFiles files{region, places, dir.path()};
};

TEST_F(FeatureFilesTest, theLayerLiesWhereTheMapShowsThings)
{
    ASSERT_TRUE(files.writeTiles());
    blobVolumeList containers;
    ASSERT_TRUE(containers.load(dir.filePath("features/features.blob").toUtf8()));

    // This grid holds the roads in the landscape's own coordinates, which start at the corner of
    // the region.
    SegmentGrid roads;
    for (const Road &road : Landscape::instance().roads)
        roads.add(road.line, 0);
    std::map<int, V2D> symbols;
    int streets = 0;
    for (const RegionTile &place : tilesOfLevel(SampleRegion::pictureLevels - 1)) {
        // An entry is named after its tile, and the key of the FeatureSet is derived from that
        // same name, so the two must agree for the tile to be read.
        ASSERT_TRUE(containers.openEntry((place.name() + ".bin").c_str()));
        std::vector<std::uint8_t> bytes(std::size_t(containers.entrySize()));
        ASSERT_EQ(containers.read(bytes.data(), int(bytes.size())), int(bytes.size()));
        LoadSaveFeature file(std::move(bytes));
        FeatureSet tile(keyFromName(place.name()));
        ASSERT_TRUE(tile.readTile(file));

        for (const FeatureList &list : tile.getLists()) {
            for (const auto &feature : list.features) {
                if (const auto *highway = dynamic_cast<FeatureHighway *>(feature.get())) {
                    const V2D middle =
                        highway->getShape().getPointAtDistance(highway->getShape().getLength() / 2);
                    // Features are stored in map coordinates. Taking off the region's corner
                    // brings the point into the system of the roads grid.
                    const P2D p(middle - V2D(region.data.min));
                    ASSERT_LT(roads.nearest(p, 5).distance, 1);
                    ++streets;
                } else if (feature->getType() == Feature::Poi) {
                    // Symbols are gathered by id over all tiles first, so the check below does not
                    // depend on which tile holds one.
                    symbols[feature->getId()] = static_cast<FeaturePOI &>(*feature).getPosition();
                }
            }
        }
    }
    // Without a minimum, tiles that hold no streets at all would pass the loop above.
    EXPECT_GT(streets, 1000);
    for (const SamplePlaces::Poi &poi : places.pois()) {
        // Places on or beyond the edge of the region are left out, since the layer need not hold a
        // symbol for them.
        if (region.data.containsStrictly(poi.position)) {
            EXPECT_LT((symbols[poi.id] - V2D(poi.position)).length(), 0.5)
                << poi.name.toStdString();
        }
    }
}

TEST_F(FeatureFilesTest, everyPoiTypeHasASymbol)
{
    ASSERT_TRUE(files.writeDesigns());
    DesignRegistry designs;
    ASSERT_TRUE(designs.readDesignConfig(dir.filePath("features/designs.cfg").toStdString()));
    for (const int type : poiTypes()) {
        const FeaturePOIDesign *design = designs.getPoiDesign(type);
        // The design is used on the next line, so a missing one has to end the test here.
        ASSERT_TRUE(design) << type;
        // The design names its icon relative to the installation folder.
        EXPECT_TRUE(QFile::exists(dir.filePath(QString::fromStdString(design->iconFile)))) << type;
    }
}
