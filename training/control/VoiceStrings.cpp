#include "training/control/VoiceStrings.h"

#include "platform/QtPaths.h"
#include "training/control/Whole.h"

#include <QDomDocument>
#include <QLocale>
#include <QMap>

namespace {

const QStringList typeNames = {
    "stName",         "stTimeBase",    "stTimeHour",       "stTimeMinute",
    "stTimeSecond",   "stDistance",    "stDistanceMeilen", "stPower",
    "stSpeed",        "stSpeedMeilen", "stEnergy",         "stEnergyKCAL",
    "stPulse",        "stRPM",         "stGrade",          "stBrake",
    "stGear",         "stStrokes",     "stAvPower",        "stMaxPower",
    "stPulsePercent", "stSPM"};

const QMap<int, QString> kindNames = {{0, "dtBase"},
                                      {2, "dtErgoMeter"},
                                      {3, "dtRuderGeraet"},
                                      {4, "dtLaufband"},
                                      {5, "dtPitchCrossTrainer"}};

constexpr int english = 1033;
const QMap<int, QString> languageNames = {
    {1031, "GERMAN"}, {english, "ENGLISH"}, {1036, "FRENCH"}, {1040, "ITALIAN"}};

QString valueText(int type, double value, const QString &name)
{
    switch (type) {
    case VoiceStrings::Name:
        return name;
    case VoiceStrings::TimeBase:
        return {};
    case VoiceStrings::Distance:
    case VoiceStrings::DistanceMiles:
    case VoiceStrings::Speed:
    case VoiceStrings::SpeedMiles:
        return QLocale().toString(value, 'f', 1);
    }
    return QString::number(whole(value));
}

QDomElement firstBelow(const QDomElement &element, const QString &tag)
{
    return element.elementsByTagName(tag).item(0).toElement();
}

} // namespace

VoiceStrings *VoiceStrings::instance()
{
    static VoiceStrings strings;
    return &strings;
}

bool VoiceStrings::load(const QString &path)
{
    m_composite = nullptr;
    m_messages.clear();
    QFile file(resolvePath(path));
    QDomDocument document("VelmontVoiceStrings");
    if (!file.open(QIODevice::ReadOnly) || !document.setContent(&file))
        return false;

    for (QDomElement element = document.documentElement().firstChildElement("Message");
         !element.isNull(); element = element.nextSiblingElement("Message")) {
        StringMessage &message = m_messages.emplace_back();
        const QDomElement language = firstBelow(element, "Language");
        message.language = language.isNull() ? 0 : languageFromName(language.text());
        message.identifier = firstBelow(element, "Identifier").text();
        const QDomNodeList segments = element.elementsByTagName("Segment");
        for (int i = 0; i < segments.size(); ++i) {
            const QDomElement segment = segments.item(i).toElement();
            message.segments.push_back({typeFromName(firstBelow(segment, "Type").text()),
                                        firstBelow(segment, "Prefix").text(),
                                        firstBelow(segment, "Postfix").text()});
        }
    }
    return true;
}

const VoiceStrings::StringMessage *VoiceStrings::find(const QString &identifier) const
{
    for (const StringMessage &message : m_messages) {
        if (message.language == m_language && message.identifier == identifier)
            return &message;
    }
    return nullptr;
}

QString VoiceStrings::getPhrase(const QString &identifier, double value) const
{
    const StringMessage *message = find(identifier);
    if (!message)
        return {};
    QString phrase;
    for (const StringSegment &segment : message->segments) {
        phrase += segment.prefix;
        if (segment.type != Name)
            phrase += ' ' + valueText(segment.type, value, {});
        if (!segment.postfix.isEmpty())
            phrase += ' ' + segment.postfix + '.';
    }
    return phrase;
}

bool VoiceStrings::beginComposite()
{
    m_text.clear();
    m_composite = find({});
    return m_composite != nullptr;
}

void VoiceStrings::appendSegment(int type, double value, const QString &name)
{
    if (!m_composite)
        return;
    const auto &segments = m_composite->segments;
    const auto segment = std::find_if(segments.begin(), segments.end(),
                                      [=](const StringSegment &s) { return s.type == type; });
    if (segment == segments.end())
        return;

    if (!m_text.isEmpty())
        m_text += ' ';
    m_text += segment->prefix;
    if (type != TimeBase)
        m_text += ' ' + valueText(type, value, name);
    if (!segment->postfix.isEmpty())
        m_text += ' ' + segment->postfix;
}

QString VoiceStrings::takeComposite()
{
    m_composite = nullptr;
    return m_text;
}

QString VoiceStrings::typeName(int type)
{
    return typeNames.value(type);
}

int VoiceStrings::typeFromName(const QString &name)
{
    return std::max(0, typeNames.indexOf(name));
}

QString VoiceStrings::kindName(int kind)
{
    return kindNames.value(kind);
}

int VoiceStrings::kindFromName(const QString &name)
{
    return kindNames.key(name, 0);
}

QString VoiceStrings::languageName(int language)
{
    constexpr int primaryLanguage = 1023, firstSublanguage = 1024;
    return languageNames.value((language & primaryLanguage) | firstSublanguage,
                               languageNames[english]);
}

int VoiceStrings::languageFromName(const QString &name)
{
    return languageNames.key(name, english);
}
