#pragma once

#include <string>

/// The font file for labels and signs: what the system has for Arial. Empty when it has no
/// scalable font at all.
std::string defaultFontFile();
