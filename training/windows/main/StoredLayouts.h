#pragma once

#include "training/plugin/SLWindowLayout.h"

#include <optional>

/// The layouts in the user database: each owner has one for programs and one for map courses. The
/// owner is a user's ID, or -1 for the studio.

bool storeLayout(const SLWindowLayout &layout, int owner, bool isMapCourse);

/// Nothing unless there is one that holds the same windows as \a present.
std::optional<SLWindowLayout> loadLayout(const SLWindowLayout &present, int owner,
                                         bool isMapCourse);
