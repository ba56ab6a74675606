/*
 * Loads, saves and draws features that share one kind. The kind stands once, ahead of the count,
 * and the first feature speaks for all: it gives the kind, the display bit and the OpenGL state.
 */
#include "mapdata/features/FeatureList.h"

#include "mapdata/features/FeatureFrame.h"
#include "mapdata/features/LoadSaveFeature.h"

#include <algorithm>

namespace {

constexpr int listMarker = 2;

} // namespace

bool FeatureList::load(LoadSaveFeature &file)
{
    if (file.readByte() != listMarker)
        return false;
    const int kind = file.readByte();
    const std::uint32_t count = file.readUInt32();
    for (std::uint32_t i = 0; i < count; ++i) {
        auto feature = Feature::create(kind);
        // Checking for errors in each round ends the loop early when the count is larger than the
        // data. Features read before stay in the list.
        if (!feature || !feature->load(file) || file.hasError())
            return false;
        features.push_back(std::move(feature));
    }
    return !file.hasError();
}

void FeatureList::save(LoadSaveFeature &file) const
{
    file.writeByte(listMarker);
    // Kind 0 can't be created, but with a count of 0 load() never tries.
    file.writeByte(features.empty() ? 0 : features[0]->getType());
    file.writeUInt32(std::uint32_t(features.size()));
    for (const auto &feature : features)
        feature->save(file);
}

bool FeatureList::allReady() const
{
    return std::all_of(features.begin(), features.end(),
                       [](const auto &feature) { return feature->isReady(); });
}

bool FeatureList::draw(FeatureFrame &frame, int level) const
{
    if (features.empty())
        return true;
    Feature &first = *features[0];
    const int bit = first.getDisplayBit();
    if (bit < 0 || (frame.displayFlags >> bit & 1) == 0)
        return true;

    bool isComplete = true;
    first.setLevel(level);
    first.beginDraw();
    // Goes on after an incomplete feature, so that the others are drawn and can request their data
    // in the same frame.
    for (const auto &feature : features)
        isComplete &= feature->draw(frame);
    first.endDraw();
    return isComplete;
}
