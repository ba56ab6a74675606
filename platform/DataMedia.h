#pragma once

#include <QObject>
#include <QStringList>

/// The folders at which discs and disc images are mounted now, in mount order, without a final
/// "/". AEROLUX_MOUNTS names another mount table than the one of the system.
QStringList mountedDataMedia();
/// Likewise the sticks, cards and devices: what else the desktop has mounted below "/media" or
/// "/run/media".
QStringList mountedRemovableVolumes();

/// Tells when a data medium comes or goes. A medium's number is the place of its folder among all
/// folders seen so far, so that a disc mounted again at the same place has the same number.
class DataMediaWatcher : public QObject
{
    Q_OBJECT

public:
    explicit DataMediaWatcher(QObject *parent = nullptr);

signals:
    void mediumInserted(int number);
    void mediumRemoved(int number);

public slots:
    /// Compares with the media known before. Runs by itself whenever the mounts change.
    void update();

private:
    QStringList m_folders; ///< all seen so far
    QStringList m_mounted;
};
