#include "views/FeatureDrawable.h"

#include "core/VersionControl.h"
#include "engine/DispOpenGL.h"
#include "engine/QuadTreeMediator.h"
#include "engine/TileKey.h"
#include "mapdata/features/FeatureManager.h"
#include "views/MapPixels.h"
#include "views/Viewer2D.h"

namespace {

/// Coarse tiles have no features: 0. Finer ones than there are share those of their ancestor.
std::uint32_t featureTileOf(unsigned mapTile)
{
    const VersionControl *edition = VersionControl::instance();
    if (TileKey::level(mapTile) < edition->getTileLevelFirst())
        return 0;
    while (TileKey::level(mapTile) >= edition->getTileLevelEnd())
        mapTile = TileKey::parent(mapTile);
    return keyFromName(TileKey::name(mapTile));
}

} // namespace

void FeatureDrawable::requestTile(unsigned mapTile) const
{
    if (const std::uint32_t key = featureTileOf(mapTile))
        FeatureManager::instance()->requestTile(key);
}

/// The sizes are those of the view, also in a picture that is larger.
void FeatureDrawable::draw()
{
    FeatureManager *features = FeatureManager::instance();
    features->setEyeHeight(m_view->getCameraPosition().z);
    features->setViewportHeight(m_view->getViewportHeight());
    if (m_view->getDisplay()->hasRenderTarget())
        coverPicture();
    else
        features->setViewBox(m_view->getClippingArea());
    features->drawFeatures();
}

/// A picture may show more than the view. All its pieces get the same tiles, so that
/// their labels fit together.
void FeatureDrawable::coverPicture() const
{
    const MapPixels picture(m_view->getDisplay());

    std::set<std::uint32_t> tiles;
    for (const unsigned mapTile :
         m_view->getDetailProvider()->findMapTiles(picture.area, picture.metresPerPixel))
        tiles.insert(featureTileOf(mapTile));
    tiles.erase(0);
    FeatureManager::instance()->setPicture(picture.area, std::move(tiles));
}
