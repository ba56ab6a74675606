/*
 * Speaks through Qt's text-to-speech engines and reports start and end as signals. A voice is
 * chosen by an id computed from its names; setVoice() stores the id and selectVoice() looks it up
 * among the installed voices and builds the engine. Until that succeeds there is no engine, and
 * speak() does nothing and sends no signal.
 */
#include "training/control/VoiceOutput.h"

#include "platform/Clock.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QTextToSpeech>
#include <QtEndian>

namespace {

VoiceOutput::VoiceId idOf(const QString &engine, const QString &voice)
{
    // MD5 yields 16 bytes, just enough for four 32-bit numbers. The line break keeps "ab" with "c"
    // apart from "a" with "bc", and the fixed byte order gives the same id on every machine.
    const QByteArray digest =
        QCryptographicHash::hash((engine + '\n' + voice).toUtf8(), QCryptographicHash::Md5);
    VoiceOutput::VoiceId id;
    qFromLittleEndian<quint32>(digest.constData(), id.size(), id.data());
    return id;
}

/// Some engines have thousands of voices in languages that no phrase is written in.
bool hasPhrases(const QLocale &locale)
{
    const QLocale::Language language = locale.language();
    return language == QLocale::German || language == QLocale::English
           || language == QLocale::French || language == QLocale::Italian;
}

} // namespace

VoiceOutput::VoiceOutput()
{
    // The engine's plug-in does not outlast the application.
    connect(qApp, &QCoreApplication::aboutToQuit, this, [this] { m_engine.reset(); });
}

VoiceOutput::~VoiceOutput() = default;

VoiceOutput *VoiceOutput::instance()
{
    static VoiceOutput *const output = new VoiceOutput;
    return output;
}

std::vector<VoiceOutput::VoiceMode> VoiceOutput::enumerateVoices() const
{
    std::vector<VoiceMode> modes;
    for (const QString &name : QTextToSpeech::availableEngines()) {
        QTextToSpeech engine(name);
        if (engine.state() == QTextToSpeech::BackendError)
            continue;
        for (const QLocale &locale : engine.availableLocales()) {
            if (!hasPhrases(locale))
                continue;
            // Has to precede availableVoices(), which lists the voices of the current locale only.
            engine.setLocale(locale);
            for (const QVoice &voice : engine.availableVoices())
                modes.push_back({idOf(name, voice.name()), voice.name(), name, locale});
        }
    }
    return modes;
}

void VoiceOutput::setVoice(const VoiceId &id)
{
    m_modeId = id;
    selectVoice();
}

VoiceOutput::VoiceMode VoiceOutput::getVoiceInfo() const
{
    // Spares the search, which creates every engine in turn.
    if (m_modeId == VoiceId())
        return {};
    for (const VoiceMode &mode : enumerateVoices()) {
        if (mode.id == m_modeId)
            return mode;
    }
    return {};
}

void VoiceOutput::selectVoice()
{
    // The old engine goes first, so a voice that isn't found leaves isReady() false.
    m_engine.reset();
    const VoiceMode mode = getVoiceInfo();
    if (mode.engine.isEmpty())
        return;

    m_engine = std::make_unique<QTextToSpeech>(mode.engine);
    m_engine->setLocale(mode.locale);
    for (const QVoice &voice : m_engine->availableVoices()) {
        if (voice.name() == mode.name)
            m_engine->setVoice(voice);
    }
    // Any state but speaking or paused counts as the end, so an engine error also releases whoever
    // waits for it.
    connect(m_engine.get(), &QTextToSpeech::stateChanged, this, [this](QTextToSpeech::State state) {
        if (state == QTextToSpeech::Speaking)
            emit onTextDataStarted(clockMilliseconds());
        else if (state != QTextToSpeech::Paused)
            reportEnd();
    });
}

void VoiceOutput::speak(const QString &text)
{
    if (!m_engine)
        return;
    // Stored before speaking because reportEnd() sends it. An empty text reports its end at once,
    // without a start.
    m_textLength = text.size();
    if (text.isEmpty())
        reportEnd();
    else
        m_engine->say(text);
}

void VoiceOutput::stop()
{
    if (m_engine)
        m_engine->stop();
}

void VoiceOutput::reportEnd()
{
    emit onWordPosition(clockMilliseconds(), m_textLength);
    emit onTextDataDone(clockMilliseconds(), 0);
}
