#include "apps/aerolux/GvApplication.h"

#include <QWidget>
#include <clocale>

GvApplication::GvApplication(int &argc, char **argv) : QApplication(argc, argv)
{
    // The toolkit has just set the user's locale; numbers in data files have a decimal point.
    setlocale(LC_NUMERIC, "C");

    connect(&m_media, &DataMediaWatcher::mediumInserted, this, &GvApplication::sigMediumInserted);
    connect(&m_media, &DataMediaWatcher::mediumRemoved, this, &GvApplication::sigMediumRemoved);
}

bool GvApplication::event(QEvent *event)
{
    if (event->type() == QEvent::LanguageChange) {
        for (QWidget *widget : allWidgets()) {
            if (widget->metaObject()->indexOfSlot("languageChange()") >= 0)
                QMetaObject::invokeMethod(widget, "languageChange", Qt::QueuedConnection);
        }
    }
    return QApplication::event(event);
}
