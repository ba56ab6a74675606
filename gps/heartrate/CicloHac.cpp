/*
 * Turns a memory dump into a list of trainings, and a training into evenly spaced channel values.
 * The constructor has the file decoded and its sum checked, scanRing collects the records from a
 * start to an end record, and keep sums them up and stores the training. The list is sorted by
 * date only after that. Samples are not stored: samplesOf unpacks them from the records in keep
 * and again for each channel, and needs m_variant both times, so this is set before the scan.
 */
#include "gps/heartrate/CicloHac.h"

#include "base/LittleEndian.h"
#include "base/LumError.h"
#include "platform/LocalTime.h"
#include "platform/ReadFile.h"

#include <QLocale>
#include <algorithm>
#include <numeric>
#include <optional>

namespace {

using Words = std::vector<std::uint16_t>;

// Five bytes in front, 16384 words of five bytes and a check sum of four make 81929, one less than
// this.
constexpr int textDumpSize = 81930;
constexpr int recordWords = 8, samplesPerRecord = 6;
constexpr int variantWithoutCadence = 2;
constexpr int shortestTraining = 180; ///< seconds

// The values after StartRecord count on: 0xB, 0xC and 0xD.
enum RecordKind { NoRecord, StartRecord = 0xA, DataRecord, FinalRecord, EndRecord };

// The file

/// What is no digit counts as 0.
std::uint16_t hexWord(const char *digits)
{
    std::uint16_t word = 0;
    for (int i = 0; i < 4; ++i)
        word = word * 16 + QByteArray(digits + i, 1).toInt(nullptr, 16);
    return word;
}

CicloTraining::DumpKind dumpKindOf(const QByteArray &file)
{
    if (file.size() < 5 || !file.startsWith("AFRO"))
        return CicloTraining::NoDump;
    // At exactly this size the fifth byte does not matter; at others it decides.
    if (file.size() == textDumpSize)
        return CicloTraining::TextDump;
    if (file[4] == '\2')
        return CicloTraining::BinaryDump;
    return file[4] == '\0' || file[4] == '\1' ? CicloTraining::NoDump : CicloTraining::TextDump;
}

/// None when the file is cut or its check sum is wrong.
Words readWords(const QByteArray &file, bool isText)
{
    const int count = isText ? 16384 : 32840, first = isText ? 5 : 6, size = isText ? 5 : 2;
    if (file.size() < first + count * size + 4)
        return {};
    Words words(count);
    const char *place = file.constData() + first;
    for (std::uint16_t &word : words) {
        word = isText ? hexWord(place) : loadLittleEndian<std::uint16_t>(place);
        place += size;
    }
    // Only the low 16 bits of the sum count. In both kinds of file the expected value is four
    // hexadecimal digits, directly behind the last word, where place has come to rest.
    const std::uint16_t sum = std::accumulate(words.begin(), words.end(), 0u);
    return sum == hexWord(place) ? words : Words();
}

// Each hexadecimal digit is read as a decimal one: 0x23 becomes 10 * 2 + 3 = 23.
int fromBcd(unsigned digits)
{
    return digits == 0 ? 0 : 10 * fromBcd(digits >> 4) + int(digits & 15);
}

// The samples

struct Sample
{
    // Altitude and pulse are changes, so their absolute values need the start record and a running
    // sum. Temperature and cadence exist once per record and are the same in all its samples.
    int seconds = 0, metres = 0;
    int altitudeChange = 0, pulseChange = 0;
    int temperature = 0, cadence = 0;
};

// Two's complement in count bits: with four of them 7 stays 7 and 15 becomes -1.
int signedBits(unsigned word, int first, int count)
{
    const int value = word >> first & ((1 << count) - 1);
    return value < 1 << (count - 1) ? value : value - (1 << count);
}

/// Large changes are stored in coarser steps.
int altitudeChange(int code, bool isText)
{
    if (std::abs(code) <= 15)
        return code;
    // In a text dump each step beyond 16 is worth seven: 20 becomes 16 + 7 * 4 = 44, and -20
    // becomes -44.
    const int edge = code > 0 ? 16 : -16;
    return edge + (isText ? 7 * (code - edge) : (code - edge) / 112);
}

std::vector<Sample> samplesOf(const CicloTraining &training, int variant)
{
    const bool isText = training.dumpKind == CicloTraining::TextDump;
    std::vector<Sample> samples;
    const auto add = [&](const CicloRecord &record, int seconds, int temperature, int cadence) {
        // The remaining seconds end the loop early and shorten the last sample: 50 seconds at an
        // interval of 20 give samples of 20, 20 and 10.
        for (int i = 0; i < samplesPerRecord && seconds > 0; ++i, seconds -= training.interval) {
            // From the low end: six bits of distance in tens of metres, six of altitude code, four
            // of half the pulse change. 0x1045 is 50 metres, 1 up and 2 beats more.
            const unsigned word = record.words[2 + i];
            samples.push_back({std::min(seconds, training.interval), 10 * int(word & 63),
                               altitudeChange(signedBits(word, 6, 6), isText),
                               2 * signedBits(word, 12, 4), temperature, cadence});
        }
    };
    const bool hasCadence = variant != variantWithoutCadence;
    for (const CicloRecord &record : training.dataRecords) {
        add(record, samplesPerRecord * training.interval,
            isText ? record.byte(1) : std::int8_t(record.byte(1)), hasCadence ? record.byte(2) : 0);
    }
    // The final record says how many seconds it covers, one byte earlier in the variant without
    // cadence. A training without such a record has zeros here, so nothing is added.
    const CicloRecord &last = training.finalRecord;
    add(last, last.byte(hasCadence ? 3 : 2), std::int8_t(last.byte(1)), 0);
    return samples;
}

int startAltitude(const CicloTraining &training)
{
    return std::int16_t(training.startRecord.words[6]);
}

int startPulse(const CicloTraining &training)
{
    return std::int16_t(training.startRecord.words[7]);
}

void summarise(CicloTraining &training, const std::vector<Sample> &samples)
{
    int pulse = training.maxPulse = startPulse(training), pendingClimb = 0;
    qint64 pulseSum = pulse;
    for (const Sample &sample : samples) {
        training.duration += sample.seconds;
        training.movingTime += sample.metres > 0 ? sample.seconds : 0;
        training.distance += sample.metres;
        pulse += sample.pulseChange;
        pulseSum += pulse;
        training.maxPulse = std::max(training.maxPulse, pulse);
        // Small ups and downs cancel out before they count: +1, -1, +1, +1 adds 2 to the ascent
        // and nothing to the descent.
        pendingClimb += sample.altitudeChange;
        if (std::abs(pendingClimb) >= 2) {
            (pendingClimb > 0 ? training.ascent : training.descent) += std::abs(pendingClimb);
            pendingClimb = 0;
        }
    }
    training.meanPulse = samples.empty() ? 0 : int(pulseSum / qint64(samples.size()));
}

// The channels

struct Reading
{
    int position = 0, value = 0;
};

/// In km/h, from the whole metres per second of the 20 seconds that end with a sample.
int speedAt(const std::vector<Sample> &samples, int index, int interval)
{
    int metres = 0;
    // At an interval of 5 the window has four samples; 110 metres in them are 5 whole metres per
    // second, so 18 km/h.
    for (int i = std::max(0, index + 1 - 20 / interval); i <= index; ++i)
        metres += samples[i].metres;
    return int(metres / 20 * 3.6);
}

std::vector<Reading> readingsOf(const CicloTraining &training, const std::vector<Sample> &samples,
                                CicloChannel channel, bool byDistance)
{
    Reading now{0, channel == CicloChannel::Altitude ? startAltitude(training)
                   : channel == CicloChannel::Pulse  ? startPulse(training)
                                                     : 0};
    // The reading at position 0 is there even without samples, and resample relies on it.
    std::vector<Reading> readings{now};
    for (int i = 0; i < int(samples.size()); ++i) {
        const Sample &sample = samples[i];
        now.position += byDistance ? sample.metres : sample.seconds;
        switch (channel) {
        case CicloChannel::Altitude:
            now.value += sample.altitudeChange;
            break;
        case CicloChannel::Pulse:
            now.value += sample.pulseChange;
            break;
        case CicloChannel::Speed:
            now.value = speedAt(samples, i, training.interval);
            break;
        case CicloChannel::Cadence:
            now.value = sample.cadence;
            break;
        case CicloChannel::Temperature:
            now.value = sample.temperature;
            break;
        }
        readings.push_back(now);
    }
    return readings;
}

std::vector<int> resample(const std::vector<Reading> &readings, int step)
{
    std::vector<int> values{readings.front().value};
    int position = step;
    for (size_t i = 1; i < readings.size(); ++i) {
        const Reading &a = readings[i - 1], &b = readings[i];
        // Here position lies beyond a.position, so two readings at the same place, as when
        // standing still by distance, skip the loop and never divide by zero. Between 100 at 0 and
        // 110 at 20, a step of 10 gives 105 and 110. What follows the last full step is dropped.
        for (; position <= b.position; position += step) {
            const double change = double(b.value - a.value) * (position - a.position);
            values.push_back(int(a.value + change / (b.position - a.position)));
        }
    }
    return values;
}

} // namespace

/// A header, and behind it a ring of records that the monitor writes round and round.
struct CicloHac::Memory
{
    CicloTraining::DumpKind kind;
    Words words;
    // Indexes into words, with ringEnd one past the last. fromFile fills the members by position,
    // so their order matters.
    int variant, ringBegin, ringEnd, yearWord;

    static std::optional<Memory> fromFile(const QByteArray &file)
    {
        const CicloTraining::DumpKind kind = dumpKindOf(file);
        if (kind == CicloTraining::NoDump)
            return std::nullopt;
        const Words words = readWords(file, kind == CicloTraining::TextDump);
        if (words.empty())
            return std::nullopt;

        const std::uint16_t device = words[128];
        if (kind == CicloTraining::BinaryDump) {
            if (device != 0xC831)
                return std::nullopt;
            return Memory{kind, words, 4, 160, 32768, 130};
        }
        if (device == 0xB734 || device == 0xB735)
            return Memory{kind, words, device == 0xB734 ? 1 : 3, 152, 16384, 142};
        return Memory{kind, words, variantWithoutCadence, 144, 16384, 142};
    }

    int kindAt(int index) const
    {
        // A binary dump has to repeat the kind in both halves of the low byte: 0xBB is a
        // DataRecord, 0xB3 is none.
        const int low = words[index] & 15, high = words[index] >> 4 & 15;
        return kind == CicloTraining::TextDump || low == high ? low : NoRecord;
    }

    CicloRecord recordAt(int index) const
    {
        CicloRecord record;
        std::copy_n(words.begin() + index, recordWords, record.words.begin());
        return record;
    }

    CicloTraining trainingStartedAt(int index) const
    {
        constexpr int intervals[] = {2, 5, 10, 20};
        CicloTraining training;
        training.startRecord = recordAt(index);
        training.startIndex = index;
        training.dumpKind = kind;
        training.interval =
            kind == CicloTraining::TextDump ? 20 : intervals[training.startRecord.byte(1) & 3];
        return training;
    }
};

CicloHac::CicloHac(const QString &fileName)
{
    const auto file = readFile(fileName);
    if (!file) {
        LumError(4, "CicloHac::CicloHac(QStr fileName)", "File %s not found.\n",
                 qUtf8Printable(fileName));
        return;
    }
    const std::optional<Memory> memory = Memory::fromFile(*file);
    if (!memory)
        return;
    m_variant = memory->variant;
    scanRing(*memory);
    // Undated trainings come first and keep their order. Afterwards the index of a training may
    // differ from its number, which still follows the memory.
    std::stable_sort(m_trainings.begin(), m_trainings.end(), [](const auto &a, const auto &b) {
        return b.startDateTime.isValid()
               && (!a.startDateTime.isValid() || a.startDateTime < b.startDateTime);
    });
}

void CicloHac::scanRing(const Memory &memory)
{
    std::optional<CicloTraining> open;
    bool wrapped = false;
    for (int index = memory.ringBegin;; index += recordWords) {
        // The test for equality needs a ring of whole records: 32768 - 160 is 4076 times 8.
        if (index == memory.ringEnd) {
            // A second round is made only for a training still open at the end of the ring. A
            // start record at the beginning shows that its continuation is not there.
            if (wrapped || !open || memory.kindAt(memory.ringBegin) == StartRecord)
                return;
            wrapped = true;
            index = memory.ringBegin;
        }
        const int kind = memory.kindAt(index);
        if (kind == StartRecord) {
            open = memory.trainingStartedAt(index);
        } else if (open && kind == DataRecord) {
            open->dataRecords.push_back(memory.recordAt(index));
        } else if (open && kind == FinalRecord) {
            open->finalRecord = memory.recordAt(index);
        } else if (open && kind == EndRecord) {
            open->endRecord = memory.recordAt(index);
            open->endIndex = index;
            // The records hold only month and day, so all trainings share the year from the
            // header.
            keep(std::move(*open), fromBcd(memory.words[memory.yearWord]));
            open.reset();
            // What lies behind this record was read in the first round.
            if (wrapped)
                return;
        }
    }
}

void CicloHac::keep(CicloTraining training, int year)
{
    if (training.startRecord.words[1] == training.endIndex
        || training.endRecord.words[1] == training.endIndex) {
        // A translation has to keep the %d, since the translated text serves as the format.
        m_notices.push_back({QString::asprintf(
            qUtf8Printable(tr("Fehler beim Konvertieren von TrainingData Nr. %d, Inkonsitenz in "
                              "Datenstruktur")),
            getNumTrainings() + 1)});
        return;
    }
    // The duration is 0 until summarise has added up the samples; trainings that are too short are
    // then dropped without a notice.
    summarise(training, samplesOf(training, m_variant));
    if (training.duration < shortestTraining)
        return;

    const QTime time(fromBcd(training.startRecord.byte(5)), fromBcd(training.startRecord.byte(4)));
    // Without a valid date the training is still kept, its startDateTime null.
    if (const QDate date = startDate(training, year); date.isValid())
        training.startDateTime = localDateTime(date, time);
    training.number = getNumTrainings();
    training.complete = true;
    m_trainings.push_back(std::move(training));
}

QDate CicloHac::startDate(const CicloTraining &training, int year)
{
    const int month = fromBcd(training.startRecord.byte(7));
    const int day = fromBcd(training.startRecord.byte(6));
    // The calendar of these monitors gives February thirty days.
    if (training.dumpKind == CicloTraining::TextDump && month == 2 && (day == 29 || day == 30)
        && year >= 2003 && year <= 2009) {
        // Day 30 becomes 2 March. This notice is no warning, and the training keeps a usable date.
        m_notices.push_back({tr("Datum des HAC4 einstellen, Datumsfehler!"), false});
        return {year, 3, day - 28};
    }
    if (!QDate::isValid(year, month, day)) {
        m_notices.push_back({QString::asprintf(
            qUtf8Printable(tr("Fehler beim Konvertieren des Datumsformates (j=%d,m=%d,d=%d)")),
            year, month, day)});
    }
    return {year, month, day};
}

CicloTraining CicloHac::getTraining(int index) const
{
    // The empty training is not complete, which is how getChannel notices a bad index.
    return index >= 0 && index < getNumTrainings() ? m_trainings[index] : CicloTraining();
}

QString CicloHac::getTrainingName(int index) const
{
    return QLocale::system().toString(getTraining(index).startDateTime, QLocale::ShortFormat);
}

std::vector<int> CicloHac::getChannel(int index, CicloChannel channel, bool byDistance,
                                      int step) const
{
    const CicloTraining training = getTraining(index);
    if (!training.complete || step <= 0)
        return {};
    return resample(readingsOf(training, samplesOf(training, m_variant), channel, byDistance),
                    step);
}
