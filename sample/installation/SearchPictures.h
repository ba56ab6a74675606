#pragma once

#include <QString>

/// The two signs of the search marker, and the pictures of the category buttons.
bool writeSearchPictures(const QString &programFolder);
