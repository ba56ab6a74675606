#pragma once

#include <QImage>

/// A picture with its transparency, as the signs of the map have it.
bool writeTiff(const QString &fileName, const QImage &picture);
