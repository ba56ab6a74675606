#pragma once

#include "platform/DataMedia.h"

#include <QApplication>

/// The application object of the map program. It tells when a data medium came or went, and
/// calls the slot `languageChange` of every form when a translation is installed or removed.
class GvApplication : public QApplication
{
    Q_OBJECT

public:
    GvApplication(int &argc, char **argv);

signals:
    void sigMediumRemoved(int drive);
    void sigMediumInserted(int drive);

private slots:
    /// The desktop is about to log the user out, which he or another program may still call off:
    /// all stays open.
    void slotLogOut(QSessionManager &session);

protected:
    bool event(QEvent *event) override;

private:
    DataMediaWatcher m_media;
};
