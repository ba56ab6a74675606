#pragma once

#include <QHash>
#include <QString>
#include <set>

/// The names that are in use, kept so that a free one is found without reading them all.
class NameIndex
{
public:
    void add(const QString &name);    ///< one name may be there several times
    void remove(const QString &name); ///< once; it must have been added

    /// "Weg" when that is free, else "Weg (n)" above the highest number in use.
    QString makeUnique(const QString &name) const;

private:
    QHash<QString, int> m_counts;
    QHash<QString, std::multiset<int>> m_numbers; ///< "Weg (3)" is a 3 under "Weg"; none is empty
};
