#pragma once

#include "ui_GUI_GPS.h"

#include <QButtonGroup>
#include <QWidget>

/// The form of the GPS manager: the kind of device, and pages for its tracks, routes, waypoints,
/// live position and connection.
class GUI_GPS : public QWidget, protected Ui::GUI_GPS
{
    Q_OBJECT

public:
    explicit GUI_GPS(QWidget *parent = nullptr, Qt::WindowFlags flags = {}) : QWidget(parent, flags)
    {
        setupUi(this);
        connectionButtons.addButton(radio_AutoConnect, 0);
        connectionButtons.addButton(radio_USBConnect, 1);
        connectionButtons.addButton(radio_SerialConnect, 2);
        connect(&connectionButtons, &QButtonGroup::idClicked, this,
                &GUI_GPS::slotConnectionChanged);
    }

public slots:
    virtual void slotUpdateTrackInfo() = 0;
    virtual void slotLoadAllTracks() = 0;
    virtual void slotLoadTrack() = 0;
    virtual void slotExportTrack() = 0;
    virtual void slotUpdateRouteInfo() = 0;
    virtual void slotLoadAllRoutes() = 0;
    virtual void slotLoadRoute() = 0;
    virtual void slotExportRoute() = 0;
    virtual void slotTypeChanged(int index) = 0;
    virtual void slotUpdateWaypointInfo() = 0;
    virtual void slotLoadAllWaypoints() = 0;
    virtual void slotExportWaypoints() = 0;
    virtual void slotStartTracking() = 0;
    virtual void slotEndTracking() = 0;
    virtual void slotTrackIntervallChanged(int index) = 0;
    virtual void slotConnectionChanged(int id) = 0;
    virtual void slotPortChanged(int index) = 0;
    virtual void slotBaudChanged(int index) = 0;
    virtual void slotMaxTrackPointsChanged() = 0;
    virtual void slotMaxRoutePointsChanged() = 0;
    virtual void slotTrackPathOpened(int index) = 0;
    virtual void slotActivateTrackSelection() = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }

protected:
    QButtonGroup connectionButtons; ///< the radio buttons of group_Connection
};
