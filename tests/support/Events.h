#pragma once

#include <QCoreApplication>

/// Carries out the calls that are queued, and what else is waiting. A turn of the event loop alone
/// is not enough: under a desktop's theme it may serve nothing but the theme's own sources.
inline void deliverEvents()
{
    QCoreApplication::sendPostedEvents();
    QCoreApplication::processEvents();
}
