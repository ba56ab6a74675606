#include "views/FeatureDrawable.h"

#include "core/VersionControl.h"
#include "engine/DispOpenGL.h"
#include "engine/QuadTreeMediator.h"
#include "engine/TileKey.h"
#include "mapdata/features/FeatureManager.h"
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
    features->setViewportHeight(m_view->height());
    if (m_view->getDisplay()->hasRenderTarget())
        coverPicture();
    else
        features->setViewBox(m_view->getClippingArea());
    features->drawFeatures();
}

/// A picture is as high as the view, but may be wider. All its pieces get the same tiles, so that
/// their labels fit together.
void FeatureDrawable::coverPicture() const
{
    const DispOpenGL &picture = *m_view->getDisplay();
    const V3D eye = m_view->getCameraPosition();
    const V2D half(eye.z * picture.getWidth() / picture.getHeight(), eye.z);
    const BBox2D area(P2D(eye.x, eye.y) - half, P2D(eye.x, eye.y) + half);
    const double metresPerPixel = 2 * eye.z / std::max(1, m_view->height());

    std::set<std::uint32_t> tiles;
    for (const unsigned mapTile : m_view->getDetailProvider()->findMapTiles(area, metresPerPixel))
        tiles.insert(featureTileOf(mapTile));
    tiles.erase(0);
    FeatureManager::instance()->setPicture(area, std::move(tiles));
}
