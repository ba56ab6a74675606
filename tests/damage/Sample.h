#pragma once

#include "Damage.h"

#include <functional>

/// A kind of file that the program reads: a small sound one, and the way in which it is read.
/// Folders end in "/".
struct Sample
{
    std::string name;
    /// What will be damaged; \a folder is there for files that come and go.
    std::function<Bytes(const std::string &folder)> make;
    /// Writes the content, sound or damaged, with all other files that the program needs.
    std::function<void(const std::string &folder, const Bytes &content)> write;
    /// As the program reads it. False: no picture, no record.
    std::function<bool(const std::string &folder)> read;
};

using Samples = std::vector<Sample>;

Samples courseSamples();   ///< courses and settings of the training module
Samples geometrySamples(); ///< meshes, curves and domains
Samples heartRateSamples();
Samples exchangeSamples(); ///< the files from which map objects are imported
Samples pictureSamples();
Samples tileSamples();      ///< tiled pictures and heights, pyramids
Samples containerSamples(); ///< containers, their lists, blob files and directories
Samples recordSamples();    ///< scenes, vector layer, place database, data sets, projects
Samples gpsSamples();       ///< Magellan files, and what receivers send
Samples rideSamples();      ///< phrases, device programs, simulated devices, user database

/// Writes \a content as the file \a name.
std::function<void(const std::string &folder, const Bytes &content)> asFile(std::string name);
void writeFile(const std::string &file, const Bytes &content);
void writeText(const std::string &file, const std::string &text);
Bytes readFile(const std::string &file);
/// A PNG file whose chunks have sound check sums, so that what they hold reaches the decoder; other
/// files as they are.
Bytes withCheckSums(Bytes png);
inline Bytes toBytes(const std::string &text)
{
    return {text.begin(), text.end()};
}
