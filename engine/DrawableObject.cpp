/*
 * What a drawable does unless its class knows better: hits and depth come from its box alone, and
 * deletion takes it out of its queue.
 */
#include "engine/DrawableObject.h"

#include "engine/Camera.h"
#include "engine/RenderQueue.h"

DrawableObject::~DrawableObject()
{
    if (queue)
        queue->remove(this);
}

bool DrawableObject::isHit(const P3D &position)
{
    return box.contains(position);
}

double DrawableObject::distance(const Camera &camera)
{
    if (box.isEmpty())
        return 0;
    // Measured along the view direction, not as the straight way to the eye, so it is negative
    // behind the camera.
    return dot(V3D(midpoint(box.min, box.max)) - camera.getEye(), camera.getAxes().forward);
}

void DrawableObject::copyBase(const DrawableObject &other)
{
    priority = other.priority;
    visible = other.visible;
    pickable = other.pickable;
    depthSorted = other.depthSorted;
    box = other.box;
    material = other.material;
}
