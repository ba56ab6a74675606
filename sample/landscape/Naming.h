#pragma once

#include "sample/landscape/Landscape.h"

#include <QStringList>

/// Gives the sample landscape its names, house numbers, postcodes and points of interest.
void nameLandscape(Landscape &landscape);

QStringList words(const char *text); ///< split at each '|'
/// The nearest town or village.
const Settlement &nearestPlace(const std::vector<Settlement> &settlements, const P2D &p);
