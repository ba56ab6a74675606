#pragma once

#include "resources/pictures/RawPicture.h"

#include <string>

/// Scrambles and, applied again, descrambles in place. An empty key changes nothing.
void keystreamXor(uint8_t *bytes, size_t length, const std::string &key);
void keystreamXorPicture(RawPicture &picture, const std::string &key);         ///< in memory order
void keystreamXorPictureBottomUp(RawPicture &picture, const std::string &key); ///< last row first
