/*
 * Shows a file browser for the device in a window of its own and holds the device connection while
 * it is open. The browser stays empty until showIfConnected() finds a device, because the
 * constructor asks for none. From then on a double click passes through slotItemDoubleClicked() to
 * sigFileSelected(), and closeEvent() ends the connection.
 */
#include "pdaexport/sync/PDAWidget.h"

#include "core/VersionControl.h"
#include "documents/Letters.h"
#include "pdaexport/browser/QtDirectoryBrowser.h"
#include "platform/device/RapiLoader.h"

#include <QMessageBox>
#include <QVBoxLayout>

PDAWidget::PDAWidget() : m_deviceBrowser(new QtDirectoryBrowser({}, this, "deviceBrowser"))
{
    m_deviceBrowser->setDisplaySymlinkTargetsEnabled(false);
    m_deviceBrowser->setDragDropEnabled(false);
    m_deviceBrowser->setCopyPasteEnabled(false);
    m_deviceBrowser->showFileColumns();
    connect(m_deviceBrowser, &QtDirectoryBrowser::itemDoubleClicked, this,
            &PDAWidget::slotItemDoubleClicked);

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(m_deviceBrowser);
    setMinimumSize(400, 300);
    resize(forLetters(QSize(560, 480)));
}

bool PDAWidget::showIfConnected()
{
    // Fills the tree on the first call that finds a device. Later calls see its item and keep the
    // tree as it is.
    if (m_deviceBrowser->topLevelItemCount() == 0 && rapiSearch()) {
        const QString tracks = RapiDeviceInfo().navigatorFolder("Tracks");
        m_deviceBrowser->addMobileDeviceItem(tracks);
        m_deviceBrowser->openPath(tracks);
    }
    if (rapiInit(true)) {
        show();
        return true;
    }
    QMessageBox::warning(this, tr("Fehler"),
                         VersionControl::instance()->getEdition() == 7
                             ? tr("Es konnte keine Verbindung zum PND hergestellt werden.")
                             : tr("Es konnte keine Verbindung zum PDA hergestellt werden."));
    return false;
}

void PDAWidget::btRefresh()
{
    m_deviceBrowser->triggerFilesystemUpdate();
}

void PDAWidget::slotItemDoubleClicked(QtDirectoryBrowserItem *item)
{
    // Folders and files of the PC are passed over, as is a null item.
    if (!item || item->kind() != QtDirectoryBrowserItem::RapiFile)
        return;
    // The signal carries a pointer to this local string, so a receiver needs a direct connection,
    // not a queued one.
    QString path = item->path();
    if (path.endsWith(".gpx", Qt::CaseInsensitive))
        emit sigFileSelected(&path);
}

void PDAWidget::closeEvent(QCloseEvent *)
{
    rapiUninit();
}
