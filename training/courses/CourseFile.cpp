/*
 * Wraps and unwraps enciphered files and reads the few entries of a course that a list needs.
 * scanCourseHeader() unpacks only the beginning of the file and passes its lines to scanLines(),
 * which searches them for tags without an XML parser. When that finds no id, readWholeFile() loads
 * the entire course instead.
 */
#include "training/courses/CourseFile.h"

#include "base/NumberText.h"
#include "base/blobObject.h"
#include "platform/QtPaths.h"
#include "platform/TextDecoding.h"

#include <QFileInfo>

namespace {

const QByteArray mark("\xE0\x4B\x0D\xCC");

/// The text of the element \a name, when it opens on this line.
std::optional<QString> valueOf(const QString &line, const QString &name)
{
    const int tag = line.indexOf('<' + name + '>');
    if (tag < 0)
        return std::nullopt;
    // The 2 stands for the angle brackets: in "<ID>42</ID>" the value starts at 4 and ends at 6.
    // Without a closing tag on the line, the rest of the line is taken.
    const int start = tag + name.size() + 2;
    const int end = line.indexOf("</" + name + '>', start);
    QString value = line.mid(start, end < 0 ? -1 : end - start);
    value.replace("&lt;", "<").replace("&gt;", ">").replace("&quot;", "\"").replace("&apos;", "'");
    // The ampersand comes last, so that "&amp;lt;" ends as the text "&lt;" and is not unescaped
    // twice.
    return value.replace("&amp;", "&");
}

/// Looks at the lines up to the id, which is the last entry of the head. False without one.
bool scanLines(const QStringList &lines, ScannedCourse &course)
{
    // Holds the language entry being read; Language and LangName count only while it is set, and
    // it joins the course at its closing tag.
    std::optional<SLPathLanguageStrings> open;
    for (const QString &line : lines) {
        std::optional<QString> value;
        if ((value = valueOf(line, "CourseType"))) {
            course.courseType = parseInt(value->toStdString());
        } else if ((value = valueOf(line, "VirtualDirectory"))) {
            course.virtualDirectory = *value;
        } else if (line.contains("<LanguageStrings")) {
            open.emplace();
        } else if (open && (value = valueOf(line, "Language"))) {
            open->language = quint16(parseInt(value->toStdString()));
        } else if (open && (value = valueOf(line, "LangName"))) {
            open->langName = *value;
        } else if (open && line.contains("</LanguageStrings")) {
            course.languageStrings.push_back(*open);
            open.reset();
        } else if ((value = valueOf(line, "Customizable"))) {
            course.customizable = *value != "False";
        } else if ((value = valueOf(line, "Name"))) {
            course.name = *value;
        } else if ((value = valueOf(line, "ID"))) {
            course.idText = *value;
            return true;
        }
    }
    return false;
}

/// For a head that is too long for the scan, or laid out otherwise.
bool readWholeFile(const QString &fileName, ScannedCourse &course)
{
    SLPath path;
    if (!path.load(fileName) || path.getId() == 0)
        return false;
    course.languageStrings = path.getLanguageStrings();
    path.clearLanguageStrings();
    course.name = path.getName(0);
    course.courseType = path.getCourseType();
    course.idText = path.getIdString();
    course.virtualDirectory = path.getVirtualDirectory();
    course.customizable = path.isCustomizable();
    return true;
}

} // namespace

QByteArray encryptBuffer(const char *bytes, int length)
{
    return QByteArray::fromStdString(blobObject::encrypt(bytes, length));
}

QByteArray decryptBuffer(const char *bytes, int length)
{
    return QByteArray::fromStdString(blobObject::decrypt(bytes, length));
}

QByteArray packEnvelope(const QByteArray &contents)
{
    return mark + encryptBuffer(contents.data(), contents.size());
}

QByteArray unpackEnvelope(const QByteArray &file)
{
    if (!file.startsWith(mark))
        return file;
    return decryptBuffer(file.data() + mark.size(), file.size() - mark.size());
}

bool scanCourseHeader(const QString &fileName, ScannedCourse &course)
{
    const int maxBytes = 8000, maxLines = 70;
    QFile file(resolvePath(fileName));
    if (!QFileInfo(file).isFile() || !file.open(QIODevice::ReadOnly))
        return false;

    // The extra bytes leave room for the mark, so a packed file still gives up to 8000 bytes of
    // contents.
    QByteArray head = unpackEnvelope(file.read(mark.size() + maxBytes));
    // Drops the last line, which the read limit may have cut; valueOf() would take a cut value for
    // a whole one. Without any line break this empties the head, and the whole file is read.
    head.truncate(head.lastIndexOf('\n') + 1);
    course = {};
    return scanLines(decodeLines(head).mid(0, maxLines), course) || readWholeFile(fileName, course);
}
