#pragma once

#include "engine/DrawableObject.h"

#include <functional>

/// A drawable whose picture its owner draws: grid, scale bar, rubber band.
class CallbackDrawable : public DrawableObject
{
public:
    explicit CallbackDrawable(std::function<void(DispOpenGL *)> drawing)
        : m_drawing(std::move(drawing))
    {
    }

    void draw() override { m_drawing(display); }

private:
    std::function<void(DispOpenGL *)> m_drawing;
};
