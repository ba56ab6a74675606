/*
 * Lets the user pick a file and the parts of a training, then writes them as CSV. Opening the
 * dialog keeps just the training's id and presets the form; the export loads the training afresh
 * by that id, stores the chosen folder with the owner and writes the file. The map from part to
 * check box serves both ways, first to preset the boxes and later to collect what is ticked.
 */
#include "training/evaluation/WinVelmontExportTrainingData.h"

#include "core/FillText.h"
#include "documents/FileDialogs.h"
#include "documents/Letters.h"
#include "documents/PlainMessage.h"
#include "platform/FileName.h"
#include "platform/WriteFile.h"
#include "training/courses/SLPath.h"
#include "training/devices/DeviceIds.h"
#include "training/evaluation/StoredTraining.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/common/Pictures.h"
#include "training/windows/common/Prompts.h"
#include "ui_GUI_VelmontExportTrainingData.h"

namespace {

// The owner's export folder comes first, with a slash added, and the documents folder stands in
// when none is set. The time is written with a hyphen, as Windows allows no colon in file names.
QString proposedFileName(const StoredTraining &stored)
{
    QString folder = QString(stored.owner.getExportDir()).replace('\\', '/');
    folder = folder.isEmpty() ? ApplicationProxy::instance()->getDocumentsDir() : folder + '/';
    const QString time = stored.training.getCreated().toString("dd.MM.yyyy hh-mm");
    return folder + toFileName(time + " -- " + stored.training.getName()) + ".csv";
}

} // namespace

WinVelmontExportTrainingData::WinVelmontExportTrainingData(QWidget *parent, Qt::WindowFlags flags)
    : VelmontDialog(parent, flags), m_ui(std::make_unique<Ui_GUI_VelmontExportTrainingData>())
{
    m_ui->setupUi(this);
    resize(forLetters(size()));
    setWindowIcon(trainingIcon("evaluate"));
    setKeyHints(KeyHint::None, KeyHint::None, KeyHint::None, KeyHint::None);
    // Has to follow setupUi, which creates the boxes. A part missing here could be neither preset
    // nor exported.
    m_boxes = {
        {CsvPart::CommonInfo, m_ui->cbCommonInfo}, {CsvPart::Power, m_ui->cbPower},
        {CsvPart::Distance, m_ui->cbDistance},     {CsvPart::Speed, m_ui->cbSpeed},
        {CsvPart::Energy, m_ui->cbEnergy},         {CsvPart::RPM, m_ui->cbRPM},
        {CsvPart::Pitch, m_ui->cbPitch},           {CsvPart::Gear, m_ui->cbGear},
        {CsvPart::Pulse, m_ui->cbPulse},           {CsvPart::PulsePercent, m_ui->cbPulsePercent}};
    connect(m_ui->pbChoiceFile, &QPushButton::clicked, this,
            &WinVelmontExportTrainingData::slotChoiceFile);
    connect(m_ui->pbExport, &QPushButton::clicked, this, &WinVelmontExportTrainingData::slotExport);
}

WinVelmontExportTrainingData::~WinVelmontExportTrainingData() = default;

// The pointer is not needed after this call, as just the id is kept. If the training cannot be
// loaded, the form stays as it was and the dialog opens all the same.
int WinVelmontExportTrainingData::exec(const SLTraining *training)
{
    m_trainingId = training->getID();
    if (const auto stored = StoredTraining::load(m_trainingId))
        prepare(*stored);
    return exec();
}

void WinVelmontExportTrainingData::prepare(const StoredTraining &stored)
{
    m_ui->leFilename->setText(proposedFileName(stored));
    // Gears are offered just for animation courses ridden on an ergometer or cross trainer.
    const bool hasGears = stored.training.getCourseType() == CourseType::Animation
                          && (stored.deviceKind == DeviceKind::Ergometer
                              || stored.deviceKind == DeviceKind::CrossTrainer);
    // Parts that are not listed here are offered for every training.
    const std::map<CsvPart, bool> notAlways{{CsvPart::Power, stored.hasPowerAndRate()},
                                            {CsvPart::RPM, stored.hasPowerAndRate()},
                                            {CsvPart::Pitch, stored.hasIncline()},
                                            {CsvPart::Gear, hasGears}};
    for (const auto &[part, box] : m_boxes) {
        // The count is tested first because at() throws for a part that is not in the map.
        box->setChecked(!notAlways.count(part) || notAlways.at(part));
        // A hidden box is also unticked, and that is what keeps its part out of the file: writeCsv
        // asks for the tick, not for the visibility.
        box->setVisible(box->isChecked());
    }
}

void WinVelmontExportTrainingData::slotChoiceFile()
{
    FileDialog dialog(this, tr("Meßreihe exportieren"), m_ui->leFilename->text());
    dialog.setNameFilter(tr("CSV-Datei (*.csv)"));
    dialog.setObjectName("SaveDialog");
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setOption(QFileDialog::DontConfirmOverwrite); // the export asks, also for a typed name
    dialog.setDefaultSuffix("csv");
    dialog.selectFile(m_ui->leFilename->text());
    // Cancelling leaves the typed name untouched.
    if (dialog.exec() == Accepted)
        m_ui->leFilename->setText(dialog.selectedFiles().value(0));
}

void WinVelmontExportTrainingData::slotExport()
{
    QString fileName = m_ui->leFilename->text();
    // An empty name or one ending in a slash gets no extension, else "folder/" would turn into a
    // file called ".csv". The extension is settled before the check for an existing file, so the
    // question is about the name that is really written.
    if (!QFileInfo(fileName).fileName().isEmpty())
        addFileExtension(fileName, ".csv");
    m_ui->leFilename->setText(fileName);
    // Declining returns to the open dialog, where another name can be entered.
    if (QFileInfo(fileName).isFile()
        && !Prompts::confirm(this, tr("Eine Datei mit diesem Namen existiert bereits.\n"
                                      "Wollen Sie diese wirklich überschreiben?")))
        return;

    auto stored = StoredTraining::load(m_trainingId);
    // The folder is remembered before writing, so it is kept even if the writing fails. An empty
    // name is left out because its absolute path would be the current directory.
    if (stored && !fileName.isEmpty()) {
        stored->owner.setExportDir(QFileInfo(fileName).absolutePath());
        stored->owner.save();
    }
    // A training that cannot be loaded ends in the same message as a failed write, and the dialog
    // stays open.
    if (stored && writeCsv(*stored))
        return accept();
    showPlainMessage(QMessageBox::Critical, tr("Fehler"),
                     fillText(tr("Die Datei '%s' kann nicht geschrieben werden!"), {fileName}),
                     this);
}

bool WinVelmontExportTrainingData::writeCsv(const StoredTraining &stored) const
{
    std::set<CsvPart> parts;
    for (const auto &[part, box] : m_boxes) {
        if (box->isChecked())
            parts.insert(part);
    }
    // Reads the name from the input line, where slotExport has put it back with its extension. The
    // text is written in the system's local 8-bit encoding.
    return writeFile(m_ui->leFilename->text(), toCsv(stored, parts).toLocal8Bit());
}
