#pragma once

#include "views/EnhWidget.h"

class QLabel;

/// The window of a legend that is a picture. It holds the picture only while it is open.
class WLegend : public EnhWidget
{
    Q_OBJECT

public:
    WLegend(QWidget *parent, const QString &caption, const QString &pictureFile);

    /// Reads the picture anew and shows it. When it can't be read the user is told instead.
    void showLegend();

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    QString m_pictureFile;
    QLabel *m_picture;
};
