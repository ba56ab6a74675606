#pragma once

#include <QString>
#include <vector>

/// An update that the server offers.
struct UpdateEntry
{
    QString name, description;
    int version = 0; ///< 2150 is 2.1.50
    QString file;    ///< its path on the server
    QString size;    ///< for the eye
    QString link;    ///< of its page on the web

    QString versionText() const;
    QString fileName() const { return file.section('/', -1); }
    /// Whether the file name stays inside the folder it is put into.
    bool hasPlainFileName() const;
};

struct InstalledUpdate
{
    QString name;
    int version = 0;
};

/// The updates of \a product in the server's list, in its order; none when it is no XML.
std::vector<UpdateEntry> parseUpdateList(const QByteArray &xml, const QString &product);
/// None when the file is missing or damaged.
std::vector<InstalledUpdate> readLocalUpdates(const QString &fileName);
/// Whether an update of that name is installed in this version or a later one.
bool isCovered(const UpdateEntry &update, const std::vector<InstalledUpdate> &installed);
