/*
 * Leads the user from a name to a finished tour in the folder of the training software. run()
 * settles the name, folder, length and the question about old files before any tour file is
 * written; an empty name or folder means stop. writeFiles() then uses one camera for both the
 * picture and the pixel positions, so that the two match, and writes the files one after another.
 */
#include "HalcyonGui/exchange/TourExport.h"

#include "HalcyonGui/exchange/ExchangeFrame.h"
#include "HalcyonGui/exchange/TrainingTour.h"
#include "HalcyonGui/map/PictureExport.h"
#include "engine/DispOpenGL.h"
#include "engine/OffscreenAction3D.h"
#include "geoobjects/model/Path.h"
#include "platform/InstallValues.h"
#include "platform/QtPaths.h"
#include "platform/WriteFile.h"
#include "views/Globals.h"
#include "views/printing/Path2D.h"

#include <QBuffer>
#include <QDir>
#include <QInputDialog>

namespace {

bool hasTour(const QString &stem)
{
    // One file left from an earlier tour is enough to ask, since an export may write all four
    // names.
    const QStringList extensions{".OHP", ".PM", ".jpg", ".FHP"};
    return std::any_of(extensions.begin(), extensions.end(),
                       [&](const QString &extension) { return QFile::exists(stem + extension); });
}

bool writeJpeg(const QString &fileName, const QImage &picture)
{
    // Encoding into memory first means that a failed encoding never touches the old file.
    QBuffer bytes;
    return picture.save(&bytes, "JPEG", 100) && writeFile(fileName, bytes.data());
}

} // namespace

void TourExport::run(const Path &line) const
{
    const QString name = QInputDialog::getText(
        m_window, tr("Tourexport für ERGO STRIDELINE II"),
        tr("Bitte geben Sie einen Namen für die Tour in ERGO STRIDELINE II ein:"));
    if (name.isEmpty())
        return;
    const QString folder = findTourFolder();
    if (folder.isEmpty())
        return;
    // A separator would put the files into another folder. The negated comparison also stops a NaN
    // length; at 10 m a sample, the limit keeps a tour to a million samples.
    if (name.contains('/') || name.contains('\\')
        || !(line.getLength() < TrainingTour::maxLength)) {
        ExchangeFrame::showError(tr("Die Höhenprofildatei konnte nicht geschrieben werden."),
                                 m_window);
        return;
    }
    const QString stem = folder + '/' + name;
    if (hasTour(stem) && !ExchangeFrame::mayReplaceFiles())
        return;
    beginWaitCursor();
    writeFiles(line, stem);
    g_path2D->setRefresh(true);
    endWaitCursor();
}

QString TourExport::findTourFolder() const
{
    const auto fail = [&](const QString &text) {
        ExchangeFrame::showError(text, m_window);
        return QString();
    };
    const QString installed = InstallValues::installed().text(installKey, "");
    if (installed.isEmpty())
        return fail(tr("Es konnte keine ERGO STRIDELINE II Installation gefunden werden."));
    // This has to come before mkpath() below, which would create a missing installation folder
    // along with ActionMap.
    if (!QDir(resolvePath(installed)).exists()) {
        return fail(
            tr("Verzeichnis der ERGO STRIDELINE II Installation konnte nicht gefunden werden."));
    }
    const QString folder = resolvePath(installed + "/ActionMap");
    if (!QDir().mkpath(folder))
        return fail(
            tr("Das Tourenverzeichnis für ERGO STRIDELINE II konnte nicht angelegt werden."));
    return folder;
}

void TourExport::writeFiles(const Path &line, const QString &stem) const
{
    const auto fail = [&](const QString &text) { ExchangeFrame::showError(text, m_window); };
    const QString profileError = tr("Die Höhenprofildatei konnte nicht geschrieben werden.");
    // A copy, so the picture's resolution is not set on the camera of the 3D view.
    Camera camera = *g_display3D->getCamera();
    camera.setResolution(TrainingTour::pictureSize.width(), TrainingTour::pictureSize.height());
    const QImage picture = renderViewImage(camera);
    const TrainingTour tour(line);

    // If the fine profile or the positions fail, the rest is not written, but files already
    // written stay. A failed picture is reported and the coarse profile still follows.
    if (!writeFile(stem + ".OHP", tour.fineProfile()))
        return fail(profileError);
    if (!writeFile(stem + ".PM", tour.picturePositions(camera)))
        return fail(tr("Die Positionsdatei konnte nicht geschrieben werden."));
    // A null picture has had its message already.
    if (!picture.isNull() && !writeJpeg(stem + ".jpg", picture))
        fail(tr("Datei konnte nicht geschrieben werden."));
    if (!writeFile(stem + ".FHP", tour.coarseProfile()))
        fail(profileError);
}

QImage TourExport::renderViewImage(const Camera &camera) const
{
    OffscreenAction3D action;
    action.setCamera(camera);
    return PictureExport::renderOffscreen(m_window, g_display3D, action,
                                          {camera.getWidth(), camera.getHeight()});
}
