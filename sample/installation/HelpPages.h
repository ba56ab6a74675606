#pragma once

#include "core/EditionCatalogue.h"

/// The legend, and web pages in the place of the edition's compiled help files.
bool writeHelpPages(const Edition &edition, const QString &programFolder);
