#pragma once

#include <QTreeWidgetItem>
#include <array>
#include <optional>

class QtDirectoryBrowser;

/// A row of the directory browser. Texts and icon are made when they are first shown and kept until
/// they are marked stale; a folder reads its children when it is first opened.
class QtDirectoryBrowserItem : public QTreeWidgetItem
{
public:
    enum Kind { Drive = 1, Directory, File, RapiDevice, RapiDirectory, RapiFile };
    static constexpr int columnCount = 9;

    Kind kind() const { return m_kind; }
    bool isOnDevice() const { return m_kind >= RapiDevice; }
    bool isFolder() const { return m_kind != File && m_kind != RapiFile; }
    const QString &name() const { return m_name; }
    virtual QString path() const = 0;

    QtDirectoryBrowserItem *folder();          ///< itself, or the one that this file lies in
    QString pathOf(const QString &name) const; ///< of an entry of this folder
    QtDirectoryBrowserItem *childItem(int index) const;
    /// The child of that name, else one that differs in letter case only.
    virtual QtDirectoryBrowserItem *findEntry(const QString &name);

    void setOpen(bool open);
    /// Reads a folder again that has been opened; the children that are still there stay as they
    /// are. A file has its folder read, which may delete it.
    void refresh();
    void markStale(int column) { m_texts[column].reset(); }
    virtual void markAllStale() { m_texts = {}; }

    QVariant data(int column, int role) const override;
    bool operator<(const QTreeWidgetItem &other) const override; ///< by name, folders first

protected:
    QtDirectoryBrowserItem(QtDirectoryBrowser *view, Kind kind, const QString &name);
    QtDirectoryBrowserItem(QtDirectoryBrowserItem *parent, Kind kind, const QString &name);

    virtual QString nameText() const { return m_name; }
    virtual QString sizeText() const { return {}; }
    virtual QString typeText() const = 0;
    virtual QString createdText() const { return {}; }
    virtual QString modifiedText() const { return {}; }
    virtual QString readText() const { return {}; }
    virtual QString ownerText() const { return {}; }
    virtual QString groupText() const { return {}; }
    virtual QString flagsText() const { return {}; }
    virtual QIcon makeIcon(bool open) const = 0;

    /// Makes the children those that the folder holds now.
    virtual void readChildren() {}
    QHash<QString, QtDirectoryBrowserItem *> childrenByName() const;
    QString formatSize(qint64 bytes) const; ///< in the browser's style
    const QtDirectoryBrowser &browser() const { return *m_browser; }

private:
    QtDirectoryBrowser *m_browser;
    Kind m_kind;
    QString m_name;
    bool m_isListed = false, m_isOpen = false;
    mutable std::array<std::optional<QString>, columnCount> m_texts;
    mutable std::optional<QIcon> m_icon;
};
