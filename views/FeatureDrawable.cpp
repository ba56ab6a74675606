#include "views/FeatureDrawable.h"

#include "core/VersionControl.h"
#include "engine/TileKey.h"
#include "mapdata/features/FeatureManager.h"
#include "views/Viewer2D.h"

/// Coarse tiles have no features; finer ones than there are share those of their ancestor.
void FeatureDrawable::requestTile(unsigned mapTile) const
{
    const VersionControl *edition = VersionControl::instance();
    if (TileKey::level(mapTile) < edition->getTileLevelFirst())
        return;
    while (TileKey::level(mapTile) >= edition->getTileLevelEnd())
        mapTile = TileKey::parent(mapTile);
    FeatureManager::instance()->requestTile(keyFromName(TileKey::name(mapTile)));
}

/// The sizes are those of the view, also in a picture that is larger.
void FeatureDrawable::draw()
{
    FeatureManager *features = FeatureManager::instance();
    features->setEyeHeight(m_view->getCameraPosition().z);
    features->setViewportHeight(m_view->height());
    features->setViewBox(m_view->getClippingArea());
    features->drawFeatures();
}
