/*
 * Reads lists of updates from XML and compares them. parseUpdateList() takes the offers for one
 * product from the server's list, readLocalUpdates() takes name and version of what is installed,
 * and isCovered() tells whether an offer is already met. Damaged XML gives a null root without
 * children, and so an empty list.
 */
#include "HalcyonGui/main/update/UpdateList.h"

#include "base/NumberText.h"
#include "core/XML_File.h"
#include "platform/QtPaths.h"

#include <QDomDocument>
#include <QRegularExpression>
#include <algorithm>

namespace {

/// A null element when the text is not well-formed.
QDomElement rootOf(const QByteArray &xml)
{
    QDomDocument document;
    return parseXmlDocument(xml, document) ? document.documentElement() : QDomElement();
}

// Without a name it returns all child elements, in document order.
std::vector<QDomElement> childrenOf(const QDomElement &parent, const QString &name = {})
{
    std::vector<QDomElement> children;
    for (auto c = parent.firstChildElement(name); !c.isNull(); c = c.nextSiblingElement(name))
        children.push_back(c);
    return children;
}

UpdateEntry parseUpdate(const QDomElement &update)
{
    // A missing element gives an empty text; of several with the same name the last one counts.
    const auto text = [&](const char *name) { return update.lastChildElement(name).text(); };
    return {text("Name"), text("Description"), parseInt(text("Version").toStdString()),
            text("File"), text("Size"),        text("Link")};
}

} // namespace

QString UpdateEntry::versionText() const
{
    // 2150 gives 2, then 150 / 100 = 1, then 50: "2.1.50". There is no padding, so 2105 reads
    // "2.1.5".
    return QString("%1.%2.%3").arg(version / 1000).arg(version % 1000 / 100).arg(version % 100);
}

bool UpdateEntry::hasPlainFileName() const
{
    // Refuses an empty name, ".", "..", two dots in a row anywhere, backslash, colon and control
    // characters. A slash can't occur, as fileName() starts after the last one: "a/setup.run" is
    // tested as "setup.run", and "a/" as an empty name.
    static const QRegularExpression pathSyntax(R"(^\.?$|\.\.|[\\:\x00-\x1f])");
    return !fileName().contains(pathSyntax);
}

std::vector<UpdateEntry> parseUpdateList(const QByteArray &xml, const QString &product)
{
    std::vector<UpdateEntry> updates;
    for (const QDomElement &listed : childrenOf(rootOf(xml), "Product")) {
        // The name has to stand before the updates within a product: those ahead of the matching
        // name are passed over.
        bool isOurs = false;
        for (const QDomElement &child : childrenOf(listed)) {
            if (child.tagName() == "Name" && child.text() == product)
                isOurs = true;
            else if (child.tagName() == "Update" && isOurs)
                updates.push_back(parseUpdate(child));
        }
    }
    return updates;
}

std::vector<InstalledUpdate> readLocalUpdates(const QString &fileName)
{
    QFile file(resolvePath(fileName));
    if (!file.open(QIODevice::ReadOnly))
        return {};
    std::vector<InstalledUpdate> installed;
    // In the local file the updates stand directly below the root, without a product level.
    for (const QDomElement &element : childrenOf(rootOf(file.readAll()), "Update")) {
        const UpdateEntry update = parseUpdate(element);
        installed.push_back({update.name, update.version});
    }
    return installed;
}

bool isCovered(const UpdateEntry &update, const std::vector<InstalledUpdate> &installed)
{
    return std::any_of(installed.begin(), installed.end(), [&](const InstalledUpdate &other) {
        // An installed 2150 covers offers of 2140 and 2150, but not 2200. The names must be equal,
        // including case.
        return other.name == update.name && other.version >= update.version;
    });
}
