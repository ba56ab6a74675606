/*
 * Maps a file name to its kind by looking up the text behind the last dot in a small table.
 */
#include "resources/files/FileKind.h"

#include <strings.h>

FileKind fileKindFromName(const std::string &name)
{
    static const struct
    {
        const char *extension;
        FileKind kind;
    } kinds[] = {
        {"epf", FileKind::epf},   {"epc", FileKind::epc},         {"bmp", FileKind::bmp},
        {"png", FileKind::png},   {"mpf", FileKind::mpf},         {"tif", FileKind::tiff},
        {"tiff", FileKind::tiff}, {"jpg", FileKind::jpg},         {"jpc", FileKind::jp2},
        {"jp2", FileKind::jp2},   {"cfg", FileKind::cfg},         {"ecw", FileKind::ecw},
        {"pne", FileKind::pne},   {"blobpne", FileKind::blobpne}, {"qtf", FileKind::qtf},
        {"qthf", FileKind::qthf},
    };

    const size_t dot = name.rfind('.');
    if (dot == std::string::npos)
        return FileKind::unknown;
    // The count runs to the last non-blank: in "a.PNG  " the dot is at 1 and the G at 4, so 3
    // characters stay. A name ending in its dot gives an empty text, which matches no entry.
    const std::string extension = name.substr(dot + 1, name.find_last_not_of(' ') - dot);
    for (const auto &entry : kinds) {
        if (strcasecmp(extension.c_str(), entry.extension) == 0)
            return entry.kind;
    }
    return FileKind::unknown;
}
