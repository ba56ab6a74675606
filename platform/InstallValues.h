#pragma once

#include <QString>
#include <QStringList>
#include <vector>

/// The values by which installed products find each other: a key such as
/// "SOFTWARE\Orbiscape\Tarn\Ranger PC\Aerolux\2.0" holds named texts such as "INSTDIR". Keys are
/// compared without regard to letter case, names exactly.
///
/// On disk a value is a line of UTF-8: key, tab, name, tab, text. Everything else is passed over.
class InstallValues
{
public:
    /// What is installed here: the file of the system and over it the one of the user,
    /// "aerolux/install-values" below /etc and below the user's configuration folder.
    /// AEROLUX_INSTALL_VALUES names other files in their place, separated by ":".
    static InstallValues installed();
    static QStringList files(); ///< that installed() reads, whether they exist or not

    /// Adds the values of \a file; they replace those of the same key and name. False when it
    /// can't be read.
    bool load(const QString &file);
    bool save(const QString &file) const; ///< false leaves the old file as it was

    void set(const QString &key, const QString &name, const QString &text);

    /// A key exists when it or a key below it holds a value.
    bool hasKey(const QString &key) const;
    /// The names directly below \a key, in the order in which they were first mentioned.
    QStringList subkeys(const QString &key) const;
    /// A null string when there is no such value. The name "" is the default value of the key.
    QString text(const QString &key, const QString &name) const;

private:
    struct Value
    {
        QString key, name, text;
    };
    std::vector<Value> m_values;
};
