#pragma once

#include "HalcyonGui/pages/GUI_PicPOI.h"

/// The edit page of a picture point: a picture file on a sign, in both views.
class WinPicPOI : public GUI_PicPOI
{
    Q_OBJECT

public:
    using GUI_PicPOI::GUI_PicPOI;

    /// Tells the user when the file can't be read. A null name does nothing.
    void setPicture(const QString &fileName);

protected slots:
    void slotPicPushButton() override;
    void slotPictureChanged() override { setPicture(picLineEdit->text()); }
    void slotPicPointSize2DChanged(int percent) override;
    void slotPicPointSize3DChanged(int percent) override;

protected:
    bool holdsTyping(const QWidget *field) const override;
    void fillAppearanceTab() override;
    QString linkToOpen() const override; ///< the picture when there is no link
    QWidget *firstField() const override { return picLineEdit; }

private:
    QString pictureFile() const;

    QString m_pictureFolder = QDir::currentPath();
};
