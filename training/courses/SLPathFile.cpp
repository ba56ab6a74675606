// SLPath as a file and as part of an XML document.

#include "training/courses/SLPath.h"

#include "core/XML_File.h"
#include "platform/QtPaths.h"
#include "platform/ReadFile.h"
#include "platform/TextDecoding.h"
#include "platform/WriteFile.h"
#include "training/courses/CourseFile.h"

namespace {

// Shared by load() and save(), which have to agree on it.
constexpr char fileFormat[] = "VelmontCourse";

} // namespace

// Undoes the steps of save() in reverse: envelope, text, XML, elements. The course should be new
// because languages and points are appended to those it already has.
bool SLPath::load(const QString &fileName)
{
    const auto bytes = readFile(resolvePath(fileName));
    XML_File root;
    // The order matters: the bytes may be looked at only once the file is known to have been read,
    // and files of 10 bytes or less are turned away before unpacking.
    if (!bytes || bytes->size() <= 10
        || !root.openStringForLoad(decodeText(unpackEnvelope(*bytes)), fileFormat)) {
        init();
        return false;
    }
    // Set before the elements are read, so a course damaged further on still knows its file.
    m_settings.fileName = fileName;
    return readElements(root);
}

bool SLPath::save(const QString &fileName)
{
    XML_File root;
    root.openStringForSave(fileFormat);
    writeElements(root);
    if (!writeFile(fileName, packEnvelope(root.closeToString().toLatin1())))
        return false;
    m_settings.fileName = fileName;
    return true;
}

// Writing

void SLPath::writeXML(XML_File &element)
{
    writeElements(element);
    // save() calls writeElements() directly and so leaves the mark as it is.
    setEditMark(false);
}

// Writes straight into the given element, which may be the root of a course file or a node of
// another document. readElements() looks for the same names.
void SLPath::writeElements(XML_File &element) const
{
    writeHeader(element);

    XML_File points = element.addChild("PathPoints");
    // readPoints() goes by this number and fails when a point below it is missing, so it has to
    // match the points written after it.
    points.writeInt("count", getPointCount());
    for (int i = 0; i < getPointCount(); ++i) {
        XML_File point = points.addListChild("Point", i);
        m_points[i]->writeXML(point);
    }

    XML_File labels = element.addChild("Labels");
    labels.writeInt("count", getLabelCount());
    for (int i = 0; i < getLabelCount(); ++i) {
        XML_File label = labels.addListChild("Label", i);
        label.writeString("Name", m_labels[i].name);
        label.writeP2D("Position", m_labels[i].position);
    }
}

// The file name, the edit mark and linkedToMapPath are not stored; they belong to the course in
// memory.
void SLPath::writeHeader(XML_File &element) const
{
    // Leaves out a flag that has its default value: noEnd is written only when true, customizable
    // only when false. readHeader() has to assume the same defaults, so changing one in Settings
    // means changing it there and alters how existing files are read.
    const auto writeUnusual = [&](const char *name, bool Settings::*flag) {
        if (m_settings.*flag != Settings().*flag)
            element.writeBool(name, m_settings.*flag);
    };

    element.writeInt("CourseType", m_settings.courseType);
    element.writeString("VirtualDirectory", m_texts.virtualDirectory);
    // Numbered from 0 without gaps, as readHeader() stops at the first gap.
    for (size_t i = 0; i < m_languages.size(); ++i) {
        XML_File texts = element.addListChild("LanguageStrings", int(i));
        texts.writeInt("Language", m_languages[i].language);
        texts.writeString("LangName", m_languages[i].langName);
        texts.writeString("LangComment1", m_languages[i].langComment1);
        texts.writeString("LangComment2", m_languages[i].langComment2);
    }
    writeUnusual("NoEnd", &Settings::noEnd);
    element.writeBool("WithTargetPulse", m_settings.withTargetPulse);
    writeUnusual("FixTargetPulse", &Settings::fixTargetPulse);
    writeUnusual("PulseFreeStep", &Settings::pulseFreeStep);
    element.writeInt("TargetPulse", m_settings.targetPulse);
    writeUnusual("Customizable", &Settings::customizable);
    element.writeString("Comment2", m_texts.comment2);
    writeUnusual("MaxPulse", &Settings::maxPulse);
    // The child element is itself the flag: readHeader() takes its presence for deviceCourse.
    // Stage counts of other courses are not stored.
    if (m_settings.deviceCourse) {
        XML_File stages = element.addChild("DeviceCourse");
        stages.writeInt("WarmUpStages", m_settings.warmUpStages);
        stages.writeInt("CoolDownStages", m_settings.coolDownStages);
    }
    element.writeString("Name", m_texts.name);
    element.writeString("Remark", m_texts.remark);
    element.writeString("Link", m_texts.link);
    element.writeUInt64("ID", m_id);
}

// Reading

bool SLPath::readXML(XML_File &element)
{
    setEditMark(false);
    return readElements(element);
}

bool SLPath::readElements(XML_File &element)
{
    readHeader(element);
    // Labels are not read after a failure; header and points read so far stay in the course.
    if (!readPoints(element))
        return false;
    readLabels(element);
    return true;
}

void SLPath::readHeader(XML_File &element)
{
    m_settings.courseType = element.readInt("CourseType");
    m_texts.virtualDirectory = element.readString("VirtualDirectory");
    const QList<int> languages = element.getListIndexes("LanguageStrings");
    // Reads entries as long as the indexes run 0, 1, 2 and so on: of 0, 1, 3 the first two are
    // taken. Past the end of the list value() gives -1, which ends the loop as well.
    for (int i = 0; languages.value(i, -1) == i; ++i) {
        XML_File texts = element.getListChild("LanguageStrings", i);
        m_languages.push_back({quint16(texts.readInt("Language")), texts.readString("LangName"),
                               texts.readString("LangComment1"), texts.readString("LangComment2")});
    }
    m_settings.noEnd = element.readBool("NoEnd");
    m_settings.withTargetPulse = element.readBool("WithTargetPulse");
    m_settings.fixTargetPulse = element.readBool("FixTargetPulse");
    m_settings.pulseFreeStep = element.readBool("PulseFreeStep");
    m_settings.targetPulse = element.readInt("TargetPulse");
    // True has to be given here because writeHeader() leaves the flag out when it is true.
    m_settings.customizable = element.readBool("Customizable", true);
    m_texts.comment2 = element.readString("Comment2");
    m_settings.maxPulse = element.readBool("MaxPulse");
    m_settings.deviceCourse = element.hasChild("DeviceCourse");
    if (m_settings.deviceCourse) {
        XML_File stages = element.getChild("DeviceCourse");
        m_settings.warmUpStages = stages.readInt("WarmUpStages");
        m_settings.coolDownStages = stages.readInt("CoolDownStages");
    }
    // Name, remark, link and id hand over their present value as the fallback, unlike the texts
    // and numbers above.
    m_texts.name = element.readString("Name", m_texts.name);
    m_texts.remark = element.readString("Remark", m_texts.remark);
    m_texts.link = element.readPath("Link", m_texts.link);
    m_id = element.readUInt64("ID", m_id);
}

bool SLPath::readPoints(XML_File &element)
{
    XML_File points = element.getChild("PathPoints");
    if (!points.isValid())
        return false;
    const int count = points.readInt("count");
    for (int i = 0; i < count; ++i) {
        XML_File stored = points.getListChild("Point", i);
        // With a count of 5 and only points 0 to 2 stored, this returns false after three points
        // have been added.
        if (!stored.isValid())
            return false;
        SLPathPoint point;
        point.readXML(stored);
        addPoint(point);
    }
    return true;
}

void SLPath::readLabels(XML_File &element)
{
    // Labels replace the old ones, whereas points are appended. A document without labels is valid
    // and leaves the course with none.
    m_labels.clear();
    if (!element.hasChild("Labels"))
        return;
    XML_File labels = element.getChild("Labels");
    const int count = labels.readInt("count");
    // Gaps are allowed here: with a count of 3, indexes 0 and 2 give two labels, which then stand
    // at 0 and 1. An index at or beyond the count ends the reading.
    for (const int index : labels.getListIndexes("Label")) {
        if (index >= count)
            break;
        XML_File label = labels.getListChild("Label", index);
        addLabel({label.readString("Name", "Label"), label.readP2D("Position")});
    }
}
