/*
 * Leads the user from the connection check to the start of an export. run() fills the lists, shows
 * the dialog and calls Map2PDA() once slotExport() has accepted the entries. m_mode steers most
 * decisions: whether a device is required, which format is used, and whether the folder browser
 * counts, since Pnd writes to the navigator's own folder. While an export is running, run() and
 * setExportMode() return without doing anything.
 */
#include "pdaexport/dialogs/WinPDA.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/XML_File.h"
#include "documents/Letters.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/GvGeoObject.h"
#include "pdaexport/browser/QtDirectoryBrowser.h"
#include "pdaexport/dialogs/WFramePic.h"
#include "pdaexport/dialogs/WinGamma.h"
#include "platform/FileName.h"
#include "platform/device/RapiLoader.h"

#include <QDir>
#include <QKeyEvent>
#include <QMessageBox>

namespace {

constexpr double largestMap = 1024; ///< MB

void fill(QWidget *frame, QWidget *content)
{
    auto *layout = new QHBoxLayout(frame);
    layout->setContentsMargins({});
    layout->addWidget(content);
}

} // namespace

WinPDA::WinPDA(QWidget *parent, Qt::WindowFlags flags)
    : GUI_PDA(parent, flags),
      m_browser(new QtDirectoryBrowser(QStringList(), hiddenframe, "dirview")),
      m_previewFrame(new WFramePic(prevFrame))
{
    setObjectName("PDADialog");
    m_browser->setDisplayDirectoriesOnly(true);
    m_browser->setCopyPasteEnabled(false);
    fill(hiddenframe, m_browser);
    fill(prevFrame, m_previewFrame);
    sliderTileSize->setMaximum(5000);
    txt_freeText->setFixedWidth(forLetters(150)); // the name of a storage card
    // Takes the names from the form before fillFormatList() clears the box. Each entry also gets
    // its format index as data, since chosenFormat() reads that and not the position. The form
    // must list the formats in the order of MapFormat.
    for (int i = 0; i < formatCount; ++i) {
        m_formatNames << combo_Format->itemText(i);
        combo_Format->setItemData(i, i);
    }
}

WinPDA::~WinPDA() = default;

void WinPDA::setExportMode(int mode)
{
    // The mode is the index into the table below, whose rows must follow the order of Mode.
    if (isExporting() || mode < Pda || mode > Pc)
        return;
    const struct
    {
        QString caption, size, freeMemory;
        int height;
    } modes[] = {
        {tr("PDA-Export"), tr("Größe auf dem PDA bei gewählter Auflösung"),
         tr("Freier Speicher auf dem PDA:"), 550},
        {tr("PND-Export"), tr("Größe auf dem PND bei gewählter Auflösung"),
         tr("Freier Speicher auf dem PND:"), 300},
        {tr("PC-Export"), tr("Größe auf dem PC bei gewählter Auflösung"),
         tr("Freier Speicher auf dem PND:"), 550},
    };
    m_mode = mode;
    setWindowTitle(modes[mode].caption);
    TextLabel7->setText(modes[mode].size);
    textLabel1->setText(modes[mode].freeMemory);
    fillFormatList();
    groupBox1->setHidden(mode == Pnd);
    // Makes the size hint take in the new texts and the hidden or shown group before it is used.
    // The larger value wins per direction: a hint of 800 by 500 against 700 by 550 gives 800 by
    // 550.
    layout()->activate();
    resize(minimumSizeHint().expandedTo({forLetters(778), modes[mode].height}));
}

// Shows in the box when fillFormatList() runs next, from run() or setExportMode(). Other indexes
// are ignored.
void WinPDA::setFormatEnabled(int index, bool offered)
{
    if (index >= 0 && index < formatCount)
        m_isOffered[index] = offered;
}

void WinPDA::saveSettings(XML_File &section)
{
    section.writeString("PDADIR", m_folder.path);
    section.writeInt("EXPORTFORMAT", combo_Format->currentIndex());
}

bool WinPDA::loadSettings(XML_File &section)
{
    combo_Format->setCurrentIndex(section.readInt("EXPORTFORMAT"));
    QString path = section.readString("PDADIR");
    if (path.startsWith("/\\")) // a device path; that of the PC needs its "/"
        path.remove(0, 1);
    // A leading backslash marks a device path: "/\Maps" has become "\Maps" by now and counts as
    // one, "/home/maps" does not.
    m_folder = {path, path.startsWith('\\')};
    return !path.isEmpty();
}

int WinPDA::run(const BBox2D &area, double metresPerPixel, const RawPicture *overview,
                WinGamma *gamma)
{
    // The order matters: during an export no device is searched for and no warning appears.
    if (isExporting() || !connectDevice())
        return 0;
    beginWaitCursor();
    m_initialArea = area;
    m_metresPerPixel = metresPerPixel;
    m_overview = overview;
    m_gamma = gamma;
    fillFormatList();
    fillLineList();
    slotPathSelect(comboPath->itemText(0));
    endWaitCursor();

    // As soon as the browser has its size, so that it scrolls to the folder.
    QTimer::singleShot(0, this, &WinPDA::openLastFolder);
    const bool isAccepted = exec() == Accepted;
    // The overview belongs to the caller and is not kept beyond this call.
    m_overview = nullptr;
    // Remembered after a cancel too, as the starting point for openLastFolder(). In Pnd mode the
    // browser is hidden, so its selection means nothing.
    if (const FilePlace folder = selectedFolder(); !folder.path.isEmpty() && m_mode != Pnd)
        m_folder = folder;
    if (isAccepted) {
        // The position in the box is a power of two: the first entry gives factor 1, the third
        // gives 4. An empty device folder stands for the one selected in the browser.
        Map2PDA(Edit_Name->text(), m_mode == Pnd ? RapiDeviceInfo().navigatorFolder("Maps") : "",
                1 << Combo_Res->currentIndex());
    }
    // Not before Map2PDA(), which may write to the device.
    rapiUninit();
    return isAccepted;
}

/// False when the dialog is of no use.
bool WinPDA::connectDevice()
{
    if (m_mode == Pc || rapiSearch())
        return true;
    QMessageBox::warning(this, tr("Fehler"),
                         m_mode == Pnd
                             ? tr("Es konnte keine Verbindung zum PND hergestellt werden.")
                             : tr("Es konnte keine Verbindung zum PDA hergestellt werden."));
    // Pda goes on after the warning, because a folder of the PC can still be chosen; Pnd has no
    // other target.
    return m_mode == Pda;
}

void WinPDA::fillLineList()
{
    comboPath->clear();
    comboPath->addItem(tr("-- Ganze Karte --"));
    for (const GvGeoObject *object : GeoObjectManager::instance()->getObjects()) {
        if (object->getType() == GvGeoObject::LineObject)
            comboPath->addItem(object->getName());
    }
}

void WinPDA::fillFormatList()
{
    combo_Format->clear();
    for (int i = 0; i < formatCount; ++i) {
        // The data keeps the format index because positions shift: with formats 0 and 2 offered,
        // position 1 holds format 2.
        if (m_isOffered[i])
            combo_Format->addItem(m_formatNames[i], i);
    }
    const int format = m_mode == Pda ? m_defaultFormat : int(MapFormat::Navigator);
    // findData() returns -1 for a format that is not offered; the first entry is taken then.
    combo_Format->setCurrentIndex(std::max(combo_Format->findData(format), 0));
    combo_Format->setEnabled(m_mode == Pda && combo_Format->count() >= 2);
}

MapFormat WinPDA::chosenFormat() const
{
    // Outside Pda the box is not asked: it may show another entry when Navigator is not offered.
    return m_mode == Pda ? MapFormat(combo_Format->currentData().toInt()) : MapFormat::Navigator;
}

FilePlace WinPDA::selectedFolder() const
{
    const QtDirectoryBrowserItem *folder = m_browser->selectedItem();
    return folder ? FilePlace{folder->path(), folder->isOnDevice()} : FilePlace();
}

/// With the volumes that are there now. Above a storage card nothing can lie.
void WinPDA::openLastFolder()
{
    // Drives and device must be in the tree before openPath() can look for the folder there.
    m_browser->setStartPaths(QtDirectoryBrowser::drives());
    m_browser->addMobileDeviceItem();
    m_browser->openPath(m_folder.path);
    const FilePlace last = selectedFolder();
    // On the device, the folder is tested with a sample file name, "map"; no file is created. On
    // the PC it is enough that a folder is selected.
    const bool isPossible =
        last.isOnDevice ? !RapiLoader::instance()->localPath(last.entry("map").path).isEmpty()
                        : !last.path.isEmpty();
    if (!isPossible) {
        // In Pc mode no connection is tried. Otherwise the first storage card is opened, or the
        // root "\" when there is none.
        m_browser->openPath(m_mode == Pc || !rapiInit(false)
                                ? QDir::homePath()
                                : RapiDeviceInfo().storageCards.value(0, "\\"));
    }
}

void WinPDA::slotExport()
{
    const QString name = Edit_Name->text();
    const FilePlace folder = selectedFolder();
    const bool isForDevice = m_mode == Pnd || folder.isOnDevice;
    // Called last in the condition below, so the device is contacted only when the name is valid
    // and the folder lies on it. The first of the map's files is tested on behalf of the rest.
    const auto canTakeMap = [&] {
        const QString file = MapContainer::fileNames(name, chosenFormat()).first();
        return m_browser->connectShownDevice() && folder.entry(file).canBeWritten();
    };
    // The checks run in this order and stop at the first failure, so one click gives one message.
    // Names for the device must pass both tests.
    if (!isPlainFileName(name) || (isForDevice && !isDeviceFileName(name))) {
        refuse(Edit_Name, tr("Bitte geben Sie einen korrekten Bezeichner für\nden Kartenausschnitt "
                             "an, der auch als Dateiname\nakzeptiert wird."));
    } else if (m_mode != Pnd && (folder.path.isEmpty() || (folder.isOnDevice && !canTakeMap()))) {
        refuse(m_browser,
               tr("Bitte wählen Sie einen zulässigen Zielpfad für\ndie Kartendatei aus."));
    } else if (m_estimate > largestMap) {
        // An estimate of exactly 1024 MB still passes.
        refuse(Combo_Res, tr("Kartenausschnitte von mehr als 1024MB Größe können\nvon Orbiscape2Go "
                             "bzw. RangerPND nicht verwaltet werden. Bitte wählen Sie einen "
                             "kleineren Kartenausschnitt."));
    } else {
        // Ends exec() in run(), which then starts the export.
        accept();
    }
}

void WinPDA::refuse(QWidget *field, const QString &reason)
{
    QMessageBox::warning(this, tr("Warnung"), reason);
    field->setFocus();
}

void WinPDA::slotGamma()
{
    // Without an overview the brightness dialog still opens, with empty pictures.
    if (m_gamma)
        m_gamma->run(m_overview);
}

/// Return in the name field starts no export.
void WinPDA::keyPressEvent(QKeyEvent *event)
{
    const bool isReturn = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    // QDialog would press the default button on Return. Other keys, such as Esc, still reach it
    // from the name field.
    if (!isReturn || focusWidget() != Edit_Name)
        GUI_PDA::keyPressEvent(event);
}
