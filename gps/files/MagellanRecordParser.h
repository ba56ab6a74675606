#pragma once

#include <QDate>
#include <QStringList>
#include <vector>

/// Takes "$PMGN" record lines apart. A "$PMGNFMT" line tells it the kinds of record and the names
/// of their fields.
class MagellanRecordParser
{
public:
    /// False for another line, and for one that names a field before any kind.
    bool parseFormat(const QString &line);
    /// Makes a record of a declared kind the current one. Its checksum is not verified.
    bool parseRecord(const QString &line);

    /// The fields in front of the last empty one.
    int fieldCount() const { return m_fieldCount; }
    QString kindName() const;

    /// Empty, 0 or null for a field that the current record does not have.
    QString fieldName(int index) const;
    QString fieldText(int index) const;
    float fieldNumber(int index) const;
    double fieldCoordinate(int index) const; ///< degrees, from "dddmm.mmmm"
    QDate fieldDate(int index) const;        ///< from "ddMMyy" or "ddMMyyyy"
    QTime fieldTime(int index) const;        ///< from "hhmmss.zzz"

private:
    struct Kind
    {
        QString name;
        QStringList fields;
    };

    bool hasField(int index) const { return m_kind >= 0 && index >= 0 && index < m_fieldCount; }

    std::vector<Kind> m_kinds;
    QStringList m_sections; ///< of the current line, its tag first
    int m_kind = -1;
    int m_fieldCount = 0;
};
