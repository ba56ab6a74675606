// The main window's commands for help, web pages, the partner's programs and updates.
#include "HalcyonGui/main/WinHalcyon.h"

#include "HalcyonGui/main/help/HelpFiles.h"
#include "HalcyonGui/main/help/WLegend.h"
#include "HalcyonGui/main/help/WinAbout.h"
#include "HalcyonGui/main/update/Updater.h"
#include "core/Messages.h"
#include "core/OpenWithProgram.h"
#include "core/VersionControl.h"
#include "platform/InstallValues.h"

#include <QDir>

namespace {

// Shows help files, web pages, the legend and the about window, starts the partner's programs and
// runs the updater. The small windows are made at first use and kept. An update takes two steps:
// slotAutomaticUpdate() leaves an installer path in m_updater and ends the application, and
// startDownloadedUpdate() starts that installer, so m_updater must live until then.
constexpr char tourPortalPage[] = "https://www.tourenportal.example/";
constexpr char downloadPage[] = "https://www.orbiscape.example/karten/download.html";
constexpr char partnerPage[] = "https://www.kestrel.example/";

/// Tells the user when the program is not there.
bool startPartnerProgram(const QString &path, const QStringList &arguments = {})
{
    // A path built on an unknown folder stays relative and is not tried: with no CommonFilesDir
    // value the user gets the message instead.
    if (QDir::isAbsolutePath(path) && startProgram(path, arguments))
        return true;
    // Names only the last part of the path, such as "Update.exe".
    tellUser(
        WinHalcyon::tr("Fehler"),
        WinHalcyon::tr("Das Programm \"%1\" ist nicht installiert.").arg(path.section('/', -1)));
    return false;
}

} // namespace

void WinHalcyon::slotHelp()
{
    showHelp(localizedHelpFile(VersionControl::instance()->getHelpFile()));
}

void WinHalcyon::slotHelpProduct()
{
    showHelp(localizedHelpFile(VersionControl::instance()->getProductHelpFile()));
}

void WinHalcyon::slotLegend()
{
    const VersionControl &installation = *VersionControl::instance();
    const QString &entry = installation.getLegendFile();
    // Three cases: a legend that is no help file gets its own window, a help file without an entry
    // falls back to "legend.hlp", and a named one is localized unless it is language neutral.
    if (!installation.isLegendHelpFile()) {
        if (!m_legend)
            m_legend = new WLegend(this, tr("Legende"), entry);
        m_legend->showLegend();
    } else if (entry.isEmpty()) {
        showHelp("legend.hlp");
    } else {
        showHelp(installation.isLegendLanguageNeutral() ? entry : localizedHelpFile(entry));
    }
}

void WinHalcyon::slotAbout()
{
    if (!m_about)
        m_about = new WinAbout(this);
    m_about->showAbout();
}

void WinHalcyon::slotTourenportal()
{
    openWithAssociatedProgram(tourPortalPage);
}

void WinHalcyon::slotDownload()
{
    openWithAssociatedProgram(downloadPage);
}

void WinHalcyon::slotKestrelInternet()
{
    openWithAssociatedProgram(partnerPage);
}

void WinHalcyon::slotRNAVFAQ()
{
    const QString commonFiles = InstallValues::installed().text("SOFTWARE", "CommonFilesDir");
    startPartnerProgram(QDir(commonFiles).filePath("Kestrel/helpdesk"),
                        {"-v", "", "-did", "", "-c", QDir::current().filePath("helpdesk.cfg")});
}

void WinHalcyon::slotUpdateRNAV()
{
    // After a failed start the window stays open.
    if (startPartnerProgram(QDir::current().filePath("Update.exe")))
        close();
}

void WinHalcyon::slotAutomaticUpdate()
{
    // offerCommands() withdraws the menu entry in this case, too.
    if (VersionControl::instance()->getUpdateListPath().isEmpty())
        return;
    if (!m_updater)
        m_updater = new Updater(UpdateSource::ofInstallation(), this);
    m_updater->checkForUpdates();
    m_updater->exec();
    if (!m_updater->installerPath.isEmpty())
        exitApplication();
}

void WinHalcyon::startDownloadedUpdate()
{
    // Does nothing when no updater was made or it holds no installer path.
    if (m_updater && !m_updater->installerPath.isEmpty())
        startInstaller(m_updater->installerPath);
}
