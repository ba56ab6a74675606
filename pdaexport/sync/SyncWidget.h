#pragma once

#include <QWidget>

class QtDirectoryBrowser;

/// The files of the PC and of the device side by side, and buttons that copy one across. A window
/// of its own.
class SyncWidget : public QWidget
{
    Q_OBJECT

public:
    SyncWidget();

    bool showIfConnected(); ///< otherwise the user is told
    void openPath(const QString &path, bool deviceSide);

public slots:
    void btLeftToRightClicked() { copySelected(*m_pcBrowser, *m_deviceBrowser); }
    void btRightToLeftClicked() { copySelected(*m_deviceBrowser, *m_pcBrowser); }
    void btRefresh();

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    bool connectDevice();
    void copySelected(QtDirectoryBrowser &from, QtDirectoryBrowser &to);

    QtDirectoryBrowser *m_pcBrowser, *m_deviceBrowser;
};
