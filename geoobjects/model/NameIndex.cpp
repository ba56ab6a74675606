/*
 * Counts each name in use and files the number of a name such as "Weg (3)" under its stem.
 * makeUnique() then needs two lookups instead of a search through the names.
 */
#include "geoobjects/model/NameIndex.h"

namespace {

/// "Weg" and 3 of "Weg (3)". The number is not positive for a name of any other form.
std::pair<QString, int> splitNumber(const QString &name)
{
    const int bracket = name.lastIndexOf(QLatin1String(" ("));
    if (bracket < 0 || !name.endsWith(')'))
        return {};
    return {name.left(bracket), name.midRef(bracket + 2).chopped(1).toInt()};
}

} // namespace

void NameIndex::add(const QString &name)
{
    ++m_counts[name];
    if (const auto [stem, number] = splitNumber(name); number > 0)
        m_numbers[stem].insert(number);
}

void NameIndex::remove(const QString &name)
{
    if (--m_counts[name] == 0)
        m_counts.erase(name);
    if (const auto [stem, number] = splitNumber(name); number > 0) {
        std::multiset<int> &numbers = m_numbers[stem];
        // Erases a single entry; erasing by value would also drop the equal numbers of names that
        // are still there.
        numbers.erase(numbers.find(number));
        if (numbers.empty())
            m_numbers.erase(stem);
    }
}

QString NameIndex::makeUnique(const QString &name) const
{
    if (m_counts.count(name) == 0)
        return name;
    // Looks under the whole name, not its stem: a taken "Weg (3)" gives "Weg (3) (1)".
    const auto numbers = m_numbers.find(name);
    const qint64 highest = numbers == m_numbers.end() ? 0 : *numbers->second.rbegin();
    return name + " (" + QString::number(highest + 1) + ')';
}
