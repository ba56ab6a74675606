/*
 * Asks fontconfig once for the best match to Arial and keeps the answer for the rest of the run.
 */
#include "platform/DefaultFont.h"

#include <fontconfig/fontconfig.h>

#include <memory>

namespace {

std::string findFont(const char *family)
{
    using Pattern = std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)>;

    const Pattern wanted(FcPatternCreate(), FcPatternDestroy);
    FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8 *>(family));
    FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
    // These substitutions add the user's and the system's replacement rules, which FcFontMatch()
    // expects to be done beforehand.
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());

    FcResult result;
    const Pattern found(FcFontMatch(nullptr, wanted.get(), &result), FcPatternDestroy);
    FcChar8 *file = nullptr;
    if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &file) != FcResultMatch)
        return {};
    // The text belongs to the pattern, so it is copied before the pattern is destroyed.
    return reinterpret_cast<const char *>(file);
}

} // namespace

std::string defaultFontFile()
{
    static const std::string file = findFont("Arial");
    return file;
}
