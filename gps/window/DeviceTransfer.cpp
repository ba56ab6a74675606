#include "gps/window/DeviceTransfer.h"

#include "platform/EndProcess.h"

#include <QCoreApplication>
#include <QProgressDialog>
#include <QThread>
#include <memory>

namespace {

constexpr int unnoticedMs = 300;  ///< no window flashes up for less
constexpr int farewellMs = 2'000; ///< to leave the device in order when the program ends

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
        disconnect(this, &QProgressDialog::canceled, this, nullptr); // it would close the window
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
    if (!thread->wait(unnoticedMs) && window.exec() == QDialog::Rejected) {
        // Only the end of the program closes the window before the transfer has ended. A call that
        // goes on all the same uses what would be destroyed from here on.
        thread->requestInterruption();
        if (!thread->wait(farewellMs))
            endProcess(0);
        return false;
    }
    thread->wait();
    return !window.isCancelled();
}
