#pragma once

#include <QString>
#include <vector>

/// The phrases of the spoken announcements, as the file "voice.xml" gives them.
class VoiceStrings
{
public:
    /// What a segment of a phrase says.
    enum Type : int {
        Name,
        TimeBase,
        TimeHour,
        TimeMinute,
        TimeSecond,
        Distance,
        DistanceMiles,
        Power,
        Speed,
        SpeedMiles,
        Energy,
        EnergyKcal,
        Pulse,
        Rpm,
        Grade,
        Brake,
        Gear,
        Strokes,
        AvPower,
        MaxPower,
        PulsePercent,
        Spm
    };

    static VoiceStrings *instance();

    /// A file that is missing or damaged leaves no phrases.
    bool load(const QString &path);
    void setLanguage(int language) { m_language = language; }
    int getLanguage() const { return m_language; }

    QString getPhrase(const QString &identifier, double value) const;

    /// The announcement of current values is put together piece by piece.
    bool beginComposite();
    void appendSegment(int type, double value, const QString &name = {});
    QString takeComposite();

    static QString typeName(int type);
    static int typeFromName(const QString &name);
    static QString kindName(int kind);
    static int kindFromName(const QString &name);
    static QString languageName(int language);
    static int languageFromName(const QString &name);

private:
    struct StringSegment
    {
        int type = Name;
        QString prefix;
        QString postfix;
    };

    struct StringMessage
    {
        QString identifier; ///< empty for the composite announcement
        int language = 0;
        std::vector<StringSegment> segments;
    };

    const StringMessage *find(const QString &identifier) const;

    std::vector<StringMessage> m_messages;
    int m_language = 1031;
    const StringMessage *m_composite = nullptr;
    QString m_text;
};
