/*
 * Reads comma-separated records with the help of a format line that names their kinds and fields.
 * parseFormat has to come first, since parseRecord accepts only the kinds stored by it. The field
 * methods then look into the one current record until the next parse call; field 0 is section 1,
 * as the tag stands in front.
 */
#include "gps/files/MagellanRecordParser.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int longestDeclaredKind = 50, longestKind = 20;
constexpr int mostSections = 100; ///< of a format line: each record is compared with all of them

// Qt converts the texts "nan" and "inf" without complaint; here they become 0.
template <class Number>
Number finiteOrZero(Number number)
{
    return std::isfinite(number) ? number : 0;
}

} // namespace

bool MagellanRecordParser::parseFormat(const QString &line)
{
    const QStringList sections = line.toUpper().split(',');
    if (sections.first() != "$PMGNFMT")
        return false;

    m_kinds.clear();
    m_kind = -1;
    for (const QString &section : sections.mid(1, mostSections)) {
        if (section.isEmpty())
            break;
        if (section.startsWith('%'))
            m_kinds.push_back({section.mid(1, longestDeclaredKind), {}});
        else if (m_kinds.empty())
            return false;
        else
            m_kinds.back().fields += section;
    }
    return true;
}

bool MagellanRecordParser::parseRecord(const QString &line)
{
    m_kind = -1;
    if (line.size() < 3 || line[line.size() - 3] != '*')
        return false;
    m_sections = line.chopped(3).split(',');

    const QString tag = m_sections.first().toUpper();
    if (tag.size() < 6 || !tag.startsWith("$PMGN"))
        return false;
    const QString name = tag.mid(5, longestKind);
    const auto kind = std::find_if(m_kinds.begin(), m_kinds.end(),
                                   [&](const Kind &other) { return other.name == name; });
    if (kind == m_kinds.end())
        return false;

    m_kind = int(kind - m_kinds.begin());
    // Section n holds field n - 1, and a section that the line lacks counts as empty. With ten
    // declared fields and nine values the last empty section is 10, so nine fields remain, even if
    // one among them is empty.
    int lastEmpty = kind->fields.size();
    while (lastEmpty > 0 && !m_sections.value(lastEmpty).isEmpty())
        --lastEmpty;
    m_fieldCount = lastEmpty > 0 ? lastEmpty - 1 : kind->fields.size();
    return true;
}

QString MagellanRecordParser::kindName() const
{
    return m_kind >= 0 ? m_kinds[m_kind].name : QString();
}

QString MagellanRecordParser::fieldName(int index) const
{
    return hasField(index) ? m_kinds[m_kind].fields[index] : QString();
}

QString MagellanRecordParser::fieldText(int index) const
{
    return hasField(index) ? m_sections.value(index + 1) : QString();
}

float MagellanRecordParser::fieldNumber(int index) const
{
    return finiteOrZero(fieldText(index).toFloat());
}

double MagellanRecordParser::fieldCoordinate(int index) const
{
    // 4916.45 splits into 49 degrees and 16.45 minutes, about 49.274.
    const double value = finiteOrZero(fieldText(index).toDouble());
    const double degrees = std::floor(value / 100);
    return degrees + (value - 100 * degrees) / 60;
}

QDate MagellanRecordParser::fieldDate(int index) const
{
    const QString text = fieldText(index);
    // Two digits below 80 belong to this century: 79 is 2079, 80 is 1980. An absent field gives
    // month and day 0, hence an invalid date.
    int year = text.midRef(4, 4).toInt();
    if (year < 1000)
        year += year < 80 ? 2000 : 1900;
    return {year, text.midRef(2, 2).toInt(), text.leftRef(2).toInt()};
}

QTime MagellanRecordParser::fieldTime(int index) const
{
    const QString text = fieldText(index);
    const double seconds = text.midRef(4, 6).toDouble();
    // Without hasField an absent field would read as midnight, a valid time.
    if (!hasField(index) || !(seconds >= 0 && seconds < 60))
        return {};
    const int milliseconds = int(seconds * 1000 + 1e-6); // 12.34 is a little less as a double
    return {text.leftRef(2).toInt(), text.midRef(2, 2).toInt(), milliseconds / 1000,
            milliseconds % 1000};
}
