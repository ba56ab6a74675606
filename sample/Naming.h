#pragma once

#include "sample/Landscape.h"

/// Gives the sample landscape its names, house numbers, postcodes and points of interest.
void nameLandscape(Landscape &landscape);
