#pragma once

#include <string>

/// What a file is, judged by the text after the last "." of its name, in any letter case and with
/// blanks behind it or without.
enum class FileKind {
    unknown = 0,
    epf = 1,
    epc = 2,
    bmp = 3,
    png = 4,
    mpf = 5,
    tiff = 6,
    jpg = 7,
    jp2 = 8,
    cfg = 9,
    ecw = 10,
    pne = 11,
    blobpne = 12,
    qtf = 13,
    qthf = 14
};

FileKind fileKindFromName(const std::string &name);
