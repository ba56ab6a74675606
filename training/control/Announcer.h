#pragma once

#include "training/control/Stopwatch.h"

#include <QString>
#include <functional>

class TrainingWindows;
struct Training;

/// Decides what is said when: a phrase that stands, again and again, or else one value of the
/// running training after the other.
class Announcer
{
public:
    using Speak = std::function<void(const QString &text)>;

    Announcer(const Training &training, TrainingWindows &windows, Speak speak);

    void reset(); ///< for a new training: off, with nothing to say
    void setOn(bool on);
    bool isOn() const { return m_isOn; }

    /// \a interval: milliseconds of silence before it is said, and between its repetitions.
    void setPhrase(const QString &key, int interval);
    void clearPhrase() { m_pendingKey.clear(); }

    void tick();
    /// The speech has come so far in its text. From the last word on it counts as over.
    void reached(quint32 offset);

private:
    QString pendingPhrase() const;
    QString nextValuePhrase();

    const Training &m_training;
    TrainingWindows &m_windows;
    Speak m_speak;
    bool m_isOn = false;
    bool m_isSpeaking = false;
    QString m_pendingKey, m_lastSpoken;
    int m_interval = 0;
    Stopwatch m_silence, m_speech;
};
