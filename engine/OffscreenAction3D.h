#pragma once

#include "engine/Camera.h"
#include "engine/OffscreenAction.h"

#include <optional>

/// The picture of the 3D view, seen by a camera of its own if it has one.
class OffscreenAction3D : public OffscreenAction
{
public:
    void setCamera(const Camera &camera) { m_camera = camera; }
    bool render() override;

private:
    std::optional<Camera> m_camera;
};
