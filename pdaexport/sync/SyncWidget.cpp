/*
 * Sets two file browsers side by side, one for the PC and one for the device, with buttons between
 * them for copying and refreshing. Both copy buttons lead to copySelected(), which takes the file
 * selected on one side and the folder selected on the other. The connection is asked for when the
 * window is shown and again before each copy, and closing the window ends it.
 */
#include "pdaexport/sync/SyncWidget.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "documents/Letters.h"
#include "pdaexport/browser/QtDirectoryBrowser.h"
#include "platform/device/RapiLoader.h"

#include <QBoxLayout>
#include <QMessageBox>
#include <QPushButton>

SyncWidget::SyncWidget()
    : m_pcBrowser(new QtDirectoryBrowser(this, "pcBrowser")),
      m_deviceBrowser(new QtDirectoryBrowser({}, this, "deviceBrowser"))
{
    m_deviceBrowser->addMobileDeviceItem();
    m_deviceBrowser->setDisplaySymlinkTargetsEnabled(false);
    m_deviceBrowser->showFileColumns();
    m_pcBrowser->showFileColumns();

    const std::pair<const char *, void (SyncWidget::*)()> buttons[] = {
        {">>", &SyncWidget::btLeftToRightClicked},
        {"<<", &SyncWidget::btRightToLeftClicked},
        {"Aktualisieren", &SyncWidget::btRefresh}};
    auto *middle = new QVBoxLayout;
    middle->addStretch(4);
    for (const auto &[text, slot] : buttons) {
        // The stretch above is already item 1, so the first button gets no gap before it; the
        // second finds a count of 2 and does.
        if (middle->count() > 1)
            middle->addSpacing(20);
        auto *button = new QPushButton(text);
        connect(button, &QPushButton::clicked, this, slot);
        middle->addWidget(button, 1);
    }
    middle->addStretch(4);

    auto *sides = new QHBoxLayout(this);
    sides->setContentsMargins({});
    sides->setSpacing(5);
    sides->addWidget(m_pcBrowser, 13);
    sides->addLayout(middle, 1);
    sides->addWidget(m_deviceBrowser, 13);
    setMinimumSize(400, 300);
    resize(forLetters(QSize(1220, 480))); // the five columns of both sides
}

bool SyncWidget::connectDevice()
{
    if (m_deviceBrowser->connectShownDevice())
        return true;
    QMessageBox::warning(this, tr("Fehler"),
                         tr("Es konnte keine Verbindung zum PDA hergestellt werden."));
    return false;
}

bool SyncWidget::showIfConnected()
{
    // Both trees are read anew before the connection is tried, so this happens even when the
    // window then stays hidden.
    btRefresh();
    if (!connectDevice())
        return false;
    bringToFront(*this);
    return true;
}

void SyncWidget::openPath(const QString &path, bool deviceSide)
{
    (deviceSide ? m_deviceBrowser : m_pcBrowser)->openPath(path);
}

void SyncWidget::btRefresh()
{
    m_pcBrowser->triggerFilesystemUpdate();
    m_deviceBrowser->triggerFilesystemUpdate();
}

// Without a file selected in the source, or with nothing selected in the target, the click has no
// effect and no message.
void SyncWidget::copySelected(QtDirectoryBrowser &from, QtDirectoryBrowser &to)
{
    const QtDirectoryBrowserItem *file = from.selectedItem();
    if (!file || file->isFolder() || !to.selectedItem())
        return;
    QtDirectoryBrowserItem *folder = to.selectedItem()->folder();
    if (connectDevice()) {
        // The device browser copies in both directions; the two isOnDevice() values tell it which
        // end is the device.
        m_deviceBrowser->copyFile(file->path(), folder->path(), file->isOnDevice(),
                                  folder->isOnDevice(), folder, true, nullptr, false, true);
    }
    // Reached without a connection too: the target folder is then merely read again.
    folder->refresh();
    to.viewport()->update();
}

void SyncWidget::closeEvent(QCloseEvent *)
{
    rapiUninit();
}
