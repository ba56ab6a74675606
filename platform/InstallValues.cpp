/*
 * Keeps a flat list of key, name and text, and answers questions about a tree of keys from it.
 * installed() loads the files in the order of files(), and every line goes through set(), so a
 * later file wins over an earlier one. There are no separate entries for keys: hasKey() and
 * subkeys() derive them from the beginnings of the stored keys.
 */
#include "platform/InstallValues.h"

#include "platform/TextDecoding.h"
#include "platform/WriteFile.h"

#include <QFile>
#include <QStandardPaths>

namespace {

bool isSameKey(const QString &a, const QString &b)
{
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

} // namespace

QStringList InstallValues::files()
{
    const QString chosen = qEnvironmentVariable("AEROLUX_INSTALL_VALUES");
    if (!chosen.isEmpty())
        return chosen.split(':', Qt::SkipEmptyParts);
    const QString ofUser = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
    return {"/etc/aerolux/install-values", ofUser + "/aerolux/install-values"};
}

InstallValues InstallValues::installed()
{
    InstallValues values;
    // A file that can't be read is skipped and leaves the values of the others.
    for (const QString &file : files())
        values.load(file);
    return values;
}

bool InstallValues::load(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return false;
    for (const QString &line : decodeLines(file.readAll())) {
        const int keyEnd = line.indexOf('\t');
        const int nameEnd = line.indexOf('\t', keyEnd + 1);
        // The key must not be empty, but the name may be, as two tabs in a row. Further tabs
        // belong to the text.
        if (keyEnd > 0 && nameEnd > keyEnd)
            set(line.left(keyEnd), line.mid(keyEnd + 1, nameEnd - keyEnd - 1),
                line.mid(nameEnd + 1));
    }
    return true;
}

bool InstallValues::save(const QString &fileName) const
{
    QByteArray lines;
    for (const Value &value : m_values)
        lines += QStringList{value.key, value.name, value.text}.join('\t').toUtf8() + '\n';
    return writeFile(fileName, lines);
}

void InstallValues::set(const QString &key, const QString &name, const QString &text)
{
    for (Value &value : m_values) {
        if (isSameKey(value.key, key) && value.name == name) {
            // Replacing in place keeps the order that subkeys() reports, and the first spelling of
            // the key.
            value.text = text;
            return;
        }
    }
    m_values.push_back({key, name, text});
}

bool InstallValues::hasKey(const QString &key) const
{
    return std::any_of(m_values.begin(), m_values.end(), [&](const Value &value) {
        // The added backslash keeps "SOFTWARE\Tarnish" from counting as a key below
        // "SOFTWARE\Tarn".
        return isSameKey(value.key, key) || value.key.startsWith(key + '\\', Qt::CaseInsensitive);
    });
}

QStringList InstallValues::subkeys(const QString &key) const
{
    QStringList names;
    for (const Value &value : m_values) {
        if (!value.key.startsWith(key + '\\', Qt::CaseInsensitive))
            continue;
        // For the key "SOFTWARE" a value under "SOFTWARE\Orbiscape\Tarn" gives "Orbiscape".
        const QString name = value.key.mid(key.size() + 1).section('\\', 0, 0);
        if (!names.contains(name, Qt::CaseInsensitive))
            names << name;
    }
    return names;
}

QString InstallValues::text(const QString &key, const QString &name) const
{
    for (const Value &value : m_values) {
        if (isSameKey(value.key, key) && value.name == name)
            return value.text;
    }
    return {};
}
