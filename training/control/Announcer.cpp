/*
 * Turns the state of a training into speech, one text at a time. tick has to be called again and
 * again and starts a text once the silence has lasted long enough; reached then follows that
 * speech and starts the next silence. A pending phrase goes before the values and stays until it
 * is cleared, so it is repeated. Values come from the windows one after the other and are put
 * together in the shared VoiceStrings.
 */
#include "training/control/Announcer.h"

#include "training/control/Training.h"
#include "training/control/TrainingWindows.h"
#include "training/control/VoiceStrings.h"

namespace {

constexpr int intervalOfValues = 2000;
constexpr int longestSpeech = 20000; ///< for an engine that never reports the end

// 3725 s gives 1 hour, 2 minutes and 5 seconds; 95 s has no hour part.
void appendTime(VoiceStrings &strings, double time)
{
    const int seconds = whole(time);
    strings.appendSegment(VoiceStrings::TimeBase, 0);
    if (time > 3600)
        strings.appendSegment(VoiceStrings::TimeHour, seconds / 3600);
    if (time > 60)
        strings.appendSegment(VoiceStrings::TimeMinute, seconds % 3600 / 60);
    strings.appendSegment(VoiceStrings::TimeSecond, seconds % 60);
}

std::optional<int> segmentFor(int type, const SLUser &user)
{
    const std::pair<int, int> segments[] = {
        {DisplayData::Distance,
         user.getRouteUnit() ? VoiceStrings::DistanceMiles : VoiceStrings::Distance},
        {DisplayData::Power, VoiceStrings::Power},
        {DisplayData::Speed, user.getRouteUnit() ? VoiceStrings::SpeedMiles : VoiceStrings::Speed},
        {DisplayData::Energy,
         user.getEnergyUnit() ? VoiceStrings::EnergyKcal : VoiceStrings::Energy},
        {DisplayData::Rate, VoiceStrings::Rpm},
        {DisplayData::Pulse, VoiceStrings::Pulse},
        {DisplayData::Gradient, VoiceStrings::Grade},
        {DisplayData::Gear, VoiceStrings::Gear},
        {DisplayData::PulsePercent, VoiceStrings::PulsePercent},
    };
    for (const auto &[shown, segment] : segments) {
        if (shown == type)
            return segment;
    }
    return std::nullopt;
}

} // namespace

Announcer::Announcer(const Training &training, TrainingWindows &windows, Speak speak)
    : m_training(training), m_windows(windows), m_speak(std::move(speak))
{
}

void Announcer::reset()
{
    setOn(false);
    setPhrase({}, intervalOfValues);
    m_lastSpoken.clear();
    m_silence.restart();
}

void Announcer::setOn(bool on)
{
    m_isOn = on;
    m_isSpeaking = false;
}

void Announcer::setPhrase(const QString &key, int interval)
{
    m_pendingKey = key;
    m_interval = interval;
}

void Announcer::tick()
{
    // The silence isn't restarted here, so after a timeout the next text may follow at once.
    if (m_isSpeaking && m_speech.elapsed() >= longestSpeech)
        m_isSpeaking = false;
    if (!m_isOn || m_isSpeaking || m_silence.elapsed() < std::uint32_t(m_interval)
        || (m_pendingKey.isEmpty() && !m_training.running))
        return;

    m_lastSpoken = m_pendingKey.isEmpty() ? nextValuePhrase() : pendingPhrase();
    // Set before m_speak, so that a report of the end from within that call isn't overwritten.
    m_isSpeaking = true;
    m_speech.restart();
    m_speak(m_lastSpoken);
}

void Announcer::reached(quint32 offset)
{
    // In "Puls 120" an offset from 4 on ends the speech; a text without a space gives -1 and ends
    // with the first report. The cast keeps -1 from becoming a huge unsigned number.
    if (qint64(offset) < m_lastSpoken.lastIndexOf(' '))
        return;
    m_isSpeaking = false;
    m_silence.restart();
}

QString Announcer::pendingPhrase() const
{
    const bool countsDown = m_pendingKey == "Cooldown" && m_training.coolDown;
    const double seconds =
        countsDown ? m_training.coolDown->secondsLeft(m_training.riders.front().seconds()) : 0;
    return VoiceStrings::instance()->getPhrase(m_pendingKey, seconds);
}

QString Announcer::nextValuePhrase()
{
    // A phrase may have left its own interval behind; it delays the first value, and the ones
    // after it come at the usual pace.
    m_interval = intervalOfValues;
    const TrainingWindows::Value shown = m_windows.showNextValue();
    VoiceStrings &strings = *VoiceStrings::instance();
    strings.beginComposite();
    if (shown.type == DisplayData::Time)
        appendTime(strings, shown.value);
    else if (const auto segment = segmentFor(shown.type, m_training.riders.front().user))
        strings.appendSegment(*segment, shown.value);
    return strings.takeComposite();
}
