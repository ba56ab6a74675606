#pragma once

#include "engine/DrawableObject.h"

#include <memory>
#include <vector>

class Simple2D;

/// Draws screen pictures over the scene, in the order in which they were added.
class Simple2DDraw : public DrawableObject
{
public:
    Simple2DDraw();
    ~Simple2DDraw() override;

    void add(Simple2D *item); ///< owned from now on
    void draw() override;

private:
    std::vector<std::unique_ptr<Simple2D>> m_items;
};
