#pragma once

#include <QByteArray>
#include <QProcess>
#include <QString>
#include <QStringList>
#include <QXmlStreamReader>

/// One of the files that a workbook is packed of.
inline QByteArray workbookPart(const QString &file, const QString &part)
{
    QProcess unzip;
    unzip.start("unzip", {"-p", file, "xl/" + part});
    unzip.waitForFinished();
    return unzip.readAllStandardOutput();
}

/// The filled cells of a workbook's first sheet, row by row, as `A1='text'` and `B2=1.5`.
inline QStringList sheetCells(const QString &file)
{
    QStringList texts;
    for (QXmlStreamReader xml(workbookPart(file, "sharedStrings.xml")); !xml.atEnd();) {
        if (xml.readNext() == QXmlStreamReader::StartElement && xml.name() == "t")
            texts << xml.readElementText();
    }
    QStringList cells;
    for (QXmlStreamReader xml(workbookPart(file, "worksheets/sheet1.xml")); !xml.atEnd();) {
        if (xml.readNext() != QXmlStreamReader::StartElement || xml.name() != "c")
            continue;
        const QString place = xml.attributes().value("r").toString();
        const bool isText = xml.attributes().value("t") == "s";
        const QString value = xml.readElementText(QXmlStreamReader::IncludeChildElements);
        cells << place + '=' + (isText ? "'" + texts.value(value.toInt()) + "'" : value);
    }
    return cells;
}
