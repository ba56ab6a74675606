/*
 * Turns a training into the text of a semicolon-separated table. toCsv first replaces the samples
 * of its own copy with one mean per second, then builds a CsvWriter, whose constructor does the
 * whole job by appending lines to a single string. The wanted columns have to be picked before the
 * first line is written, because both the statistics and the table read their headings, values and
 * decimals from that same list.
 */
#include "training/evaluation/TrainingCsv.h"

#include "training/courses/SLPath.h"
#include "training/evaluation/StoredTraining.h"

#include <algorithm>

namespace {

using Sample = SLTrainingData;

/// Each run of samples of the same second becomes their mean, in the values that are exported.
std::vector<Sample> mergeSeconds(const std::vector<Sample> &samples)
{
    // Only neighbouring samples are compared, so the samples are expected in order of time; a
    // second that comes back later would get another line. Samples at 5, 5 and 6 s with 100, 110
    // and 120 W become 105 W at 5 s and 120 W at 6 s.
    std::vector<Sample> merged;
    for (auto first = samples.begin(); first != samples.end();) {
        // The first sample matches its own time, so a run holds at least one sample. That keeps
        // the division below from meeting zero and makes the loop advance.
        const auto end = std::find_if(first, samples.end(), [&](const Sample &sample) {
            return sample.getPointInTime() != first->getPointInTime();
        });
        const auto mean = [&](auto get) {
            double sum = 0;
            for (auto sample = first; sample != end; ++sample)
                sum += (*sample.*get)();
            return sum / double(end - first);
        };
        // Starts as a copy of the run's first sample, which supplies the time and whatever is not
        // averaged below.
        Sample &second = merged.emplace_back(*first);
        second.setPower(mean(&Sample::getPower));
        second.setDistance(mean(&Sample::getDistance));
        second.setSpeed(mean(&Sample::getSpeed));
        second.setEnergy(mean(&Sample::getEnergy));
        second.setRpm(mean(&Sample::getRpm));
        second.setGrade(mean(&Sample::getGrade));
        // The cast cuts the fraction off: gears 3 and 4 have the mean 3.5 and are exported as 3.
        second.setGear(int(mean(&Sample::getGear)));
        second.setPulse(mean(&Sample::getPulse));
        second.setPulsePercent(mean(&Sample::getPulsePercent));
        first = end;
    }
    return merged;
}

// Ties a part to its heading, to the way its value is read from a sample, and to its decimals.
// Statistics and table both go through it, so they agree in unit and rounding.
struct Column
{
    CsvPart part;
    QString heading;
    StoredTraining::Value value;
    int decimals = 0;

    QString text(double number) const
    {
        return decimals == 0 ? wholeText(number) : fixedText(number, decimals);
    }
};

class CsvWriter
{
    // Gives tr() the export dialog's class name as its context, so the texts here are looked up
    // among that dialog's translations.
    Q_DECLARE_TR_FUNCTIONS(WinVelmontExportTrainingData)

public:
    // Keeps references only, the owner being a member of the training, so the training must
    // outlive the writer.
    CsvWriter(const StoredTraining &stored, const std::set<CsvPart> &parts)
        : m_stored(stored), m_owner(stored.owner)
    {
        // The order of allColumns() decides the order in the file. CommonInfo has no column of its
        // own; it switches the lines above the table.
        for (const Column &column : allColumns()) {
            if (parts.count(column.part))
                m_columns.push_back(column);
        }
        if (parts.count(CsvPart::CommonInfo)) {
            writeInformation();
            writeStatistics();
        }
        writeTable();
    }

    const QString &text() const { return m_text; }

private:
    // Without cells this gives a blank line.
    void line(const QStringList &cells = {}) { m_text += cells.join(';') + "\r\n"; }

    std::vector<Column> allColumns() const
    {
        const bool inMiles = m_owner.getRouteUnit() != 0;
        // Chains a getter of the sample with a conversion of the owner, so the value comes out in
        // the unit that the heading names. The result holds this writer's pointer and must not be
        // used after the writer is gone.
        const auto converted = [this](auto convert, auto get) {
            return [=](const Sample &sample) { return (m_owner.*convert)((sample.*get)()); };
        };
        // The number at the end of an entry is its count of decimals; entries without one are
        // written as whole numbers.
        return {
            {CsvPart::Power, tr("Leistung (W)"), &Sample::getPower},
            {CsvPart::Distance, inMiles ? tr("Weg (Meilen)") : tr("Weg (km)"),
             converted(&SLUser::convertDistance, &Sample::getDistance), 2},
            {CsvPart::Speed,
             inMiles ? tr("Geschwindigkeit (Meilen/h)") : tr("Geschwindigkeit (km/h)"),
             converted(&SLUser::convertSpeed, &Sample::getSpeed), 1},
            {CsvPart::Energy, m_owner.getEnergyUnit() ? tr("Energie (kCal)") : tr("Energie (kJ)"),
             converted(&SLUser::convertEnergy, &Sample::getEnergy)},
            {CsvPart::RPM, tr("Drehzahl (1/min)"), &Sample::getRpm},
            {CsvPart::Pitch, tr("Steigung (%)"), &Sample::getGrade, 1},
            {CsvPart::Gear, tr("Gang"), &Sample::getGear},
            {CsvPart::Pulse, tr("Puls (1/min)"), &Sample::getPulse},
            {CsvPart::PulsePercent, tr("Puls-%"), &Sample::getPulsePercent},
        };
    }

    void writeInformation()
    {
        const SLTraining &training = m_stored.training;
        line({tr("Name:"), m_owner.getName() + ", " + m_owner.getFirstName()});
        line({{}, m_stored.deviceType, m_stored.deviceModel});
        line({tr("Kurs:"), m_stored.courseName()});
        // A training can be without a course; then the two lines of remarks are left out.
        if (m_stored.course) {
            line({tr("Kommentare:"), m_stored.course->getRemark(m_stored.language)});
            line({QString(), m_stored.course->getComment2(m_stored.language)});
        }
        line({tr("Datum:"), training.getCreated().toString("dd.MM.yyyy hh:mm:ss")});
        line({tr("Trainingszeit:"), durationText(training.getDuration())});
        line({tr("Trainingstrecke:"), fixedText(m_owner.convertDistance(training.getDistance()), 2),
              m_owner.getRouteUnit() ? tr("Meilen") : tr("km")});
        line({tr("Energieverbrauch:"), wholeText(m_owner.convertEnergy(training.getEnergyUse())),
              m_owner.getEnergyUnit() ? tr("kCal") : tr("kJ")});
        // The three pulses share one cell, for example "( Startpuls 150, Endpuls 110, Differenz 40
        // )".
        if (training.hasRecovery())
            line({tr("Fitnessnote:"), fixedText(training.getRecoveryNote(), 1),
                  QString("( %1 %2, %3 %4, %5 %6 )")
                      .arg(tr("Startpuls"), wholeText(training.getRecoveryStartPulse()),
                           tr("Endpuls"), wholeText(training.getRecoveryEndPulse()),
                           tr("Differenz"), wholeText(training.getRecoveryDifference()))});
        line();
        line();
    }

    // Follows an order of its own, not that of the table, and skips parts that were not picked.
    // Distance and energy get no line here.
    void writeStatistics()
    {
        line({{}, tr("Durchschnitt"), tr("Maximum"), tr("Minimum")});
        for (const CsvPart part :
             {CsvPart::Power, CsvPart::Pulse, CsvPart::RPM, CsvPart::PulsePercent, CsvPart::Gear,
              CsvPart::Speed, CsvPart::Pitch}) {
            const auto column = std::find_if(m_columns.begin(), m_columns.end(),
                                             [=](const Column &c) { return c.part == part; });
            if (column == m_columns.end())
                continue;
            const bool isPulse = part == CsvPart::Pulse || part == CsvPart::PulsePercent;
            const auto [mean, maximum, minimum] = m_stored.statistics(column->value, isPulse);
            line({column->heading, column->text(mean), column->text(maximum),
                  column->text(minimum)});
        }
        line();
    }

    // Headings and cells run over the same list, which keeps them aligned. The time is not part of
    // that list and comes first whatever was picked.
    void writeTable()
    {
        QStringList headings{tr("Zeit")};
        for (const Column &column : m_columns)
            headings << column.heading;
        line(headings);
        for (const Sample &sample : m_stored.samples) {
            QStringList cells{durationText(sample.getPointInTime())};
            for (const Column &column : m_columns)
                cells << column.text(column.value(sample));
            line(cells);
        }
    }

    const StoredTraining &m_stored;
    const SLUser &m_owner;
    std::vector<Column> m_columns;
    QString m_text;
};

} // namespace

// Taken by value, so that the merging leaves the caller's samples as they were.
QString toCsv(StoredTraining stored, const std::set<CsvPart> &parts)
{
    stored.samples = mergeSeconds(stored.samples);
    return CsvWriter(stored, parts).text();
}
