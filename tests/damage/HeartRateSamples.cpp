/*
 * Builds heart rate recordings of three trainings in two layouts and reads them with CicloHac.
 * wholeFile lets the damage hit the finished file, while memoryOnly hands out part of the device
 * memory and packs it into a new file after the damage. Both end in readRecording, which asks for
 * the name and two channels of each training it finds.
 */
#include "Sample.h"

#include "gps/heartrate/CicloHac.h"
#include "sample/installation/HeartRateDump.h"

namespace {

// memoryOnly makes and writes from the same start, so its 400 bytes are the words 128 to 327.
constexpr int firstWord = 128, wordCount = 200; ///< of the header and the trainings

HeartRateDump makeDump(HeartRateDump::Layout layout)
{
    HeartRateDump dump(layout, 0x2005);
    const std::vector<int> samples(6, HeartRateDump::sample(100, 3, 2));
    // A training gets 30 samples: four blocks of six and six more at the end.
    for (const int date : {0x0615, 0x0229, 0x0101}) {
        dump.start(date, 0x0930, 500, 100);
        for (int i = 0; i < 4; ++i)
            dump.addData(samples);
        dump.finish(samples, 50);
    }
    return dump;
}

bool readRecording(const std::string &folder)
{
    const CicloHac reader(QString::fromStdString(folder + "a.dat"));
    for (int i = 0; i < reader.getNumTrainings(); ++i) {
        reader.getTrainingName(i);
        reader.getChannel(i, CicloChannel::Speed, true, 1);
        reader.getChannel(i, CicloChannel::Altitude, false, 1);
    }
    return reader.getNumTrainings() > 0;
}

Sample wholeFile(const char *name, HeartRateDump::Layout layout)
{
    return {name,
            [=](const std::string &) { return toBytes(makeDump(layout).toFile().toStdString()); },
            asFile("a.dat"), readRecording};
}

/// The damage lies in the memory, and the check sum is right, so that it reaches the decoder.
Sample memoryOnly(const char *name, HeartRateDump::Layout layout)
{
    const auto make = [=](const std::string &) {
        const HeartRateDump dump = makeDump(layout);
        Bytes bytes;
        for (int i = 0; i < wordCount; ++i)
            appendLittleEndian(bytes, dump.memory[firstWord + i]);
        return bytes;
    };
    const auto write = [=](const std::string &folder, const Bytes &bytes) {
        HeartRateDump dump(layout, 0);
        // The damaged bytes may be shorter or longer than the sample. An odd last byte is dropped
        // and words past the memory are left out: 301 bytes fill the words 128 to 277.
        for (size_t i = 0; i < bytes.size() / 2 && firstWord + i < dump.memory.size(); ++i)
            dump.memory[firstWord + i] = loadLittleEndian<std::uint16_t>(&bytes[2 * i]);
        writeText(folder + "a.dat", dump.toFile().toStdString());
    };
    return {name, make, write, readRecording};
}

} // namespace

Samples heartRateSamples()
{
    return {wholeFile("heart-rate-text", HeartRateDump::Text),
            wholeFile("heart-rate-binary", HeartRateDump::Binary),
            memoryOnly("heart-rate-text-memory", HeartRateDump::Text),
            memoryOnly("heart-rate-binary-memory", HeartRateDump::Binary)};
}
