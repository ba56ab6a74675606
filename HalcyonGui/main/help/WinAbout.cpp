/*
 * Fills the about box with the texts of the installation. The constructor sets up colours and
 * mouse handling once; showAbout() sets title and labels anew at each call, so they follow the
 * present edition and language.
 */
#include "HalcyonGui/main/help/WinAbout.h"

#include "core/ConfigManager.h"
#include "core/VersionControl.h"

WinAbout::WinAbout(QWidget *parent) : GUI_About(parent)
{
    QPalette colours = palette();
    colours.setColor(QPalette::Window, QColor(212, 208, 200));
    // Only the scroll view gets this palette; the rest of the dialog keeps its colours.
    installedProductsScrollView->setPalette(colours);
    // Labels with rich text would keep the clicks for links.
    for (QLabel *label : {orbiscapeLabel, dataLabel, InstalledProductsLabel})
        label->setTextInteractionFlags(Qt::NoTextInteraction);
}

void WinAbout::showAbout()
{
    const VersionControl &installation = *VersionControl::instance();
    setWindowTitle(tr("Über ") + installation.getDataMediumName());
    // Edition 6 has its texts here, with just the version number filled in. The other editions get
    // theirs from VersionControl.
    if (installation.getEdition() == 6) {
        orbiscapeLabel->setText("<b>R-Nav 7 " + installation.getVersionText() + "</b><br/>"
                                + tr("Ein Produkt der Kestrel Data Service GmbH<br/>"
                                     "Internet: www.kestrel.example<br/>"
                                     "E-Mail: info@kestrel.example"));
        dataLabel->setText(tr("<b>Softwareentwicklung: </b>Orbiscape GmbH<br/>"
                              "<b>Luftbilder und Vektordaten: </b>Kestrel Data Service GmbH"));
    } else {
        orbiscapeLabel->setText(installation.getAboutText());
        dataLabel->setText(installation.getDataCopyrightText());
    }
    InstalledProductsLabel->setText(
        installation.getInstalledProductsText(ConfigManager::instance()->language));
    // show() does nothing for a box that is already open, so raise() brings it to the front.
    show();
    raise();
}
