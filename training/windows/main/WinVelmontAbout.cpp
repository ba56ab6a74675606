/*
 * Fills the about dialog with the picture, the version and links to the help and the data folder;
 * the main window's help command opens the same document through helpDocument().
 */
#include "training/windows/main/WinVelmontAbout.h"

#include "platform/QtPaths.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/common/LinkLabel.h"

QString WinVelmontAbout::helpDocument()
{
    const QString file = ApplicationProxy::instance()->getHelpFile();
    // "x.chm" is looked for as "x.html" first. A name without a dot is kept whole, since left(-1)
    // returns all of it.
    const QString page = resolvePath(file.left(file.lastIndexOf('.')) + ".html");
    return QFile::exists(page) ? page : resolvePath(file);
}

WinVelmontAbout::WinVelmontAbout(QWidget *parent) : VelmontDialog(parent)
{
    setupUi(this);
    const ApplicationProxy *proxy = ApplicationProxy::instance();
    lbPicture->setPixmap(windowIcon().pixmap(112));
    lbVersion->setText(tr("Version %1").arg(proxy->getModuleVersion()));
    links->layout()->addWidget(new LinkLabel(tr("Hilfe"), helpDocument(), this));
    links->layout()->addWidget(new LinkLabel(tr("Datenordner"), proxy->getDataDir(), this));
}
