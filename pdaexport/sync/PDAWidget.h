#pragma once

#include <QWidget>

class QtDirectoryBrowser;
class QtDirectoryBrowserItem;

/// The tracks on the navigation device, of which a double click picks one. A window of its own.
class PDAWidget : public QWidget
{
    Q_OBJECT

public:
    PDAWidget();

    bool showIfConnected(); ///< otherwise the user is told

public slots:
    void btRefresh();
    void slotItemDoubleClicked(QtDirectoryBrowserItem *item);

signals:
    void sigFileSelected(QString *path); ///< of a GPX file on the device; valid during the call

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    QtDirectoryBrowser *m_deviceBrowser;
};
