/*
 * Steps through a keyword file and converts the values of the current line on request. nextLine()
 * opens the file at its first call and stores keyword and values; the getters only parse what is
 * stored, so asking again gives the same answer. Every fault, from a missing file to a wrong
 * number of values, goes through fail(), which does not return.
 */
#include "core/ReadConfig.h"

#include "core/Messages.h"
#include "platform/QtPaths.h"
#include "platform/TextDecoding.h"

#include <cmath>

[[noreturn]] static void fail(const QString &text)
{
    tellUserAndExit("AeroluxQT - ReadConfig", text);
}

void ReadConfig::failInLine(const QString &reason) const
{
    // The reason is appended after both arg() calls, so a percent sign in it is not taken for a
    // placeholder.
    fail(QString("In Zeile %1\nzu Keyword '%2'\n").arg(m_lineNumber).arg(m_keyword) + reason);
}

ReadConfig::ReadConfig(const QString &fileName)
    : m_fileName(fileName), m_file(resolvePath(fileName))
{
}

int ReadConfig::nextLine()
{
    constexpr int maxValueLength = 200;

    if (m_state == State::NotOpened) {
        if (!m_file.open(QIODevice::ReadOnly))
            fail("Datei " + m_fileName + " konnte nicht geöffnet werden!");
        m_state = State::Reading;
    }
    while (m_state == State::Reading && !m_file.atEnd()) {
        // Blank and comment lines count as well, so that the number in a message is the one an
        // editor shows.
        ++m_lineNumber;
        const QString line = decodeText(m_file.readLine()).trimmed();
        if (line.isEmpty() || line[0] == '#')
            continue;
        const int blank = line.indexOf(' ');
        // Without a blank the index is -1, for which left() returns the whole line: a keyword with
        // no values.
        m_keyword = line.left(blank).toUpper();
        // At most 200 characters after the first blank are kept; what follows them is dropped.
        m_values = blank < 0 ? QString() : line.mid(blank + 1, maxValueLength).trimmed();
        return 1;
    }
    // This state keeps later calls from opening the file again. With the values cleared,
    // getString() gives an empty text, while the number getters fail.
    m_state = State::Finished;
    m_file.close();
    m_keyword.clear();
    m_values.clear();
    return 0;
}

QStringList ReadConfig::values(const char *getter) const
{
    if (m_state == State::NotOpened) {
        fail(QString("Funktion '%1()' aufgerufen, bevor\n"
                     "Datei mittels 'nextLine()' geöffnet wurde.")
                 .arg(getter));
    }
    // Runs of blanks and tabs count as one separator, and an empty text gives an empty list.
    return m_values.simplified().split(' ', Qt::SkipEmptyParts);
}

QString ReadConfig::getString() const
{
    // Called only for its check that nextLine() came first; the text returned keeps its inner
    // blanks as they are.
    values("getString");
    return m_values;
}

void ReadConfig::requireSingle(const QStringList &values, bool isNumber, const char *type) const
{
    // "abc 5" is reported as a reading error, "5 abc" as a wrong count. An empty list also arrives
    // with isNumber false, but belongs to the second message.
    if (!values.isEmpty() && !isNumber)
        failInLine(QString("trat beim Lesen des %1 \nein Fehler auf.").arg(type));
    if (values.size() != 1)
        failInLine("war 1 Parameter gefordert,\nes wurden jedoch keiner / mehr gefunden.");
}

bool ReadConfig::getBool() const
{
    const QStringList words = values("getBool");
    bool isNumber = false;
    const int value = words.value(0).toInt(&isNumber);
    requireSingle(words, isNumber, "Bools");
    return value != 0;
}

int ReadConfig::getInt() const
{
    const QStringList words = values("getInt");
    bool isNumber = false;
    const int value = words.value(0).toInt(&isNumber);
    requireSingle(words, isNumber, "Integers");
    return value;
}

float ReadConfig::getFloat() const
{
    const QStringList words = values("getFloat");
    bool isNumber = false;
    const float value = words.value(0).toFloat(&isNumber);
    // toFloat() accepts "inf" and "nan" as numbers, hence the extra test.
    requireSingle(words, isNumber && std::isfinite(value), "Floats");
    return value;
}

std::vector<float> ReadConfig::numbers(const char *getter, int count, const char *requirement,
                                       bool ignoresMore) const
{
    const QStringList words = values(getter);
    std::vector<float> numbers;
    for (const QString &word : words.mid(0, count)) {
        bool isNumber = false;
        numbers.push_back(word.toFloat(&isNumber));
        if (!isNumber || !std::isfinite(numbers.back())) {
            failInLine(
                QString("trat bei Parameter Nr.%1\nein Fehler auf.").arg(int(numbers.size())));
        }
    }
    // Whatever follows the last expected value counts as one more.
    const int found = std::min(words.size(), ignoresMore ? count : count + 1);
    // With 3 expected, 5 words give min(5, 4) = 4 and fail; with ignoresMore they give min(5, 3) =
    // 3 and pass. Two words fail either way.
    if (found != count) {
        failInLine(QString("waren %1 gefordert,\nes wurden jedoch %2 gefunden.")
                       .arg(requirement)
                       .arg(found));
    }
    return numbers;
}

P3D ReadConfig::getP3D() const
{
    // numbers() returns only with exactly the requested count, so the indexes below exist.
    const auto v = numbers("getP3D", 3, "3 Parameter (für P3D)");
    return {v[0], v[1], v[2]};
}

ColorRGBA ReadConfig::getColor() const
{
    const auto v = numbers("getColor", 3, "3 Parameter (für Color)");
    return {v[0], v[1], v[2]};
}

ColorRGBA ReadConfig::getColorVar() const
{
    // A fourth value is not even parsed, so it need not be a number.
    const auto v = numbers("getColorVar", 3, "3 oder 4 Parameter (für Color)", true);
    return {v[0], v[1], v[2]};
}

ColorRGBA ReadConfig::getRGBAColor() const
{
    const auto v = numbers("getRGBAColor", 4, "4 Parameter (für RGBAColor)");
    return {v[0], v[1], v[2], v[3]};
}
