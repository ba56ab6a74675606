#pragma once

#include "HalcyonGui/main/update/GUI_Updater.h"
#include "HalcyonGui/main/update/UpdateList.h"
#include "HalcyonGui/main/update/UpdateSource.h"

#include <QNetworkAccessManager>
#include <memory>

class QProgressDialog;
class SafeFile;

/// The dialog that lists the updates which are not installed yet and downloads the chosen one. It
/// runs nothing itself, and asks no server before checkForUpdates().
class Updater : public GUI_Updater
{
    Q_OBJECT

public:
    explicit Updater(const UpdateSource &source, QWidget *parent = nullptr);
    ~Updater() override;

    /// Asks for the list; exec() follows. The dialog is disabled until the list has come, and
    /// closes with a message when there is nothing to choose.
    void checkForUpdates();

    /// The downloaded file once its signature has verified; empty when there is nothing to install.
    QString installerPath;

public slots:
    void slotUpdateSelected(QListWidgetItem *item) override;
    void slotLinkClicked() override;
    void slotCloseClicked() override { reject(); }
    void slotInstallClicked() override;
    void done(int result) override;

private:
    using Answer = void (Updater::*)(QNetworkReply &reply);

    void request(const QUrl &url, Answer answer);
    void requestSmall(const QUrl &url, Answer answer);
    void dropTransfer();
    void takeList(QNetworkReply &reply);
    void takeDownload(QNetworkReply &reply);
    void takeSignature(QNetworkReply &reply);
    void showProgress();
    void failDownload();
    void failToStore();
    void endWith(bool isError, const QString &caption, const QString &text);

    const UpdateSource m_source;
    QNetworkAccessManager m_network;
    QNetworkReply *m_reply = nullptr;   ///< the one request in flight
    std::vector<UpdateEntry> m_updates; ///< one for each row of the list
    UpdateEntry m_selected;
    std::unique_ptr<SafeFile> m_download;
    QProgressDialog *m_progress = nullptr;
};
