#pragma once

#include <QImage>

/// The picture that the program shows while it starts: hills at daybreak under a title.
QImage drawTitlePicture(const QString &title);
