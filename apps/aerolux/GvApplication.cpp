#include "apps/aerolux/GvApplication.h"

#include "documents/HoldsChanges.h"

#include <QProgressDialog>
#include <QSessionManager>
#include <QWidget>
#include <clocale>

GvApplication::GvApplication(int &argc, char **argv) : QApplication(argc, argv)
{
    // The toolkit has just set the user's locale; numbers in data files have a decimal point.
    setlocale(LC_NUMERIC, "C");

    // The toolkit would close all windows, even if the user then stays.
    setFallbackSessionManagementEnabled(false);
    connect(this, &QGuiApplication::commitDataRequest, this, &GvApplication::slotLogOut);

    connect(&m_media, &DataMediaWatcher::mediumInserted, this, &GvApplication::sigMediumInserted);
    connect(&m_media, &DataMediaWatcher::mediumRemoved, this, &GvApplication::sigMediumRemoved);
}

void GvApplication::slotLogOut(QSessionManager &session)
{
    if (!session.allowsInteraction())
        return;
    std::vector<HoldsChanges *> holders; // other windows, such as tool tips, go while he is asked
    for (QWidget *window : topLevelWidgets()) {
        if (auto *holder = dynamic_cast<HoldsChanges *>(window))
            holders.push_back(holder);
    }
    const bool mayEnd = std::all_of(holders.begin(), holders.end(),
                                    [](HoldsChanges *holder) { return holder->settleChanges(); });
    if (!mayEnd)
        session.cancel();
}

bool GvApplication::event(QEvent *event)
{
    if (event->type() == QEvent::LanguageChange) {
        for (QWidget *widget : allWidgets()) {
            if (widget->metaObject()->indexOfSlot("languageChange()") >= 0)
                QMetaObject::invokeMethod(widget, "languageChange", Qt::QueuedConnection);
        }
    }
    if (event->type() == QEvent::Quit) { // all is settled; the toolkit would close the windows
        for (QWidget *widget : topLevelWidgets()) {
            if (auto *progress = qobject_cast<QProgressDialog *>(widget))
                progress->cancel(); // that work goes on until it returns to the event loop
        }
        quit();
        return true;
    }
    return QApplication::event(event);
}
