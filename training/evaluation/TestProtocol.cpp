/*
 * Turns a stored training into an HTML page by replacing words in braces in a template.
 * makeProtocol picks the template by kind of training and language and unpacks it, and a Protocol
 * object then fills its own copy of the page. A training with a PWC test gets test data, stages
 * and rating; others get totals, recovery and statistics. Optional sections that do not apply are
 * turned into HTML comments instead of being cut out.
 */
#include "training/evaluation/TestProtocol.h"

#include "platform/QtPaths.h"
#include "training/courses/CourseFile.h"
#include "training/devices/Devices.h"
#include "training/evaluation/StoredTraining.h"
#include "training/evaluation/WinVelmontPWCResult.h"
#include "training/plugin/ApplicationProxy.h"

#include <cmath>

namespace {

// Keeps references to the stored training, so it must not outlive it; fillProtocol uses it within
// one expression.
class Protocol
{
    // Texts are looked up in the translations of WinVelmontSelectTrainingdata, so another name
    // here would no longer find them.
    Q_DECLARE_TR_FUNCTIONS(WinVelmontSelectTrainingdata)

public:
    Protocol(const QString &page, const StoredTraining &stored)
        : m_page(page), m_stored(stored), m_training(stored.training), m_owner(stored.owner)
    {
    }

    QString fill()
    {
        putPersonAndTime();
        if (m_training.isWithPWC()) {
            putTest();
            putStages();
            putRating();
        } else {
            putTotals();
            putRecovery();
            putStatistics();
        }
        return m_page;
    }

private:
    // Replaces each place where {word} stands; a word that the template lacks changes nothing. The
    // html goes in unescaped, so plain text belongs in put().
    void putMarkup(const QString &word, const QString &html)
    {
        m_page.replace('{' + word + '}', html);
    }
    void put(const QString &word, const QString &text) { putMarkup(word, text.toHtmlEscaped()); }
    void put(const QString &word, double whole) { put(word, wholeText(whole)); }

    /// A section that is not shown becomes a comment.
    void putSection(const QString &begin, const QString &end, bool isShown)
    {
        // Both words have to stand around the section in the template: hidden, they become the two
        // ends of the comment; shown, they vanish.
        putMarkup(begin, isShown ? "" : "<!--");
        putMarkup(end, isShown ? "" : "-->");
    }

    void putPersonAndTime()
    {
        put("tm_version", ApplicationProxy::instance()->getModuleVersion());
        put("name", m_owner.getName());
        put("firstname", m_owner.getFirstName());
        put("street", m_owner.getStreet());
        put("city", m_owner.getCity());
        put("device", m_stored.deviceType + ' ' + m_stored.deviceModel);
        put("date", m_training.getCreated().toString("dd.MM.yyyy"));
        put("time", m_training.getCreated().toString("hh:mm"));
    }

    void putTest()
    {
        put("age", m_training.getUserAge());
        put("gender", m_owner.getGender() ? tr("männlich") : tr("weiblich"));
        put("weight", m_training.getUserWeight());
        put("program", m_training.getName());
        put("stepHeight", m_training.getStepHeight());
        put("stepWidth", m_training.getStepWidth());
        put("printdate", QDate::currentDate().toString("dd.MM.yyyy"));
        put("avgRPM", m_stored.statistics(&SLTrainingData::getRpm).mean);

        // Finds the first power of at least 10 W: 0, 5, 50, 75 give 50. If none gets that far, the
        // last sample's power is left.
        double startPower = 0;
        for (const SLTrainingData &sample : m_stored.samples)
            startPower = startPower < 10 ? wattsOf(sample) : startPower;
        put("startWatt", startPower);
    }

    /// A rowing machine records its levels.
    double wattsOf(const SLTrainingData &sample) const
    {
        const bool isRower = m_stored.deviceKind == DeviceKind::Rower;
        return sample.getPower() * (isRower ? DeviceRudergeraet::wattsPerLevel : 1);
    }

    /// Slot n tells the minute and the pulse at which the stage of n x 25 W has ended.
    void putStages()
    {
        const int slotPower = 25, usualSlots = 17, mostSlots = 200;
        // A step height below 1 is replaced, since the rounding to whole steps divides by it.
        const int stepHeight = m_training.getStepHeight() < 1 ? 25 : m_training.getStepHeight();
        int slot = 0;
        double level = 0;
        const auto putSlot = [&](const SLTrainingData *sample) {
            const QString number = QString::number(slot++);
            put("min" + number, sample ? wholeText(sample->getPointInTime() / 60) : "");
            put("pulse" + number, sample ? wholeText(sample->getPulse()) : "");
        };
        // Leaves slots below the finished level blank and puts the sample into the one after them.
        // With level 50 and slot 1 next, slot 1 stays blank and slot 2 is filled.
        const auto endStage = [&](const SLTrainingData &sample) {
            while (slot * slotPower < level && slot < mostSlots)
                putSlot(nullptr);
            putSlot(&sample);
        };

        // With steps of 25 W, samples of 50, 75 and 75 W fill slots 0, 2 and 3: the rise from 0,
        // the end of 50 and, after the loop, the end of 75.
        for (const SLTrainingData &sample : m_stored.samples) {
            if (wattsOf(sample) > level) {
                endStage(sample);
                // Rounded up to a whole step so that small swings do not end a stage: with steps
                // of 25, 60 W gives 75, and 70 W then belongs to the same stage.
                level = stepHeight * std::ceil(wattsOf(sample) / stepHeight);
            }
        }
        // No higher sample closes the last stage, so the last sample does.
        if (!m_stored.samples.empty())
            endStage(m_stored.samples.back());
        // Blanks the words of unused slots, which would otherwise show in the page.
        while (slot < usualSlots)
            putSlot(nullptr);
    }

    void putRating()
    {
        const int mode = m_training.getResultMode();
        const QStringList names{tr("PWC 130"), tr("PWC 150"), tr("PWC 170"),
                                tr("PWC Ausbelastung")};
        // A mode outside the list falls back to the first name.
        put("resultMode", names.value(mode, names.first()));
        const QStringList bands = WinVelmontPWCResult::ratingBands(mode);
        for (int i = 0; i < bands.size(); ++i)
            put("percent" + QString::number(i + 1), bands[i]);
        put("result", wholeText(m_training.getPWCResult()) + " %");
    }

    void putTotals()
    {
        const SLPath *course = m_stored.course;
        put("course", m_stored.courseName());
        putMarkup("comment1", course ? course->getRemark(m_stored.language) : "");
        putMarkup("comment2", course ? course->getComment2(m_stored.language) : "");
        put("trainingtime", durationText(m_training.getDuration()));
        put("trainingdistance", fixedText(m_owner.convertDistance(m_training.getDistance()), 2));
        put("distanceUnit", m_owner.getRouteUnit() ? tr("Meilen") : tr("km"));
        put("energyUse", m_owner.convertEnergy(m_training.getEnergyUse()));
        put("energyUnit", m_owner.getEnergyUnit() ? tr("kCal") : tr("kJ"));
    }

    void putRecovery()
    {
        putSection("useFitnessNoteBegin", "useFitnessNoteEnd", m_training.hasRecovery());
        // The words below can stay unfilled, since their section has just been hidden.
        if (!m_training.hasRecovery())
            return;
        put("fitnessNote", fixedText(m_training.getRecoveryNote(), 1));
        put("fitnessStart", m_training.getRecoveryStartPulse());
        put("fitnessEnd", m_training.getRecoveryEndPulse());
        put("fitnessDiff", m_training.getRecoveryDifference());
    }

    void putStatistics()
    {
        const auto speed = m_stored.statistics(&SLTrainingData::getSpeed);
        put("avgSpeed", fixedText(m_owner.convertSpeed(speed.mean), 1));
        put("maxSpeed", fixedText(m_owner.convertSpeed(speed.maximum), 1));
        put("speedUnit", m_owner.getRouteUnit() ? tr("Meilen/h") : tr("km/h"));

        // The names complete the template's words, so Pitch fills avgPitch and maxPitch. Only the
        // pulse leaves out samples of 0 or less.
        const std::pair<QString, StoredTraining::Statistics> others[] = {
            {"Pitch", m_stored.statistics(&SLTrainingData::getGrade)},
            {"Pulse", m_stored.statistics(&SLTrainingData::getPulse, true)},
            {"Power", m_stored.statistics(&SLTrainingData::getPower)},
            {"RPM", m_stored.statistics(&SLTrainingData::getRpm)},
            {"Gear", m_stored.statistics(&SLTrainingData::getGear)},
        };
        for (const auto &[name, statistics] : others) {
            put("avg" + name, statistics.mean);
            put("max" + name, statistics.maximum);
        }

        const bool hasPower = m_stored.hasPowerAndRate();
        putSection("usePitchbegin", "usePitchend", m_stored.hasIncline());
        putSection("usePowerbegin", "usePowerend", hasPower);
        putSection("useRPMbegin", "useRPMend", hasPower);
        // Gears need both a device with power values and an animation course.
        putSection("useGearbegin", "useGearend",
                   hasPower && m_training.getCourseType() == CourseType::Animation);
    }

    QString m_page;
    const StoredTraining &m_stored;
    const SLTraining &m_training;
    const SLUser &m_owner;
};

} // namespace

QString fillProtocol(const QString &page, const StoredTraining &stored)
{
    return Protocol(page, stored).fill();
}

std::optional<QString> makeProtocol(const StoredTraining &stored)
{
    const QString name = stored.training.isWithPWC() ? "Media/PWCTemplate%1.templ"
                                                     : "Media/TrainingTemplate%1.templ";
    constexpr int french = 1036, german = 1031;
    // Language 0 tries 1036 and then 1031; another language tries its own number and then 1031.
    for (const int language : {stored.language == 0 ? french : int(stored.language), german}) {
        QFile file(resolvePath(ApplicationProxy::instance()->getInstallDir() + name.arg(language)));
        // The first template that opens is used, and its unpacked bytes are read as Latin-1.
        if (file.open(QIODevice::ReadOnly))
            return fillProtocol(QString::fromLatin1(unpackEnvelope(file.readAll())), stored);
    }
    return std::nullopt;
}
