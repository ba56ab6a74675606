#pragma once

#include "engine/RenderQueueGroup.h"

#include <map>

class DispOpenGL;

/// Everything a display draws, in groups from the lowest to the highest number. It does not own
/// the drawables.
class RenderQueue
{
public:
    /// The layers of both views.
    enum Group {
        Terrain = 0,
        VectorLayer = 50,
        MapObjects = 100,
        Grid = 110,
        PositionMarker = 120,
        ScreenOverlays = 120,
        Drafts = 130,
        ScaleBar = 140,
    };

    explicit RenderQueue(DispOpenGL *display) : m_display(display) {}
    ~RenderQueue();

    void add(DrawableObject *drawable); ///< as a map object
    void remove(DrawableObject *drawable);
    RenderQueueGroup *getGroup(int priority); ///< made on first use

    DispOpenGL *getDisplay() const { return m_display; }
    std::vector<DrawableObject *> getDrawOrder(const Camera &camera) const;

private:
    DispOpenGL *m_display;
    std::map<int, RenderQueueGroup> m_groups;
};
