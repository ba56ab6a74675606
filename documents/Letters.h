#pragma once

#include <QSize>

/// A length that suits the usual letters, for those of this screen: between the toolkit's whole
/// steps of scaling only they grow.
int forLetters(int pixels);
/// The same for the size of a window, which still fits the screen.
QSize forLetters(const QSize &window);
