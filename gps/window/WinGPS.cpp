#include "gps/window/WinGPS.h"

#include "core/VersionControl.h"
#include "documents/PlainMessage.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/undo/UndoStack.h"
#include "gps/window/DeviceTransfer.h"

namespace {

int readMaximum(const QLineEdit *field)
{
    return std::max(0, field->text().toInt());
}

} // namespace

WinGPS::WinGPS(QWidget *parent, Qt::WindowFlags flags)
    : GUI_GPS(parent, flags), m_devices(VersionControl::instance()->getEdition())
{
    listKinds();
    combo_TrackingPath->addItem("-");
    if (!GpsDevices::hasLiveTracking(VersionControl::instance()->getEdition()))
        tabwidget->removeTab(tabwidget->indexOf(TabPage_4));

    connect(&m_receiver, &NMEAGPS::sigFlyToCoordinates, this, &WinGPS::slotTracking);
    for (const auto chosen :
         {qOverload<int>(&QComboBox::currentIndexChanged), qOverload<int>(&QComboBox::activated)})
        connect(combo_TrackingPath, chosen, this, &WinGPS::chooseLine);
    const GeoObjectManager *registry = GeoObjectManager::instance();
    connect(registry, &GeoObjectManager::sigObjectListChanged, this,
            &WinGPS::slotActivateTrackSelection);
    connect(registry, &GeoObjectManager::sigUndoOccured, this, &WinGPS::slotActivateTrackSelection);
    if (const QtUndoStack *steps = UndoStack::instance()) {
        connect(steps, &QtUndoStack::indexChanged, this, [this, steps] {
            if (steps->count() == 0)
                slotActivateTrackSelection();
        });
    }
    WinGPS::slotTypeChanged(0);
}

/// In place of the form's entries, which stand in another order.
void WinGPS::listKinds()
{
    combo_GPSType->clear();
    for (const GpsDevices::Kind &kind : m_devices.kinds)
        combo_GPSType->addItem(tr(kind.label));
    combo_GPSType->setCurrentIndex(m_devices.current);
}

void WinGPS::languageChange()
{
    GUI_GPS::languageChange();
    listKinds();
}

bool WinGPS::loadSettings(XML_File &element)
{
    const bool isRead = m_devices.loadSettings(element);
    slotTypeChanged(m_devices.current);
    return isRead;
}

void WinGPS::slotTypeChanged(int index)
{
    m_devices.current = index;
    const GPSModels &model = currentModel();
    combo_GPSType->setCurrentIndex(index);
    combo_ChooseTrack->clear();
    combo_LoadRoute->clear();

    combo_SerialPort->setCurrentIndex(std::max(model.getPort(), 0) - 1);
    combo_SerialBaud->setCurrentIndex(
        std::max(0, combo_SerialBaud->findText(QString::number(model.getBaud()))));
    if (QAbstractButton *connection = connectionButtons.button(model.getConnectionType()))
        connection->setChecked(true);
    edit_MaxTrackPoint->setText(QString::number(model.getMaxTrackPoints()));
    edit_MaxRoutePoint->setText(QString::number(model.getMaxRoutePoints()));
    updateControls();
}

void WinGPS::updateControls()
{
    GPSModels &model = currentModel();
    const std::pair<QWidget *, bool> pages[] = {
        {TabPage, model.supportsTracks()},
        {TabPage_2, model.supportsRoutes()},
        {TabPage_3, model.supportsWaypoints()},
        {TabPage_4, model.supportsOnlineGps()},
    };
    for (const auto &[page, isEnabled] : pages)
        tabwidget->setTabEnabled(tabwidget->indexOf(page), isEnabled);

    const std::pair<QWidget *, bool> controls[] = {
        {group_TrackInfo, model.canGetTrackCount()},
        {group_RouteInfo, model.canGetRouteCount()},
        {group_WaypointInfo, model.canGetWaypointCount()},
        {combo_ChooseTrack, model.canLoadTrack()},
        {combo_LoadRoute, model.canLoadRoute()},
        {button_LoadTrack, combo_ChooseTrack->count() > 0},
        {button_LoadRoute, combo_LoadRoute->count() > 0},
        {button_ExportTracks, model.canSendTracks()},
        {button_ExportRoute, model.canSendRoutes()},
        {button_ExportWaypoints, model.canSendWaypoints()},
        {radio_AutoConnect, model.canSearchOnPorts()},
        {radio_USBConnect, model.supportsUsb()},
        {radio_SerialConnect, model.supportsSerial()},
        {frameSerial, model.supportsSerial()},
        {button_StartTracking, !m_receiver.isRunning()},
        {button_EndTracking, m_receiver.isRunning()},
    };
    for (const auto &[control, isEnabled] : controls)
        control->setEnabled(isEnabled);
}

void WinGPS::slotPortChanged(int index)
{
    currentModel().setPort(index + 1);
    reconfigureReceiver();
}

void WinGPS::slotBaudChanged(int)
{
    currentModel().setBaud(combo_SerialBaud->currentText().toInt());
    reconfigureReceiver();
}

void WinGPS::slotMaxTrackPointsChanged()
{
    currentModel().setMaxTrackPoints(readMaximum(edit_MaxTrackPoint));
}

void WinGPS::slotMaxRoutePointsChanged()
{
    currentModel().setMaxRoutePoints(readMaximum(edit_MaxRoutePoint));
}

WinGPS::Outcome WinGPS::callDevice(const std::function<bool(GPSModels &)> &call)
{
    GPSModels &model = currentModel();
    model.takeLastError();
    bool isDone = false;
    if (!runTransfer([&] { isDone = call(model); }, this)) {
        model.takeLastError();
        return Outcome::Cancelled;
    }
    if (isDone)
        return Outcome::Done;
    const QString reason = model.takeLastError();
    reason.isEmpty() ? showNoDevice() : showError(reason);
    return Outcome::Failed;
}

void WinGPS::showNoDevice()
{
    showError(tr("Kein GPS gefunden.") + currentModel().portAdvice());
}

void WinGPS::showError(const QString &text)
{
    showPlainMessage(QMessageBox::Warning, tr("Fehler"), text, this);
}
