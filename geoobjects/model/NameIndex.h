#pragma once

#include <QString>
#include <map>
#include <set>

/// The names that are in use, kept so that a free one is found without reading them all. Sorted: a
/// stranger's file may hold any number of names with the same hash.
class NameIndex
{
public:
    void add(const QString &name);    ///< one name may be there several times
    void remove(const QString &name); ///< once; it must have been added

    /// "Weg" when that is free, else "Weg (n)" above the highest number in use.
    QString makeUnique(const QString &name) const;

private:
    std::map<QString, int> m_counts;
    std::map<QString, std::multiset<int>> m_numbers; ///< "Weg (3)" is a 3 under "Weg"
};
