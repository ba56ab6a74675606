#pragma once

#include <QFont>
#include <optional>

class QWidget;

/// The font for the digits that the user picks, beginning with \a present. Nothing when he cancels.
std::optional<QFont> askForDigitFont(QWidget *parent, QFont present);
