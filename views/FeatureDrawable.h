#pragma once

#include "engine/DrawableObject.h"

class Viewer2D;

/// The vector layer's place in the 2D view: streets, POIs and names between the map and the map
/// objects.
class FeatureDrawable : public DrawableObject
{
public:
    explicit FeatureDrawable(const Viewer2D *view) : m_view(view) {}

    /// Asks for the features that belong to a tile of the map.
    void requestTile(unsigned mapTile) const;
    void draw() override;

private:
    void coverPicture() const;

    const Viewer2D *m_view;
};
