#pragma once

#include <cstdint>

/// Keys that stored files depend on: whoever changes one can no longer read them. They keep the
/// files from being read by accident; they are no secret.
namespace CipherKeys {

/// Entries of container files. The stream cipher takes all of it, AES the first 16 bytes.
constexpr std::uint8_t container[20] = {0xCD, 0x75, 0xF0, 0x19, 0x58, 0xB9, 0xB9, 0x73, 0xA8, 0x26,
                                        0x2E, 0x27, 0xAC, 0x61, 0xDC, 0x51, 0xB3, 0x12, 0xFE, 0xEC};

/// Pages of the place databases.
constexpr std::uint8_t databasePages[20] = {0xDE, 0xBD, 0x82, 0xB1, 0x1A, 0xB4, 0x1F,
                                            0x75, 0xD8, 0xC8, 0x14, 0x7A, 0x33, 0xC6,
                                            0xB8, 0xC3, 0xAF, 0xD4, 0x9E, 0x5D};

/// Entries of blob data files and course files: a text of 16 characters, key and start value in
/// one.
constexpr char blob[] = "k7Rw2QxMz9Tf4LpB";

/// The keystream of scrambled pictures (".epf"), and the key text of the pyramids whose description
/// only says that they are enciphered.
constexpr std::uint32_t pictureSeed = 0x2545F491;
constexpr std::uint32_t pictureMultiplier = 0x5851F42D;
constexpr char pyramid[] = "TRIMVEKH";

} // namespace CipherKeys
