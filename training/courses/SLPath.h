#pragma once

#include "base/shapes/BBox2D.h"
#include "training/courses/SLPathPoint.h"

#include <QCoreApplication>
#include <memory>
#include <vector>

/// The numbers by which files and the database know the kinds of course.
namespace CourseType {
enum : int {
    Fitness = 1,
    Animation = 2,
    Running = 3,
    Pulse = 4,
    Sport = 5,
    Walking = 6,
    Last = Walking
};
QString fileWordOf(int type); ///< begins the names of such courses' files; empty for no kind
QString titleOf(int type);
}

/// Name and comments of a course in one language.
struct SLPathLanguageStrings
{
    quint16 language = 0; ///< 0x0407 is German
    QString langName;
    QString langComment1;
    QString langComment2;
};

/// A named place of a course.
struct SLPathLabel
{
    QString name;
    P2D position;
};

/// A course: the points along which a rider trains, and what the training needs to know of them.
/// On a map course (CourseType::Animation) the points are places, on all others minutes.
class SLPath
{
    Q_DECLARE_TR_FUNCTIONS(SLPath)

public:
    SLPath() = default;
    SLPath(const SLPath &other) { copyFrom(other); }
    SLPath &operator=(const SLPath &other)
    {
        copyFrom(other);
        return *this;
    }

    void copyFrom(const SLPath &source);
    /// Resets type, flags, target pulse, stages and file name; texts, id and points stay.
    void init() { m_settings = {}; }

    /// Reads a course file into a new course. False when the file is missing, damaged or cut
    /// short; what could be read of it stays, and must not be saved over the file.
    bool load(const QString &fileName);
    /// False leaves the old file and getFileName() as they were.
    bool save(const QString &fileName);

    /// The course inside another document. The two ...XML() also clear the edit mark.
    void writeElements(XML_File &element) const;
    bool readElements(XML_File &element);
    void writeXML(XML_File &element);
    bool readXML(XML_File &element);

    /// In that language when the course has an entry for it, else the default text.
    QString getName(quint16 language) const;
    QString getRemark(quint16 language) const;
    QString getComment2(quint16 language) const;
    /// Type, folders and name: "Fitness - Intervalle - Pyramide".
    QString getTitle(quint16 language) const;
    void setName(const QString &text) { m_texts.name = text; }
    void setRemark(const QString &text) { m_texts.remark = text; }
    void setComment2(const QString &text) { m_texts.comment2 = text; }
    const std::vector<SLPathLanguageStrings> &getLanguageStrings() const { return m_languages; }
    void addLanguageStrings(const SLPathLanguageStrings &texts) { m_languages.push_back(texts); }
    void clearLanguageStrings() { m_languages.clear(); }

    quint64 getId() const { return m_id; }
    void setId(quint64 id) { m_id = id; }
    QString getIdString() const { return QString::number(m_id); }
    const QString &getFileName() const { return m_settings.fileName; }
    const QString &getVirtualDirectory() const { return m_texts.virtualDirectory; }
    void setVirtualDirectory(const QString &folder) { m_texts.virtualDirectory = folder; }
    const QString &getLink() const { return m_texts.link; }
    void setLink(const QString &text) { m_texts.link = text; }

    int getCourseType() const { return m_settings.courseType; }
    void setCourseType(int type) { m_settings.courseType = type; }
    int getTargetPulse() const { return m_settings.targetPulse; }
    void setTargetPulse(int pulse) { m_settings.targetPulse = pulse; }
    int getWarmUpStages() const { return m_settings.warmUpStages; }
    void setWarmUpStages(int count) { m_settings.warmUpStages = count; }
    int getCoolDownStages() const { return m_settings.coolDownStages; }
    void setCoolDownStages(int count) { m_settings.coolDownStages = count; }
    bool isNoEnd() const { return m_settings.noEnd; }
    void setNoEnd(bool on) { m_settings.noEnd = on; }
    bool isWithTargetPulse() const { return m_settings.withTargetPulse; }
    void setWithTargetPulse(bool on) { m_settings.withTargetPulse = on; }
    bool isFixTargetPulse() const { return m_settings.fixTargetPulse; }
    void setFixTargetPulse(bool on) { m_settings.fixTargetPulse = on; }
    bool isPulseFreeStep() const { return m_settings.pulseFreeStep; }
    void setPulseFreeStep(bool on) { m_settings.pulseFreeStep = on; }
    bool isCustomizable() const { return m_settings.customizable; }
    void setCustomizable(bool on) { m_settings.customizable = on; }
    bool hasMaxPulse() const { return m_settings.maxPulse; }
    void setMaxPulse(bool on) { m_settings.maxPulse = on; }
    bool isDeviceCourse() const { return m_settings.deviceCourse; }
    void setDeviceCourse(bool on) { m_settings.deviceCourse = on; }
    bool isLinkedToMapPath() const { return m_settings.linkedToMapPath; }
    void setLinkedToMapPath(bool on) { m_settings.linkedToMapPath = on; }
    bool hasEditMark() const { return m_settings.editMark; }
    void setEditMark(bool on) { m_settings.editMark = on; }

    int getLabelCount() const { return int(m_labels.size()); }
    SLPathLabel getLabel(int index) const { return m_labels.at(index); }
    void addLabel(const SLPathLabel &label) { m_labels.push_back(label); }

    int getPointCount() const { return int(m_points.size()); }
    /// Null out of range. A point stays where it is while others come and go.
    SLPathPoint *getPoint(int index)
    {
        return size_t(index) < m_points.size() ? m_points[index].get() : nullptr;
    }
    const SLPathPoint *getPoint(int index) const
    {
        return const_cast<SLPath *>(this)->getPoint(index);
    }
    /// Returns its index. Defined here, like copying and getPoint(), for the hosts of the plug-in.
    int addPoint(const SLPathPoint &point)
    {
        m_points.push_back(std::make_unique<SLPathPoint>(point));
        return getPointCount() - 1;
    }
    /// Takes over \a point, which was made with new or is the one at \a index.
    int replacePoint(int index, SLPathPoint *point);
    void removePoint(int index);
    void clearPoints() { m_points.clear(); }

    double getLength() const;    ///< in the map's grid: metres
    double getMaxWatt() const;   ///< at least 0
    double getMaxHeight() const; ///< at least 0
    void getBoundingBox2D(BBox2D &box) const;
    void getGeoBoundingBox(BBox2D &box) const;
    std::vector<P2D> getMapPositions() const;

    /// True for a course without points.
    bool allPointsHaveDateTime() const { return all(&SLPathPoint::hasDateTime); }
    bool allPointsHaveHeight() const { return all(&SLPathPoint::hasHeight); }
    bool allPointsHaveInclination() const { return all(&SLPathPoint::hasInclination); }
    bool allPointsHaveSpeed() const { return all(&SLPathPoint::hasSpeed); }
    bool allPointsHavePulse() const { return all(&SLPathPoint::hasPulse); }
    bool allPointsHaveWatt() const { return all(&SLPathPoint::hasWatt); }
    bool allPointsHaveRPM() const { return all(&SLPathPoint::hasRPM); }

    bool anyPointHasDateTime() const { return any(&SLPathPoint::hasDateTime); }
    bool anyPointHasHeight() const { return any(&SLPathPoint::hasHeight); }
    bool anyPointHasInclination() const { return any(&SLPathPoint::hasInclination); }
    bool anyPointHasSpeed() const { return any(&SLPathPoint::hasSpeed); }
    bool anyPointHasPulse() const { return any(&SLPathPoint::hasPulse); }
    bool anyPointHasWatt() const { return any(&SLPathPoint::hasWatt); }
    bool anyPointHasRPM() const { return any(&SLPathPoint::hasRPM); }

private:
    struct Settings
    {
        QString fileName;
        int courseType = CourseType::Animation;
        int targetPulse = 0;
        int warmUpStages = 0;
        int coolDownStages = 0;
        bool noEnd = false;
        bool withTargetPulse = false;
        bool fixTargetPulse = false;
        bool pulseFreeStep = false;
        bool customizable = true;
        bool maxPulse = false;
        bool deviceCourse = false;
        bool editMark = false;
        bool linkedToMapPath = false;
    };
    struct Texts
    {
        QString name, remark, comment2, link, virtualDirectory;
    };

    const SLPathLanguageStrings *findLanguage(quint16 language) const;
    bool all(bool (SLPathPoint::*has)() const) const;
    bool any(bool (SLPathPoint::*has)() const) const;
    double maximum(double (SLPathPoint::*get)() const) const;

    void writeHeader(XML_File &element) const;
    void readHeader(XML_File &element);
    bool readPoints(XML_File &element);
    void readLabels(XML_File &element);

    Settings m_settings;
    Texts m_texts;
    quint64 m_id = 0;
    std::vector<SLPathLanguageStrings> m_languages;
    std::vector<SLPathLabel> m_labels;
    std::vector<std::unique_ptr<SLPathPoint>> m_points;
};

inline void SLPath::copyFrom(const SLPath &source)
{
    if (&source == this)
        return;
    m_settings = source.m_settings;
    m_texts = source.m_texts;
    m_id = source.m_id;
    m_languages = source.m_languages;
    m_labels = source.m_labels;
    m_points.clear();
    for (const auto &point : source.m_points)
        addPoint(*point);
}
