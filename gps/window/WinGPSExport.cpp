// From the map to the device.
#include "gps/window/WinGPS.h"

#include "HalcyonGui/objects/ObjectDrag.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"
#include "gps/devices/GPSMagellan.h"
#include "gps/devices/TransferNames.h"
#include "gps/window/MapRecords.h"

#include <QDropEvent>
#include <QMessageBox>

namespace {

int selectedCount()
{
    return int(GeoObjectManager::instance()->getSelectedObjects().size());
}

} // namespace

void WinGPS::slotExportTrack()
{
    if (!checkLinesAreSelected())
        return;
    std::vector<Path *> lines = selectedLines();
    if (isMagellan() && lines.size() > 1) {
        showError(tr("Es wird nur die erste Linie exportiert, da das Gerät nur einen Track "
                     "speichern kann."));
        lines.resize(1);
    }

    slotMaxTrackPointsChanged();
    const int limit = currentModel().getMaxTrackPoints();
    bool pointLimitExceeded = false;
    std::vector<GpsTrack> tracks;
    TransferNames names;
    for (const Path *line : lines) {
        GpsTrack &track = tracks.emplace_back(line->toGpsTrack());
        track.name.truncate(TransferNames::trackNameLength);
        pointLimitExceeded |= limit > 0 && track.getNumPoints() > limit;
    }
    if (!settleNames(tr("Der Track \""), tracks))
        return;
    for (GpsTrack &track : tracks)
        track.name = names.addTrack(track.name);
    if (pointLimitExceeded && !askAboutLongTracks())
        return showCancelled();

    send([&](GPSModels &model) { return model.sendTracks(tracks); },
         tr("Die von Ihnen ausgewählten Tracks wurden erfolgreich zum GPS übertragen."));
}

void WinGPS::slotExportRoute()
{
    if (!checkLinesAreSelected())
        return;
    const bool hasLetters = selectedCount() > 1;
    std::vector<GpsRoute> routes;
    TransferNames names;
    for (const Path *line : selectedLines())
        line->appendAsGpsRoute(routes, hasLetters ? routeLetter(int(routes.size())) : 0);
    if (!settleNames(tr("Die Route \""), routes))
        return;
    for (GpsRoute &route : routes)
        route.name = names.addRoute(route.name);
    send([&](GPSModels &model) { return model.sendRoutes(routes); },
         tr("Die von Ihnen ausgewählten Routen wurden erfolgreich zum GPS übertragen."));
}

void WinGPS::slotExportWaypoints()
{
    if (!checkSelection(!selectedPoints().empty(),
                        tr("Sie müssen zunächst Punkte auswählen, die exportiert werden sollen."),
                        tr("Es müssen Punktobjekte selektiert sein, die als Wegpunkte exportiert "
                           "werden können!")))
        return;

    const int length = maxWaypointNameLength();
    std::vector<GpsWaypoint> waypoints;
    TransferNames names;
    for (const POI *point : selectedPoints())
        waypoints.emplace_back(point->toGpsWaypoint()).name.truncate(length);
    if (!settleNames(tr("Der Wegpunkt \""), waypoints))
        return;
    for (GpsWaypoint &waypoint : waypoints)
        waypoint.name = names.addWaypoint(waypoint.name, length);
    send([&](GPSModels &model) { return model.sendWaypoints(waypoints); },
         tr("Die von Ihnen ausgewählten Wegpunkte wurden erfolgreich zum GPS übertragen."));
}

bool WinGPS::isMagellan() const
{
    return currentModel().getTypeName() == GPSMagellan::typeName;
}

int WinGPS::maxWaypointNameLength() const
{
    return isMagellan() ? 8 : 10;
}

void WinGPS::send(const std::function<bool(GPSModels &)> &call, const QString &whenSent)
{
    const Outcome outcome = callDevice(call);
    if (outcome == Outcome::Done)
        QMessageBox::information(this, tr("Übertragung erfolgreich"), whenSent);
    else if (outcome == Outcome::Cancelled)
        showCancelled();
}

// --- Questions

bool WinGPS::checkLinesAreSelected()
{
    return checkSelection(
        !selectedLines().empty(),
        tr("Sie müssen zunächst Linien auswählen, die exportiert werden sollen."),
        tr("Es müssen Linien selektiert sein, die als Wegpunkte exportiert werden können!"));
}

bool WinGPS::checkSelection(bool hasSuitable, const QString &whenEmpty,
                            const QString &whenUnsuitable)
{
    if (!hasSuitable)
        showError(selectedCount() == 0 ? whenEmpty : whenUnsuitable);
    return hasSuitable;
}

/// One question for all names that have characters which some devices refuse. False when the user
/// has cancelled.
template <class Record>
bool WinGPS::settleNames(const QString &opening, std::vector<Record> &records)
{
    const auto refused = std::find_if(records.begin(), records.end(), [](const Record &record) {
        return hasInvalidCharacters(record.name);
    });
    const NameAnswer answer =
        refused == records.end() ? NameAnswer::Keep : askAboutName(opening, refused->name);
    if (answer == NameAnswer::Replace) {
        for (Record &record : records)
            record.name = replaceInvalidCharacters(record.name);
    }
    return answer != NameAnswer::Cancel;
}

WinGPS::NameAnswer WinGPS::askAboutName(const QString &opening, const QString &name)
{
    QMessageBox box(QMessageBox::Question, tr("Achtung"),
                    opening + name
                        + tr("\" enthält Zeichen die einige GPS Geräte nicht akzeptieren.\nWollen "
                             "Sie trotzdem fortfahren?"),
                    QMessageBox::NoButton, this);
    box.setTextFormat(Qt::PlainText);
    // Buttons of one role keep their order.
    QPushButton *yes = box.addButton(tr("Ja"), QMessageBox::ActionRole);
    QPushButton *no = box.addButton(tr("Nein"), QMessageBox::ActionRole);
    QPushButton *replace = box.addButton(tr("Zeichen ersetzen"), QMessageBox::ActionRole);
    box.setDefaultButton(yes);
    box.setEscapeButton(no);
    box.exec();
    if (box.clickedButton() == yes)
        return NameAnswer::Keep;
    if (box.clickedButton() == replace)
        return NameAnswer::Replace;
    showCancelled();
    return NameAnswer::Cancel;
}

/// The answer becomes the device's setting; false when the user has cancelled.
bool WinGPS::askAboutLongTracks()
{
    const bool canSplit = currentModel().canSplitTracks();
    const auto answer = QMessageBox::question(
        this, tr("Maximale Anzahl Trackpunkte wird überschritten"),
        canSplit ? tr("Die zu übertragenden Linien sind teilweise länger als die eingestellte "
                      "Maximallänge.\nSollen diese Linien aufgeteilt werden?")
                 : tr("Die zu übertragenden Linien sind teilweise länger als die eingestellte "
                      "Maximallänge.\n Soll die Linie trotzdem übertragen werden?"),
        QMessageBox::Yes | QMessageBox::Cancel
            | (canSplit ? QMessageBox::No : QMessageBox::NoButton),
        QMessageBox::Yes);
    if (answer == QMessageBox::Cancel)
        return false;
    currentModel().setDistributeTrackPoints(canSplit && answer == QMessageBox::Yes);
    return true;
}

void WinGPS::showCancelled()
{
    QMessageBox::information(
        this, tr("Übertragung abgebrochen"),
        tr("Die Übertragung der ausgewählten Linien zum GPS wurde abgebrochen."));
}

// --- Drag and drop

void WinGPS::dragEnterEvent(QDragEnterEvent *event)
{
    event->setAccepted(ObjectDrag::carriesSelection(*event->mimeData()));
}

void WinGPS::dropEvent(QDropEvent *event)
{
    event->setAccepted(ObjectDrag::carriesSelection(*event->mimeData()));
    if (!event->isAccepted())
        return;

    const QWidget *page = tabwidget->currentWidget();
    if (page == TabPage)
        slotExportTrack();
    else if (page == TabPage_2)
        slotExportRoute();
    else if (page == TabPage_3)
        slotExportWaypoints();
    else if (page == TabPage_4)
        recordToSelectedLine();
}
