#include "gps/window/DeviceTransfer.h"

#include <QCoreApplication>
#include <QProgressDialog>
#include <QThread>
#include <memory>

namespace {

constexpr int unnoticedMs = 300; ///< no window flashes up for less

/// Stays until the transfer has ended, also after the user has cancelled.
class TransferWindow : public QProgressDialog
{
    Q_DECLARE_TR_FUNCTIONS(TransferWindow)

public:
    TransferWindow(QThread &transfer, QWidget *parent)
        : QProgressDialog(tr("Die Daten werden übertragen..."), tr("Abbrechen"), 0, 0, parent),
          m_transfer(transfer)
    {
        setWindowTitle(tr("GPS"));
        setMinimumWidth(320);
        disconnect(this, &QProgressDialog::canceled, this, &QProgressDialog::cancel);
        connect(this, &QProgressDialog::canceled, this, &TransferWindow::reject);
        connect(&transfer, &QThread::finished, this, &QDialog::accept);
    }

    void reject() override
    {
        m_isCancelled = true;
        m_transfer.requestInterruption();
        setLabelText(tr("Die Übertragung wird abgebrochen..."));
    }
    bool isCancelled() const { return m_isCancelled; }

private:
    QThread &m_transfer;
    bool m_isCancelled = false;
};

} // namespace

bool runTransfer(const std::function<void()> &transfer, QWidget *parent)
{
    const std::unique_ptr<QThread> thread(QThread::create(transfer));
    TransferWindow window(*thread, parent);
    thread->start();
    if (!thread->wait(unnoticedMs))
        window.exec();
    thread->wait();
    return !window.isCancelled();
}
