#pragma once

#include <cstdint>
#include <string>

class InstallValues;

/// Keys that stored files depend on: with another one they can no longer be read. They keep the
/// files from being read by accident; they are no secret.
///
/// Each is an install value of the key "SOFTWARE\Orbiscape\Keys", under the name given here. The
/// defaults are those that files have been written with.
struct CipherKeys
{
    /// Those of this installation, read once.
    static const CipherKeys &get();
    /// A value that does not have the form of its key is reported and passed over.
    static CipherKeys from(const InstallValues &values);

    /// "CONTAINER", 40 hexadecimal digits: entries of container files. The stream cipher takes all
    /// of it, AES the first 16 bytes.
    std::uint8_t container[20] = {0xCD, 0x75, 0xF0, 0x19, 0x58, 0xB9, 0xB9, 0x73, 0xA8, 0x26,
                                  0x2E, 0x27, 0xAC, 0x61, 0xDC, 0x51, 0xB3, 0x12, 0xFE, 0xEC};

    /// "DATABASE", 40 hexadecimal digits: pages of the place databases.
    std::uint8_t databasePages[20] = {0xDE, 0xBD, 0x82, 0xB1, 0x1A, 0xB4, 0x1F, 0x75, 0xD8, 0xC8,
                                      0x14, 0x7A, 0x33, 0xC6, 0xB8, 0xC3, 0xAF, 0xD4, 0x9E, 0x5D};

    /// "BLOB", 16 characters: entries of blob data files and course files, key and start value in
    /// one.
    std::string blob = "k7Rw2QxMz9Tf4LpB";

    /// "PYRAMID": the key text of pyramids whose description only says that they are enciphered.
    std::string pyramid = "TRIMVEKH";

    /// "PICTURE_SEED", "PICTURE_MULTIPLIER", hexadecimal: the keystream of scrambled pictures.
    std::uint32_t pictureSeed = 0x2545F491;
    std::uint32_t pictureMultiplier = 0x5851F42D;

    /// "ROW_SEED", hexadecimal: the order of the rows of PNE pictures.
    std::uint32_t rowSeed = 0x2C1B3C6D;
};
