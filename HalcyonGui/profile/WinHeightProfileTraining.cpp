/*
 * Loads a heart-rate recording and lays one of its trainings over the line. slotImportCiclo()
 * reads the file, slotChooseCicloPath() lists the trainings, and slotCicloPathSelected() copies
 * the channels of the chosen one into m_channels and shows the training pages. The recording stays
 * in m_recording, so another training can be chosen without loading the file again.
 */
#include "HalcyonGui/profile/WinHeightProfile.h"

#include "HalcyonGui/widgets/GuiFunctions.h"
#include "documents/FileDialogs.h"
#include "geoobjects/model/Path.h"

#include <QListWidget>
#include <QMessageBox>
#include <QTabWidget>

void WinHeightProfile::slotImportCiclo()
{
    const QString file = askForFileToOpen(this, tr("Ciclosport-Datei laden..."), {},
                                          tr("Ciclosport Rohdatendatei (*.dat)"));
    if (file.isEmpty())
        return showTrainingTabs(false);

    m_recording = std::make_unique<CicloHac>(file);
    // Each box blocks until it is closed, so the notices are read before the list of trainings
    // appears.
    for (const CicloHac::Notice &notice : m_recording->getNotices()) {
        QMessageBox(notice.isWarning ? QMessageBox::Warning : QMessageBox::Information,
                    CicloHac::tr("Ciclo Hac"), notice.text, QMessageBox::Ok, this)
            .exec();
    }
    slotChooseCicloPath();
}

void WinHeightProfile::slotChooseCicloPath()
{
    if (!m_recording)
        return;
    m_pathChooser->clear();
    for (int i = 0; i < m_recording->getNumTrainings(); ++i) {
        // Unusable trainings are left out, so a row is not the number of its training: if training
        // 1 is skipped, row 1 holds training 2. The real number therefore goes with the item.
        if (m_recording->isTrainingValid(i))
            (new QListWidgetItem(m_recording->getTrainingName(i), m_pathChooser))
                ->setData(Qt::UserRole, i);
    }
    if (m_pathChooser->count() == 0) {
        QMessageBox::warning(this, tr("Fehler"), tr("Die Datei enthält kein lesbares Training."));
        return;
    }
    m_pathChooser->setCurrentRow(0);
    m_pathChooser->show();
}

void WinHeightProfile::slotCicloPathSelected(QListWidgetItem *row)
{
    // The line may have gone since the list was opened.
    const Path *line = path();
    if (!line)
        return;
    const int index = row->data(Qt::UserRole).toInt();
    const int recorded = m_recording->getTraining(index).distance, tour = int(line->getLength());
    const QString question = QString::asprintf(
        qUtf8Printable(tr("Die Länge des Pulsprofiles stimmt nicht mit der Tourlänge überein!\n"
                          "Tourlänge: %d m\nLänge des Pulsprofiles: %d m\nAbweichung: +-%d m\n\n"
                          " Wollen Sie fortfahren? (Pulsprofile wird an Tourlänge angeglichen)")),
        tour, recorded, std::abs(recorded - tour));
    // Compared in whole metres, and any difference asks first. Refusing leaves the list open for
    // another choice.
    if (recorded != tour
        && QMessageBox::question(m_pathChooser, tr("Hinweis"), question) != QMessageBox::Yes)
        return;

    beginWaitCursor();
    for (const CicloChannel channel :
         {CicloChannel::Pulse, CicloChannel::Temperature, CicloChannel::Cadence,
          CicloChannel::Altitude, CicloChannel::Speed})
        m_channels[channel] = m_recording->getChannel(index, channel, true, 1);
    showTrainingTabs(true);
    // Needs the new channels, which updateMarkValues() stretches over the line.
    updateMarkValues();
    redraw();
    endWaitCursor();
    m_pathChooser->hide();
}

void WinHeightProfile::showTrainingTabs(bool show)
{
    // removeTab() does not delete the page, so it can be added again later. The index check keeps
    // a page already shown from being added twice.
    for (const auto &[page, title] : m_trainingPages) {
        if (!show)
            m_foot->removeTab(m_foot->indexOf(page));
        else if (m_foot->indexOf(page) < 0)
            m_foot->addTab(page, title);
    }
}
