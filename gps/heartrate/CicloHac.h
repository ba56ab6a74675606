#pragma once

#include <QDateTime>
#include <QObject>
#include <array>
#include <cstdint>
#include <vector>

/// Sixteen bytes of the monitor's memory.
struct CicloRecord
{
    std::array<std::uint16_t, 8> words{};

    std::uint8_t byte(int index) const { return words[index / 2] >> (index % 2 * 8); }
};

struct CicloTraining
{
    enum DumpKind { NoDump, TextDump, BinaryDump };

    int number = 0;          ///< in the order in which the trainings lie in the memory
    QDateTime startDateTime; ///< null when the monitor has stored no valid date
    CicloRecord startRecord;
    int startIndex = 0; ///< of its first word in the memory
    std::vector<CicloRecord> dataRecords;
    CicloRecord finalRecord;
    CicloRecord endRecord;
    int endIndex = 0;
    int descent = 0, ascent = 0;      ///< metres
    int duration = 0, movingTime = 0; ///< seconds
    int distance = 0;                 ///< metres
    int maxPulse = 0, meanPulse = 0;
    DumpKind dumpKind = NoDump;
    int interval = 0; ///< seconds between two samples
    bool complete = false;
};

enum class CicloChannel { Altitude = 0, Pulse = 2, Speed = 3, Cadence = 7, Temperature = 8 };

/// The trainings in a dump of a heart-rate monitor's memory ("*.dat"), oldest first. A file that is
/// missing, cut or foreign has none.
class CicloHac : public QObject
{
    Q_OBJECT

public:
    /// What the user should hear about the file.
    struct Notice
    {
        QString text;
        bool isWarning = true;
    };

    explicit CicloHac(const QString &fileName);

    const std::vector<Notice> &getNotices() const { return m_notices; }

    int getNumTrainings() const { return int(m_trainings.size()); }
    CicloTraining getTraining(int index) const; ///< an empty one outside the list
    bool isTrainingValid(int index) const { return getTraining(index).distance > 0; }
    QString getTrainingName(int index) const; ///< its date and time
    /// A value for every \a step metres or seconds, in m, bpm, km/h, rpm or °C.
    std::vector<int> getChannel(int index, CicloChannel channel, bool byDistance, int step) const;

private:
    struct Memory;

    void scanRing(const Memory &memory);
    void keep(CicloTraining training, int year);
    QDate startDate(const CicloTraining &training, int year);

    int m_variant = 0; ///< of the device
    std::vector<CicloTraining> m_trainings;
    std::vector<Notice> m_notices;
};
