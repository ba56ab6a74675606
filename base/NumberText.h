#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

/// Numbers as texts in files, databases and messages to devices. The decimal point is always a
/// point, whatever locale the user, the toolkit or the host of the plug-in has set.

/// As printf's "%.*f".
std::string formatFixed(double value, int decimals = 6);
/// As printf's "%.*g".
std::string formatGeneral(double value, int digits = 6);
/// The shortest text that reads back as exactly this number.
std::string formatShortest(double value);

/// The number at the front of \a text, by the rules of strtod and atoi: leading blanks and one
/// sign are allowed, what follows the number is ignored, and a text that begins with no number
/// gives 0. \a length receives how many characters were read, blanks included; 0 for no number.
/// A whole number that is too large becomes the nearest one there is.
double parseDouble(std::string_view text, std::size_t *length = nullptr);
int parseInt(std::string_view text, std::size_t *length = nullptr);
std::int64_t parseInt64(std::string_view text, std::size_t *length = nullptr);
std::uint64_t parseUInt64(std::string_view text, std::size_t *length = nullptr);
