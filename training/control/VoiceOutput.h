#pragma once

#include <QLocale>
#include <QObject>
#include <array>
#include <memory>
#include <vector>

class QTextToSpeech;

/// Speaks texts with a voice of the system's speech engines. Without one it stays silent.
class VoiceOutput : public QObject
{
    Q_OBJECT

public:
    using VoiceId = std::array<quint32, 4>; ///< all zero: no voice

    struct VoiceMode
    {
        VoiceId id{};
        QString name;
        QString engine;
        QLocale locale;
    };

    static VoiceOutput *instance();

    std::vector<VoiceMode> enumerateVoices() const;
    void setVoice(const VoiceId &id);
    void setVoice(quint32 a, quint32 b, quint32 c, quint32 d) { setVoice({a, b, c, d}); }
    const VoiceId &getVoice() const { return m_modeId; }
    VoiceMode getVoiceInfo() const; ///< with an id of zeros when the voice is not there
    void selectVoice();
    bool isReady() const { return m_engine != nullptr; }

    void speak(const QString &text); ///< returns at once
    void stop();

signals:
    void onBookMark(qint64 timeStamp, quint32 mark); ///< the engines here know no book marks
    void onTextDataDone(qint64 timeStamp, quint32 flags);
    void onTextDataStarted(qint64 timeStamp);
    /// They tell no words either: this comes once, at the end, with the length of the text.
    void onWordPosition(qint64 timeStamp, quint32 byteOffset);

private:
    VoiceOutput();
    ~VoiceOutput() override;

    void reportEnd();

    std::unique_ptr<QTextToSpeech> m_engine;
    VoiceId m_modeId{};
    int m_textLength = 0;
};
