#include "apps/aerolux/GvApplication.h"

#include <clocale>

GvApplication::GvApplication(int &argc, char **argv) : QApplication(argc, argv)
{
    // The toolkit has just set the user's locale; numbers in data files have a decimal point.
    setlocale(LC_NUMERIC, "C");

    connect(&m_media, &DataMediaWatcher::mediumInserted, this, &GvApplication::sigMediumInserted);
    connect(&m_media, &DataMediaWatcher::mediumRemoved, this, &GvApplication::sigMediumRemoved);
}
