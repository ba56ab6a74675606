/*
 * Turns numbers into announcement text with wording taken from an XML file. load() fills one list
 * of messages for all languages, and find() picks from it by the current language and an
 * identifier. getPhrase() renders a whole message with one value, while beginComposite(),
 * appendSegment() and takeComposite(), called in that order, build a text from several values.
 * m_composite points into m_messages, so the list must not change while a composite is being
 * built.
 */
#include "training/control/VoiceStrings.h"

#include "core/XmlTree.h"
#include "platform/QtPaths.h"
#include "training/control/Whole.h"

#include <QLocale>
#include <QMap>

namespace {

// The position of a name is its value in VoiceStrings::Type, so both lists must keep the same
// order: "stDistance" at index 5 is Distance.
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
    // Decimals are cut, not rounded: a power of 149.8 is spoken as 149.
    return QString::number(whole(value));
}

/// At any depth, in the order of the file.
void findSegments(const XmlTree &tree, int element, std::vector<int> &segments)
{
    for (const int child : tree.children(element)) {
        if (tree.name(child) == "Segment")
            segments.push_back(child);
        findSegments(tree, child, segments);
    }
}

} // namespace

VoiceStrings *VoiceStrings::instance()
{
    static VoiceStrings strings;
    return &strings;
}

bool VoiceStrings::load(const QString &path)
{
    // Cleared together with the messages it points into, as it would otherwise dangle; a failed
    // load leaves no composite either.
    m_composite = nullptr;
    m_messages.clear();
    const auto tree = XmlTree::fromFile(resolvePath(path));
    if (!tree)
        return false;

    const auto textBelow = [&](int element, const char *name) {
        return tree->text(tree->findBelow(element, name));
    };
    for (const int element : tree->children(0)) {
        if (tree->name(element) != "Message")
            continue;
        StringMessage &message = m_messages.emplace_back();
        // A message without this element keeps language 0, whereas an unknown language name counts
        // as English.
        if (tree->findBelow(element, "Language") != XmlTree::none)
            message.language = languageFromName(textBelow(element, "Language"));
        message.identifier = textBelow(element, "Identifier");
        std::vector<int> segments;
        findSegments(*tree, element, segments);
        for (const int segment : segments) {
            message.segments.push_back({typeFromName(textBelow(segment, "Type")),
                                        textBelow(segment, "Prefix"),
                                        textBelow(segment, "Postfix")});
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

// Joins all segments in file order, each with the same value. Prefix "Distance", type Distance,
// value 2.54 and postfix "kilometres" give "Distance 2.5 kilometres." in a locale with a decimal
// point; a Name segment adds no value. An unknown identifier gives an empty string.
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
    // The caller's order decides the order of the text, not the file's; the first segment of this
    // type is used, and a type that the message lacks adds nothing.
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
    // Ends the composite, so later appendSegment() calls do nothing; the text itself stays until
    // the next beginComposite().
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
    // Keeps the low ten bits, the primary language, and sets the first sublanguage, so that
    // regional variants share a name: 3079 & 1023 is 7, and 7 | 1024 is 1031, "GERMAN". A language
    // outside the map is called English.
    constexpr int primaryLanguage = 1023, firstSublanguage = 1024;
    return languageNames.value((language & primaryLanguage) | firstSublanguage,
                               languageNames[english]);
}

int VoiceStrings::languageFromName(const QString &name)
{
    return languageNames.key(name, english);
}
