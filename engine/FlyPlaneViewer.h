#pragma once

#include "base/shapes/BoundingBox3D.h"
#include "engine/Viewer.h"

/// Moves the 3D camera as the pointer is dragged. Up on the screen means forward, look up or rise.
class FlyPlaneViewer : public Viewer
{
public:
    using Viewer::Viewer;

    void setViewOrigin(double x, double y);    ///< where the pointer is
    void moveViewOrigin(double dx, double dy); ///< moves it; the old place becomes the previous one

    /// Bit 1: sideways turns, up and down go forward and back, or tilt with modifier word 0 set and
    /// word 2 clear. Bit 2: slide sideways, rise and sink.
    void setButtonState(int state) { m_buttons = state; }
    void setModifier(int index, int word) { m_modifiers[index] = word; }

    /// The part of the scene that has terrain, in scene coordinates: steps grow with its size.
    void setModelBox(const BoundingBox3D &box) { m_modelBox = box; }
    void setStepFactors(double forward, double shift) { m_forward = forward, m_shift = shift; }

    /// Scales the next moves, turns included; 1 is that of a key press.
    void setSpeed(double speed) { m_speed = speed; }

    /// To the south edge of the model, looking north and down.
    void reset();
    void process() override;

private:
    void turn(double degrees);
    void tilt(double degrees);
    void move(const V3D &way);

    P2D m_pointer, m_previous;
    int m_buttons = 0, m_previousButtons = 0;
    int m_modifiers[3] = {};
    double m_speed = 1;
    double m_forward = 0.001, m_shift = 0.002;
    BoundingBox3D m_modelBox;
};
