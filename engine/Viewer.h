#pragma once

class Camera;

/// Steers a display's camera.
class Viewer
{
public:
    explicit Viewer(Camera *camera) : m_camera(camera) {}
    virtual ~Viewer() = default;

    Camera *getCamera() const { return m_camera; }
    virtual void process() = 0; ///< turns the input since the last call into a move

private:
    Camera *m_camera;
};
