/*
 * Gives a course's texts by language, exchanges and removes its points, and works out values over
 * all of them. Nothing is cached: lengths, boxes and maxima walk the points again at each call.
 * maximum(), all() and any() take a getter of SLPathPoint, so that the public queries only name
 * the value they want. A small table supplies the file word and the title for each kind of course.
 */
#include "training/courses/SLPath.h"

#include <QStringList>
#include <algorithm>
#include <cmath>
#include <functional>

namespace {

struct KindWords
{
    int type;
    const char *file, *title;
};
// QT_TRANSLATE_NOOP only marks the titles for translation; titleOf() looks them up at run time,
// under the same context "SLPath".
constexpr KindWords kinds[] = {
    {CourseType::Fitness, "Fitness", QT_TRANSLATE_NOOP("SLPath", "Fitness")},
    {CourseType::Animation, "Animation", QT_TRANSLATE_NOOP("SLPath", "Animation")},
    {CourseType::Running, "Running", QT_TRANSLATE_NOOP("SLPath", "Running")},
    {CourseType::Pulse, "Pulse", QT_TRANSLATE_NOOP("SLPath", "Puls")},
    {CourseType::Sport, "Sport", QT_TRANSLATE_NOOP("SLPath", "Sport")},
    {CourseType::Walking, "Walking", QT_TRANSLATE_NOOP("SLPath", "Walking")},
};
// Stops the build when a kind is added without its row. This relies on the numbers running from 1
// to Last without a gap.
static_assert(std::size(kinds) == CourseType::Last);

KindWords wordsOf(int type)
{
    const auto found = std::find_if(std::begin(kinds), std::end(kinds),
                                    [=](const KindWords &kind) { return kind.type == type; });
    // An unknown type gets empty words instead of an error.
    return found == std::end(kinds) ? KindWords{type, "", ""} : *found;
}

} // namespace

QString CourseType::fileWordOf(int type)
{
    return wordsOf(type).file;
}

QString CourseType::titleOf(int type)
{
    return QCoreApplication::translate("SLPath", wordsOf(type).title);
}

// Texts

const SLPathLanguageStrings *SLPath::findLanguage(quint16 language) const
{
    for (const SLPathLanguageStrings &texts : m_languages) {
        if (texts.language == language)
            return &texts;
    }
    return nullptr;
}

QString SLPath::getName(quint16 language) const
{
    const SLPathLanguageStrings *texts = findLanguage(language);
    // An entry for the language decides even when its name is empty; the default text serves only
    // when there is no entry.
    return texts ? texts->langName : m_texts.name;
}

QString SLPath::getRemark(quint16 language) const
{
    const SLPathLanguageStrings *texts = findLanguage(language);
    return texts ? texts->langComment1 : m_texts.remark;
}

QString SLPath::getComment2(quint16 language) const
{
    const SLPathLanguageStrings *texts = findLanguage(language);
    return texts ? texts->langComment2 : m_texts.comment2;
}

QString SLPath::getTitle(quint16 language) const
{
    QStringList parts{CourseType::titleOf(getCourseType())};
    // Each folder becomes a part of its own, and empty ones are dropped: "/A//B" gives A and B.
    parts << m_texts.virtualDirectory.split('/', Qt::SkipEmptyParts) << getName(language);
    return parts.join(" - ");
}

// Points

int SLPath::replacePoint(int index, SLPathPoint *point)
{
    // Resetting to the pointer already held would delete the point and keep its dead address. at()
    // throws for an index out of range, before the point is taken over.
    if (m_points.at(index).get() != point)
        m_points[index].reset(point);
    return index;
}

void SLPath::removePoint(int index)
{
    // getPoint() is null for negative indexes too, so these are ignored.
    if (getPoint(index))
        m_points.erase(m_points.begin() + index);
}

// Values of the whole course

double SLPath::getLength() const
{
    double length = 0;
    // Starts at the second point, so a course with fewer than two has length 0. From (0, 0) to (3,
    // 4) adds 5; height plays no part.
    for (size_t i = 1; i < m_points.size(); ++i) {
        const P2D &from = m_points[i - 1]->mapPosition, &to = m_points[i]->mapPosition;
        length += std::hypot(to.x - from.x, to.y - from.y);
    }
    return length;
}

double SLPath::getMaxWatt() const
{
    return maximum(&SLPathPoint::getWatt);
}

double SLPath::getMaxHeight() const
{
    return maximum(&SLPathPoint::getHeight);
}

void SLPath::getBoundingBox2D(BBox2D &box) const
{
    box = {};
    for (const auto &point : m_points)
        box.extend(point->mapPosition);
}

void SLPath::getGeoBoundingBox(BBox2D &box) const
{
    box = {};
    for (const auto &point : m_points)
        box.extend(point->geoPosition);
}

std::vector<P2D> SLPath::getMapPositions() const
{
    std::vector<P2D> positions;
    for (const auto &point : m_points)
        positions.push_back(point->mapPosition);
    return positions;
}

double SLPath::maximum(double (SLPathPoint::*get)() const) const
{
    // Heights of -5 and -2 therefore give 0, as does a course without points.
    double largest = 0;
    for (const auto &point : m_points)
        largest = std::max(largest, (*point.*get)());
    return largest;
}

bool SLPath::all(bool (SLPathPoint::*has)() const) const
{
    return std::all_of(m_points.begin(), m_points.end(), std::mem_fn(has));
}

bool SLPath::any(bool (SLPathPoint::*has)() const) const
{
    // False for a course without points, where all() is true.
    return std::any_of(m_points.begin(), m_points.end(), std::mem_fn(has));
}
