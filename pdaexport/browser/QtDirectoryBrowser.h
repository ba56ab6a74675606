#pragma once

#include "pdaexport/browser/FileCopy.h"
#include "pdaexport/browser/QWindowsIconProvider.h"
#include "pdaexport/browser/QtDirectoryBrowserItem.h"

#include <QPersistentModelIndex>
#include <QTimer>
#include <QTreeWidget>

class QMenu;
class QProgressDialog;

/// A tree of the folders and files of the PC and of the connected device. Files that are dropped
/// or pasted on a row are copied there.
class QtDirectoryBrowser : public QTreeWidget
{
    Q_OBJECT
    Q_PROPERTY(QStringList startPaths READ startPaths WRITE setStartPaths)
    Q_PROPERTY(SizeStyle sizeStyle READ sizeStyle WRITE setSizeStyle)
    Q_PROPERTY(FlagStyle flagStyle READ flagStyle WRITE setFlagStyle)
    Q_PROPERTY(bool dragDropEnabled READ dragDropEnabled WRITE setDragDropEnabled)
    Q_PROPERTY(bool copyPasteEnabled READ copyPasteEnabled WRITE setCopyPasteEnabled)
    Q_PROPERTY(
        bool displaySymlinkTargets READ displaySymlinkTargets WRITE setDisplaySymlinkTargetsEnabled)
    Q_PROPERTY(
        bool displayDirectoriesOnly READ displayDirectoriesOnly WRITE setDisplayDirectoriesOnly)

public:
    enum Column {
        NameColumn,
        SizeColumn,
        TypeColumn,
        CreatedColumn,
        ModifiedColumn,
        ReadColumn,
        OwnerColumn,
        GroupColumn,
        FlagsColumn,
        LastColumn = FlagsColumn
    };
    enum FlagStyle { UnixStyle, WindowsStyle };
    enum SizeStyle { UnformattedSize, FormattedSize };
    Q_ENUM(Column)
    Q_ENUM(FlagStyle)
    Q_ENUM(SizeStyle)

    using IconProvider = QtDirectoryBrowserNamespace::QWindowsIconProvider;
    struct Transfer
    {
        FilePlace source, target;
    };

    static QStringList drives(); ///< "/", the removable volumes and the discs

    /// Starts from the drives.
    explicit QtDirectoryBrowser(QWidget *parent = nullptr, const char *name = "");
    QtDirectoryBrowser(const QStringList &startPaths, QWidget *parent, const char *name = "");

    /// A top-level row for the root, under a label, of the device that is there now, or for a
    /// folder of it.
    void addMobileDeviceItem(const QString &path = "Mobiles Gerät");
    void setColumnHidden(int column, bool hidden); ///< the name always stays
    void showFileColumns();                        ///< size, type, last change and attributes

    /// Opens the tree along a path of the PC ("/...") or of the device and selects its end.
    void openPath(const QString &path);
    QtDirectoryBrowserItem *selectedItem() const; ///< may be null
    /// Connects to the device whose files are shown. False when it has gone, and when another was
    /// found since.
    bool connectShownDevice() const;

    // QtDirectoryBrowserCopy.cpp
    /// True when the whole file has arrived; otherwise the target is as it was. With
    /// \a targetIsFolder it goes under its own name into the folder of \a targetItem, or into
    /// \a target without an item. \a quiet shows no message and asks nothing.
    bool copyFile(const QString &source, const QString &target, bool sourceOnDevice,
                  bool targetOnDevice, QtDirectoryBrowserItem *targetItem, bool targetIsFolder,
                  QProgressDialog *progress, bool quiet, bool askOverwrite);
    /// Files that belong together: no target is replaced before all have arrived.
    bool copyFiles(const std::vector<Transfer> &files, QProgressDialog *progress, bool quiet,
                   bool askOverwrite);

    QStringList startPaths() const { return m_startPaths; }
    SizeStyle sizeStyle() const { return m_sizeStyle; }
    FlagStyle flagStyle() const { return m_flagStyle; }
    bool dragDropEnabled() const { return acceptDrops(); }
    bool copyPasteEnabled() const { return m_copyPasteEnabled; }
    bool displaySymlinkTargets() const { return m_displaySymlinkTargets; }
    bool displayDirectoriesOnly() const { return m_displayDirectoriesOnly; }
    const IconProvider &iconProvider() const { return m_iconProvider; }

public slots:
    /// Reads all that has been opened again, from the device that is there now.
    void triggerFilesystemUpdate();
    void setStartPaths(const QStringList &paths); ///< the device's rows go
    void setSizeStyle(QtDirectoryBrowser::SizeStyle style);
    void setFlagStyle(QtDirectoryBrowser::FlagStyle style);
    void setDragDropEnabled(bool on);
    void setCopyPasteEnabled(bool on) { m_copyPasteEnabled = on; }
    void setDisplaySymlinkTargetsEnabled(bool on);
    void setDisplayDirectoriesOnly(bool on) { m_displayDirectoriesOnly = on; } ///< from now on

signals:
    void itemClicked(QtDirectoryBrowserItem *item);
    void itemDoubleClicked(QtDirectoryBrowserItem *item);
    void itemRightClicked(QtDirectoryBrowserItem *item);
    void itemSelected(QtDirectoryBrowserItem *item);

protected:
    // QtDirectoryBrowserDrag.cpp
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    void setupColumns();
    void connectItems();
    void searchDevice();
    void markStale(int column);
    QtDirectoryBrowserItem *rowAt(const QPoint &position) const;

    // QtDirectoryBrowserDrag.cpp
    void showCopyPasteMenu(const QPoint &globalPosition);
    void copyItem();
    void pasteItem();
    void setDropItem(const QModelIndex &row);
    void openFolder();
    void copyInto(QtDirectoryBrowserItem &item, const QList<QUrl> &files);

    QStringList m_startPaths;
    SizeStyle m_sizeStyle = FormattedSize;
    FlagStyle m_flagStyle = WindowsStyle;
    bool m_copyPasteEnabled = true;
    bool m_displaySymlinkTargets = true;
    bool m_displayDirectoriesOnly = false;
    int m_shownDevice = 0; ///< its number
    IconProvider m_iconProvider;
    QMenu *m_columnMenu = nullptr;

    QPoint m_pressPos;
    bool m_headerPressed = false;
    QPersistentModelIndex m_oldCurrent, m_dropItem; ///< of a drag over the view
    QTimer m_autoOpenTimer;
};
