#include "HalcyonGui/exchange/CrsFile.h"

#include "core/XmlTree.h"
#include "geoobjects/exchange/ImportedValues.h"
#include "platform/LocalTime.h"
#include "platform/TextDecoding.h"

namespace {

/// Hands out the opening tags of a text, each with what follows it up to the next tag.
class TagScanner
{
public:
    explicit TagScanner(const QByteArray &content)
    {
        for (const QString &line : decodeLines(content))
            m_text += line.trimmed();
    }

    /// False at the end of the text and at a broken tag, which a declared entity is too.
    bool next()
    {
        for (int open; (open = m_text.indexOf('<', m_position)) >= 0;) {
            const int close = m_text.indexOf('>', open);
            isBroken = close <= open + 1 || declaresEntity(m_text.midRef(open, close - open));
            if (isBroken)
                return false;
            m_position = close + 1;
            if (m_text[open + 1] != '/') {
                name = m_text.mid(open + 1, close - open - 1).toUpper();
                readValue();
                return true;
            }
        }
        return false;
    }

    QString name; ///< in capitals, with its attributes
    QString value;
    bool isBroken = false;

private:
    /// The first declaration stands inside the tag of the document type.
    static bool declaresEntity(const QStringRef &tag)
    {
        return tag.startsWith(QLatin1String("<!ENTITY"))
               || (tag.startsWith(QLatin1String("<!DOCTYPE"))
                   && tag.contains(QLatin1String("<!ENTITY")));
    }

    void readValue()
    {
        const QLatin1String start("<![CDATA["), end("]]>");
        if (m_mayHaveCdata && m_text.midRef(m_position).startsWith(start, Qt::CaseInsensitive)) {
            const int first = m_position + start.size(), last = m_text.indexOf(end, first);
            m_mayHaveCdata = last >= 0;
            if (m_mayHaveCdata) {
                value = m_text.mid(first, last - first);
                m_position = last + end.size();
                return;
            }
        }
        const int next = m_text.indexOf('<', m_position);
        value = m_text.mid(m_position, next < 0 ? -1 : next - m_position);
        if (name != "NAME" || !value.contains('&')) // all others are numbers
            return;
        if (const auto unescaped = XmlTree::fromText("<a>" + value + "</a>"))
            value = unescaped->text(0);
    }

    QString m_text;
    int m_position = 0;
    bool m_mayHaveCdata = true; ///< until a search for its end has failed
};

/// The figures count as they stand, whatever zone follows them.
QDateTime readTime(const QString &text)
{
    const auto at = [&](int index, int length = 2) { return text.midRef(index, length).toInt(); };
    const QDate date(at(0, 4), at(5), at(8));
    const QTime time(at(11), at(14), at(17));
    return date.isValid() && time.isValid() ? localDateTime(date, time) : QDateTime();
}

/// Builds the courses from the tags, in their order.
class CourseBuilder
{
public:
    /// False when the file makes no sense.
    bool take(const QString &tag, const QString &value)
    {
        if (m_state == InPosition)
            takeInPosition(tag, value);
        else if (m_state == InPoint)
            takeInPoint(tag, value);

        if (tag == "TRACKPOINT" && m_state != BeforeCourses) {
            finishPoint();
            m_state = InPoint;
        } else if (tag == "NAME" && m_state == BeforeName) {
            m_courses.back().name = value;
            m_state = InCourse;
        } else if (tag == "COURSE" && m_state != InPosition) {
            if (!m_courses.empty() && m_courses.back().name.isEmpty())
                return false;
            finishPoint();
            m_point = {};
            m_courses.emplace_back();
            m_state = BeforeName;
        }
        return true;
    }

    std::vector<CrsCourse> finish()
    {
        finishPoint();
        return std::move(m_courses);
    }

private:
    enum State { BeforeCourses, BeforeName, InCourse, InPoint, InPosition };

    void takeInPoint(const QString &tag, const QString &value)
    {
        if (tag == "POSITION") {
            m_longitude = m_latitude = std::nullopt;
            m_state = InPosition;
        } else if (tag == "TIME") {
            m_point.setDateTime(readTime(value));
        } else if (tag == "ALTITUDEMETERS") {
            m_point.setHeight(numberOrZero(value));
        } else if (tag == "COURSEPOINT") { // a hint beside the track, with a position of its own
            m_state = InCourse;
        }
    }

    void takeInPosition(const QString &tag, const QString &value)
    {
        if (tag == "LATITUDEDEGREES")
            m_latitude = numberOrZero(value);
        else if (tag == "LONGITUDEDEGREES")
            m_longitude = numberOrZero(value);
        if (!m_longitude || !m_latitude)
            return;
        const P2D position(*m_longitude, *m_latitude);
        m_hasPosition = isOnEarth(position);
        if (m_hasPosition)
            m_point.setGeoPosition(position);
        m_state = InPoint;
    }

    /// A point without a position is used again for the next one.
    void finishPoint()
    {
        if (std::exchange(m_hasPosition, false))
            m_courses.back().points.push_back(std::exchange(m_point, {}));
    }

    State m_state = BeforeCourses;
    std::vector<CrsCourse> m_courses;
    PathPoint m_point;
    bool m_hasPosition = false;
    std::optional<double> m_longitude, m_latitude;
};

} // namespace

std::optional<std::vector<CrsCourse>> readCrsCourses(const QByteArray &content)
{
    TagScanner tag(content);
    CourseBuilder builder;
    while (tag.next()) {
        if (!builder.take(tag.name, tag.value))
            return std::nullopt;
    }
    return tag.isBroken ? std::nullopt : std::optional(builder.finish());
}
