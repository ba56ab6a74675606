/*
 * Writes two constant tables as one XML document. For each language there is first a message with
 * an empty identifier that holds all the value segments, then one message for each phrase with a
 * single segment. A language is an index throughout, which picks both its name and its texts.
 */
#include "sample/training/SamplePhrases.h"

#include <QXmlStreamWriter>

namespace {

// The order must match the texts in each Segment: 0 is German, 1 is English. Another language here
// enlarges that array, and each entry of both tables then needs a further pair.
const char *const languages[] = {"GERMAN", "ENGLISH"};

// The type names a kind of value, and the two texts are what goes before and after it, as in
// "Cooling down for" and "seconds". Either may be empty.
struct Segment
{
    const char *type;
    struct
    {
        const char *prefix, *postfix;
    } texts[std::size(languages)];
};

// Pairs the identifier of a message with its one segment.
const std::pair<const char *, Segment> phrases[] = {
    {"NoSoftwareControl",
     {"stName",
      {{"Das Laufband lässt sich nicht steuern.", ""},
       {"The treadmill can't be controlled.", ""}}}},
    {"StartTreadmill",
     {"stName", {{"Bitte das Laufband starten.", ""}, {"Please start the treadmill.", ""}}}},
    {"DeviceHold", {"stName", {{"Das Gerät steht.", ""}, {"The device has stopped.", ""}}}},
    {"NoConnect",
     {"stName", {{"Keine Verbindung zum Gerät.", ""}, {"No connection to the device.", ""}}}},
    {"NoPulse", {"stName", {{"Der Puls fehlt.", ""}, {"There is no pulse.", ""}}}},
    {"Cooldown",
     {"stTimeSecond", {{"Auslaufen, noch", "Sekunden"}, {"Cooling down for", "seconds"}}}},
    {"TrainingEnd", {"stName", {{"Das Training ist zu Ende.", ""}, {"The training is over.", ""}}}},
};

const Segment values[] = {
    {"stTimeBase", {{"Zeit", ""}, {"Time", ""}}},
    {"stTimeHour", {{"", "Stunden"}, {"", "hours"}}},
    {"stTimeMinute", {{"", "Minuten"}, {"", "minutes"}}},
    {"stTimeSecond", {{"", "Sekunden"}, {"", "seconds"}}},
    {"stDistance", {{"Strecke", "Kilometer"}, {"Distance", "kilometres"}}},
    {"stDistanceMeilen", {{"Strecke", "Meilen"}, {"Distance", "miles"}}},
    {"stPower", {{"Leistung", "Watt"}, {"Power", "watts"}}},
    {"stSpeed", {{"Tempo", "Kilometer pro Stunde"}, {"Speed", "kilometres an hour"}}},
    {"stSpeedMeilen", {{"Tempo", "Meilen pro Stunde"}, {"Speed", "miles an hour"}}},
    {"stEnergy", {{"Energie", "Kilojoule"}, {"Energy", "kilojoules"}}},
    {"stEnergyKCAL", {{"Energie", "Kilokalorien"}, {"Energy", "kilocalories"}}},
    {"stPulse", {{"Puls", ""}, {"Pulse", ""}}},
    {"stRPM", {{"Frequenz", "pro Minute"}, {"Rate", "a minute"}}},
    {"stGrade", {{"Steigung", "Prozent"}, {"Gradient", "percent"}}},
    {"stGear", {{"Gang", ""}, {"Gear", ""}}},
    {"stPulsePercent", {{"Puls", "Prozent"}, {"Pulse", "percent"}}},
};

// The language must be a valid index into languages. Empty texts still get their elements, so each
// message and segment has the same structure.
void writeMessage(QXmlStreamWriter &xml, int language, const char *identifier,
                  const std::vector<Segment> &segments)
{
    xml.writeStartElement("Message");
    xml.writeTextElement("Language", languages[language]);
    xml.writeTextElement("Identifier", identifier);
    for (const Segment &segment : segments) {
        xml.writeStartElement("Segment");
        xml.writeTextElement("Type", segment.type);
        xml.writeTextElement("Prefix", segment.texts[language].prefix);
        xml.writeTextElement("Postfix", segment.texts[language].postfix);
        xml.writeEndElement();
    }
    xml.writeEndElement();
}

} // namespace

QByteArray samplePhrases()
{
    QByteArray text;
    // The writer appends straight to text, which must therefore outlive it.
    QXmlStreamWriter xml(&text);
    xml.setAutoFormatting(true);
    xml.writeStartDocument();
    xml.writeStartElement("VelmontVoiceStrings");
    for (int language = 0; language < int(std::size(languages)); ++language) {
        // Two pointers select the range constructor and copy the whole table, while {segment}
        // below makes a list of one. With seven phrases this comes to 8 messages per language, 16
        // in all.
        writeMessage(xml, language, "", {std::begin(values), std::end(values)});
        for (const auto &[identifier, segment] : phrases)
            writeMessage(xml, language, identifier, {segment});
    }
    // Also closes the root element, which has no end call of its own.
    xml.writeEndDocument();
    return text;
}
