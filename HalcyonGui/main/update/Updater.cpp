#include "HalcyonGui/main/update/Updater.h"

#include "core/OpenWithProgram.h"
#include "documents/Letters.h"
#include "platform/SafeFile.h"
#include "platform/ScreenPlace.h"

#include <QDir>
#include <QMessageBox>
#include <QNetworkReply>
#include <QProgressBar>
#include <QProgressDialog>

namespace {

constexpr qint64 maxListBytes = 1 << 20;
constexpr qint64 minUpdateBytes = 50000;
constexpr int maxSilence = 30000; ///< milliseconds

int statusOf(const QNetworkReply &reply)
{
    return reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
}

bool isComplete(const QNetworkReply &reply)
{
    return reply.error() == QNetworkReply::NoError && statusOf(reply) == 200;
}

} // namespace

Updater::Updater(const UpdateSource &source, QWidget *parent)
    : GUI_Updater(parent), m_source(source)
{
    setModal(true);
    setEnabled(false);
    m_network.setRedirectPolicy(QNetworkRequest::NoLessSafeRedirectPolicy);
    m_network.setTransferTimeout(maxSilence);
}

Updater::~Updater()
{
    dropTransfer();
}

// Requests

void Updater::request(const QUrl &url, Answer answer)
{
    m_reply = m_network.get(QNetworkRequest(url));
    connect(m_reply, &QNetworkReply::finished, this, [this, answer] {
        QNetworkReply *reply = std::exchange(m_reply, nullptr);
        reply->deleteLater();
        (this->*answer)(*reply);
    });
}

/// The answer is held in memory: an endless one is broken off.
void Updater::requestSmall(const QUrl &url, Answer answer)
{
    request(url, answer);
    connect(m_reply, &QNetworkReply::readyRead, this, [reply = m_reply] {
        if (reply->bytesAvailable() > maxListBytes)
            QMetaObject::invokeMethod(reply, &QNetworkReply::abort, Qt::QueuedConnection);
    });
}

/// No answer comes any more, and a file that was begun goes.
void Updater::dropTransfer()
{
    if (QNetworkReply *reply = std::exchange(m_reply, nullptr)) {
        reply->disconnect(this);
        reply->abort();
        reply->deleteLater();
    }
    if (QProgressDialog *progress = std::exchange(m_progress, nullptr)) {
        progress->disconnect(this);
        progress->hide();
        progress->deleteLater();
    }
    m_download.reset();
}

void Updater::done(int result)
{
    dropTransfer();
    GUI_Updater::done(result);
}

void Updater::endWith(bool isError, const QString &caption, const QString &text)
{
    dropTransfer();
    if (isError)
        QMessageBox::critical(this, caption, text);
    else
        QMessageBox::information(this, caption, text);
    reject();
}

// The list

void Updater::checkForUpdates()
{
    dropTransfer();
    setEnabled(false);
    lbUpdates->clear();
    m_updates.clear();
    slotUpdateSelected(nullptr);
    requestSmall(m_source.list, &Updater::takeList);
}

void Updater::takeList(QNetworkReply &reply)
{
    setEnabled(true);
    const bool isErrorPage = statusOf(reply) >= 400;
    if (!isErrorPage && (!isComplete(reply) || reply.bytesAvailable() > maxListBytes)) {
        return endWith(true, tr("Fehler"),
                       tr("Es konnten keine Updates ermittelt werden. Überprüfen Sie Ihre "
                          "Internetverbindung!"));
    }

    const std::vector<InstalledUpdate> installed = readLocalUpdates(m_source.localList);
    const QByteArray list = isErrorPage ? QByteArray() : reply.readAll();
    for (const UpdateEntry &update : parseUpdateList(list, m_source.productName)) {
        if (isCovered(update, installed))
            continue;
        m_updates.push_back(update);
        lbUpdates->addItem(update.name);
    }
    if (m_updates.empty())
        endWith(false, tr("Updates"), tr("Keine Verfügbaren Updates!"));
}

void Updater::slotUpdateSelected(QListWidgetItem *item)
{
    m_selected = item ? m_updates[std::size_t(lbUpdates->row(item))] : UpdateEntry();
    tlName->setText(m_selected.name);
    tlDescription->setText(m_selected.description);
    tlVersion->setText(item ? m_selected.versionText() : QString());
    tlFileName->setText(m_selected.fileName());
    tlSize->setText(m_selected.size);
    pbInstall->setEnabled(item);

    // The window grows with a long description, as far as there is room.
    groupBox2->layout()->activate();
    layout()->activate();
    const int wide = std::max(width(), forLetters(minimumWidth()));
    const int high =
        std::max(layout()->minimumHeightForWidth(wide), layout()->minimumSize().height());
    const QRect place = fitToScreen({geometry().topLeft(), size().expandedTo({wide, high})});
    if (isVisible())
        setGeometry(place);
    else
        resize(place.size()); // a place would count as chosen: it opens over its parent
}

void Updater::slotLinkClicked()
{
    const QString scheme = QUrl(m_selected.link).scheme();
    if (scheme == "http" || scheme == "https")
        openWithAssociatedProgram(m_selected.link);
}

// The download

void Updater::slotInstallClicked()
{
    installerPath.clear(); // its file may be replaced now
    if (!m_selected.hasPlainFileName())
        return failDownload();
    const QString target = m_source.downloadFolder + '/' + m_selected.fileName();
    m_download = std::make_unique<SafeFile>(target);
    if (!QDir().mkpath(m_source.downloadFolder) || !m_download->open())
        return failToStore();

    request(m_source.urlOf(m_selected.file), &Updater::takeDownload);
    connect(m_reply, &QNetworkReply::readyRead, this,
            [this] { m_download->write(m_reply->readAll()); });
    showProgress();
}

void Updater::showProgress()
{
    m_progress = new QProgressDialog(this);
    m_progress->setWindowTitle(windowTitle());
    m_progress->findChild<QLabel *>()->setTextFormat(Qt::PlainText); // the name is the server's
    m_progress->setLabelText(tr("Lade ") + m_selected.fileName() + tr(" herunter..."));
    // A bar of our own: the dialog's setValue() would run the event loop inside a network signal.
    auto *bar = new QProgressBar;
    bar->setRange(0, 0);
    m_progress->setBar(bar);
    connect(m_reply, &QNetworkReply::downloadProgress, bar, [bar](qint64 done, qint64 total) {
        bar->setMaximum(total > 0 ? 100 : 0);
        bar->setValue(total > 0 ? int(100 * done / total) : 0);
    });
    connect(m_progress, &QProgressDialog::canceled, this, &Updater::failDownload);
    connect(m_progress, &QDialog::rejected, this, &Updater::failDownload);
    m_progress->setModal(true);
    m_progress->show();
}

void Updater::failDownload()
{
    endWith(true, tr("Fehler"),
            tr("Das Update konnte nicht heruntergeladen werden. Überprüfen Sie Ihre "
               "Internetverbindung!"));
}

void Updater::failToStore()
{
    endWith(true, tr("Fehler"), m_download->fileName() + tr(" konnte nicht geschrieben werden."));
}

void Updater::takeDownload(QNetworkReply &reply)
{
    if (!m_download->sync())
        return failToStore();
    if (!isComplete(reply) || m_download->pos() < minUpdateBytes)
        return failDownload();
    if (!m_source.publicKey.isEmpty())
        return requestSmall(m_source.urlOf(m_selected.file + ".sig"), &Updater::takeSignature);
    if (!m_download->commit())
        return failDownload();

    endWith(false, tr("Update"),
            tr("Das Update wurde heruntergeladen. Es wird nicht gestartet, weil kein Schlüssel zum "
               "Prüfen seiner Signatur eingerichtet ist. Sie finden es im Ordner\n%1")
                .arg(m_source.downloadFolder));
    openWithAssociatedProgram(m_source.downloadFolder);
}

void Updater::takeSignature(QNetworkReply &reply)
{
    const QString target = m_download->fileName();
    if (statusOf(reply) == 0 || !m_download->commit())
        return failDownload();
    if (!isComplete(reply) || !m_source.isSigned(target, reply.readAll())) {
        QFile::remove(target);
        return endWith(true, tr("Fehler"),
                       tr("Das Update trägt keine gültige Signatur und wurde verworfen."));
    }
    installerPath = target;
    endWith(false, tr("Update"),
            tr("Update wurde heruntergeladen. Das Interaktive Landfolio wird nun Beendet und das "
               "Update Installiert."));
}
