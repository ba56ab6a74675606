#pragma once

#include "core/GvGUID.h"
#include "core/WindowSettings.h"
#include "gps/devices/GpsDevices.h"
#include "gps/nmea/NMEAGPS.h"
#include "gps/window/GUI_GPS.h"

#include <functional>

class Path;

/// The GPS manager: it brings tracks, routes and waypoints from the chosen kind of device to the
/// map and the selected objects to the device, and follows a receiver's position on the 2D map.
class WinGPS : public GUI_GPS, public WindowSettings
{
    Q_OBJECT

public:
    explicit WinGPS(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    /// Live positions count only inside this box of longitudes and latitudes.
    void setBoundingBox(const BBox2D &box) { m_receiver.setArea(box); }
    Path *recordedLine() const; ///< which live positions extend; null without one

    /// The chosen kind and the settings of all kinds.
    void saveSettings(XML_File &element) const { m_devices.saveSettings(element); }
    bool loadSettings(XML_File &element);
    void writeWindowSettings(XML_File &section) override { saveSettings(section); }
    bool readWindowSettings(XML_File &section) override { return loadSettings(section); }

public slots:
    void slotTypeChanged(int index) override;
    void slotConnectionChanged(int id) override { currentModel().setConnectionType(id); }
    void slotPortChanged(int index) override;
    void slotBaudChanged(int index) override;
    void slotMaxTrackPointsChanged() override;
    void slotMaxRoutePointsChanged() override;

    // From the device; each import is one undo step.
    void slotUpdateTrackInfo() override;
    void slotUpdateRouteInfo() override;
    void slotUpdateWaypointInfo() override;
    void slotLoadAllTracks() override;
    void slotLoadAllRoutes() override;
    void slotLoadAllWaypoints() override;
    void slotLoadTrack() override;
    void slotLoadRoute() override;

    // The selected objects to the device
    void slotExportTrack() override;
    void slotExportRoute() override;
    void slotExportWaypoints() override;

    // The live position
    void slotStartTracking() override;
    void slotEndTracking() override;
    void slotTrackIntervallChanged(int index) override;
    /// Chooses the line that entry \a index stands for, and brings the list of lines up to date.
    void slotTrackPathOpened(int index) override;
    void slotActivateTrackSelection() override; ///< brings the list of lines up to date
    void slotTracking(double longitude, double latitude);

signals:
    /// The list of objects is the same, so what the user has selected and is editing stays.
    void sigPointRecorded();

protected:
    void languageChange() override;

    /// Rows dragged from the object list start the export of the page, or choose the line.
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dropEvent(QDropEvent *event) override;

    GpsDevices m_devices;

private:
    enum class Outcome { Done, Failed, Cancelled };
    enum class NameAnswer { Keep, Replace, Cancel };

    GPSModels &currentModel() const { return m_devices.currentModel(); }
    void listKinds();
    void updateControls();
    /// Off this thread, so \a call touches no widget. When it gives false the user is told why.
    Outcome callDevice(const std::function<bool(GPSModels &)> &call);
    void showNoDevice();
    void showError(const QString &text);

    // WinGPSImport.cpp
    void showCount(QLabel *label, int (GPSModels::*getCount)());
    void showNames(QComboBox *list, QLabel *label, int (GPSModels::*getCount)(),
                   bool (GPSModels::*canGetName)(), QString (GPSModels::*getName)(int),
                   const QString &unnamed);
    void finishImport();
    template <class Record>
    GpsList<Record> loadAll(GpsList<Record> (GPSModels::*load)());
    template <class Record>
    void loadLine(int index, bool (GPSModels::*load)(int, Record &), const QString &name,
                  const QString &whenNoneIsChosen);

    // WinGPSExport.cpp
    bool checkLinesAreSelected();
    bool checkSelection(bool hasSuitable, const QString &whenEmpty, const QString &whenUnsuitable);
    template <class Record>
    bool settleNames(const QString &opening, std::vector<Record> &records);
    NameAnswer askAboutName(const QString &opening, const QString &name);
    bool askAboutLongTracks();
    int maxWaypointNameLength() const;
    bool isMagellan() const;
    void showCancelled();
    void send(const std::function<bool(GPSModels &)> &call, const QString &whenSent);

    // WinGPSTracking.cpp
    void reconfigureReceiver();
    Path *chosenLine() const; ///< null for "-"
    void chooseLine(int index);
    void recordToSelectedLine();

    NMEAGPS m_receiver;
    GvGUID m_chosenLine = 0; ///< 0 for "-"; it may be gone until an undo or redo brings it back
};
