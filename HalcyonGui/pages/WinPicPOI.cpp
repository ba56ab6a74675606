#include "HalcyonGui/pages/WinPicPOI.h"

#include "documents/FileDialogs.h"
#include "geoobjects/model/POI.h"

#include <QFileInfo>
#include <QMessageBox>

void WinPicPOI::fillAppearanceTab()
{
    PointPage::fillAppearanceTab();
    showText(picLineEdit, pictureFile());
    showSize(picPointSize2DSlider, Which::Only2D);
    showSize(picPointSize3DSlider, Which::Only3D);
}

bool WinPicPOI::holdsTyping(const QWidget *field) const
{
    return (field == picLineEdit && picLineEdit->text() != pictureFile())
           || PointPage::holdsTyping(field);
}

QString WinPicPOI::pictureFile() const
{
    return point()->getPictureFile(shownSign());
}

void WinPicPOI::slotPicPushButton()
{
    if (point()) {
        setPicture(askForFileToOpen(this, tr("Wähle ein Bild"), m_pictureFolder,
                                    tr("Images (*.png *.bmp *.jpg *.tiff *.tif)")));
    }
}

void WinPicPOI::setPicture(const QString &fileName)
{
    if (!point() || fileName.isNull())
        return;
    const bool isNew = fileName != pictureFile();
    const bool isStored = isNew && point()->changePictureFile(changedSigns(), fileName);
    showText(picLineEdit, pictureFile()); // before the message: it takes the focus from the field
    if (isStored) {
        endUndoStep();
        m_pictureFolder = QFileInfo(fileName).path();
        emit sigUpdate();
    } else if (isNew) {
        QMessageBox::warning(this, tr("Fehler"), tr("Datei kann nicht gelesen werden."));
    }
}

QString WinPicPOI::linkToOpen() const
{
    const QString link = PointPage::linkToOpen();
    return link.trimmed().isEmpty() ? pictureFile() : link;
}

void WinPicPOI::slotPicPointSize2DChanged(int percent)
{
    changeSize(Which::Only2D, percent);
}

void WinPicPOI::slotPicPointSize3DChanged(int percent)
{
    changeSize(Which::Only3D, percent);
}
