#pragma once

#include "training/courses/SLPath.h"

#include <QByteArray>

/// The envelope of course files and protocol templates: four marking bytes, then the enciphered
/// contents. A file without the mark is plain.

QByteArray encryptBuffer(const char *bytes, int length);
QByteArray decryptBuffer(const char *bytes, int length);

QByteArray packEnvelope(const QByteArray &contents);
/// The beginning of a file gives the beginning of its contents.
QByteArray unpackEnvelope(const QByteArray &file);

/// What a list shows of a course.
struct ScannedCourse
{
    QString name;
    int courseType = 0;
    QString idText;
    std::vector<SLPathLanguageStrings> languageStrings; ///< languages and names, no comments
    QString virtualDirectory;
    bool customizable = true;
};

/// Reads no more of a course file than its head. False for a file without an id.
bool scanCourseHeader(const QString &fileName, ScannedCourse &course);
