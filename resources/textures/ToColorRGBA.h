/*
 * Builds a ColorRGBA from three channels and leaves alpha to that type.
 */
#pragma once

#include "base/ColorRGBA.h"

inline ColorRGBA toColorRGBA(float red, float green, float blue)
{
    return {red, green, blue};
}
