#pragma once

#include "engine/OffscreenAction.h"

/// The picture of the 2D view.
class OffscreenAction2D : public OffscreenAction
{
};
