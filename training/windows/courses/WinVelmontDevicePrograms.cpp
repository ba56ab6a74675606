/*
 * Manages a list of programs that can be made, edited, read from and written to a device, and kept
 * in files. m_programs is the list itself, and row n of the tree shows its entry n; showList()
 * rebuilds the rows and showCurrentProgram() brings buttons, fields and preview in line with the
 * current one. Changes go through noteChange() or set m_isChanged, and settleChanges() asks before
 * they are lost. m_textOnDevice remembers the device text the user already knows, which decides
 * whether writing has to ask.
 */
#include "training/windows/courses/WinVelmontDevicePrograms.h"

#include "documents/FileDialogs.h"
#include "platform/ReadFile.h"
#include "platform/WriteFile.h"
#include "training/devices/DeviceBase.h"
#include "training/devices/DeviceFactory.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/common/DeviceChoices.h"
#include "training/windows/common/Pictures.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/courses/WinVelmontAdjustCourse.h"

namespace {

QString nameOf(const SLPath &program)
{
    return program.getName(ApplicationProxy::instance()->getLangID());
}

void showIn(QTreeWidgetItem *item, const SLPath &program)
{
    item->setText(0, nameOf(program));
    item->setIcon(0, trainingIcon(program.hasEditMark() ? "file-changed" : "file"));
}

FileType programFiles()
{
    return {WinVelmontDevicePrograms::tr("Geräteprogramme (*.dk)"), ".dk"};
}

} // namespace

WinVelmontDevicePrograms::WinVelmontDevicePrograms(int deviceHandle, QWidget *parent)
    : VelmontDialog(parent)
{
    setupUi(this);
    using Self = WinVelmontDevicePrograms;
    const std::pair<QPushButton *, void (Self::*)()> buttons[] = {
        {pbNew, &Self::slotNew},   {pbAdjust, &Self::slotAdjust}, {pbRemove, &Self::slotRemove},
        {pbRead, &Self::slotRead}, {pbWrite, &Self::slotWrite},   {pbOpen, &Self::slotOpen},
        {pbSave, &Self::slotSave}};
    for (const auto &[button, slot] : buttons)
        connect(button, &QPushButton::clicked, this, slot);
    connect(leName, &QLineEdit::textEdited, this, &Self::slotFieldsEdited);
    connect(sbWarmUp, qOverload<int>(&QSpinBox::valueChanged), this, &Self::slotFieldsEdited);
    connect(sbCoolDown, qOverload<int>(&QSpinBox::valueChanged), this, &Self::slotFieldsEdited);
    connect(tree, &QTreeWidget::currentItemChanged, this, &Self::showCurrentProgram);
    connect(cbDevice, qOverload<int>(&QComboBox::currentIndexChanged), this,
            &Self::showCurrentProgram);

    fillWithDevices(cbDevice, deviceHandle);
    // The signals are connected by now, so filling the box may already have called
    // showCurrentProgram(). This call sets up the empty state in either case.
    showList(-1);
}

void WinVelmontDevicePrograms::reject()
{
    if (settleChanges())
        VelmontDialog::reject();
}

// Looked up afresh at each call, and owned by the caller. It can be null, so code that runs
// without a chosen device has to test it.
std::unique_ptr<DeviceBase> WinVelmontDevicePrograms::device() const
{
    return DeviceFactory::instance()->findDevice(cbDevice->currentData().toInt());
}

SLPath *WinVelmontDevicePrograms::currentProgram()
{
    // Without a current item the index is -1, which as size_t is larger than any list, so the
    // result is null. The pointer leads into m_programs and is void once the list grows or loses
    // an entry.
    const auto index = size_t(tree->indexOfTopLevelItem(tree->currentItem()));
    return index < m_programs.size() ? &m_programs[index] : nullptr;
}

void WinVelmontDevicePrograms::showList(int current)
{
    // Keeps the tree from reporting a new current item while rows and list don't match yet;
    // showCurrentProgram() is called once at the end instead. A row that doesn't exist, such as
    // -1, leaves nothing current.
    const QSignalBlocker blocker(tree);
    tree->clear();
    for (const SLPath &program : m_programs)
        showIn(new QTreeWidgetItem(tree), program);
    tree->setCurrentItem(tree->topLevelItem(current));
    showCurrentProgram();
}

void WinVelmontDevicePrograms::showCurrentProgram()
{
    const auto chosen = device();
    const bool hasMemory = chosen && chosen->getCourseDataType() != 0;
    // These states are also a guard: the slots for reading, writing, adjusting, removing and the
    // fields use the device or the current program without a test for null.
    pbRead->setEnabled(hasMemory);
    pbWrite->setEnabled(hasMemory && !m_programs.empty());
    pbSave->setEnabled(!m_programs.empty());

    const SLPath *program = currentProgram();
    pbAdjust->setEnabled(program);
    pbRemove->setEnabled(program);
    programFields->setEnabled(program);
    preview->showCourse(program);

    // With no program an empty one stands in, which clears the fields.
    const SLPath shown = program ? *program : SLPath();
    // Setting the spin boxes would otherwise run slotFieldsEdited() and mark the program as
    // changed. The name needs no blocker, as textEdited is sent for the user's typing alone.
    const QSignalBlocker warmUp(sbWarmUp), coolDown(sbCoolDown);
    leName->setText(nameOf(shown));
    // The maximum goes first: with 5 left over from a shorter program, a value of 8 would be cut
    // to 5.
    sbWarmUp->setMaximum(shown.getPointCount());
    sbWarmUp->setValue(shown.getWarmUpStages());
    sbCoolDown->setMaximum(shown.getPointCount());
    sbCoolDown->setValue(shown.getCoolDownStages());
}

void WinVelmontDevicePrograms::slotFieldsEdited()
{
    SLPath *program = currentProgram();
    // The names in other languages are dropped when the name itself was edited, not when a spin
    // box was.
    if (leName->text() != nameOf(*program)) {
        program->clearLanguageStrings();
        program->setName(leName->text());
    }
    program->setWarmUpStages(sbWarmUp->value());
    program->setCoolDownStages(sbCoolDown->value());
    noteChange();
}

void WinVelmontDevicePrograms::noteChange()
{
    m_isChanged = true;
    // Marks the current program, so a caller must have made the changed one current before.
    currentProgram()->setEditMark(true);
    showIn(tree->currentItem(), *currentProgram());
}

void WinVelmontDevicePrograms::noteSaved()
{
    // Both a file and a device count as saved. The list is rebuilt to take away the change marks,
    // with the same row current, or the first if there was none.
    m_isChanged = false;
    for (SLPath &program : m_programs)
        program.setEditMark(false);
    showList(std::max(0, tree->currentIndex().row()));
}

bool WinVelmontDevicePrograms::settleChanges()
{
    // Agreeing doesn't reset m_isChanged: if the user then cancels the file dialog, the programs
    // are still there and still count as changed.
    return !m_isChanged
           || Prompts::confirm(this, tr("Die geänderten Programme sind nicht gespeichert. "
                                        "Sollen sie verworfen werden?"));
}

bool WinVelmontDevicePrograms::edit(SLPath &program)
{
    const auto chosen = device();
    const auto [maximum, minimum, growBlock] = DevicePrograms::lengthsFor(chosen.get());
    if (!WinVelmontAdjustCourse(this).exec(&program, chosen.get(), maximum, minimum, growBlock))
        return false;
    // A program that is too short is filled up with copies of its last minute: 13 minutes with a
    // minimum of 20 get 7 more. There is a last minute, as the editor accepts no empty course. A
    // minimum of -1 adds nothing.
    while (program.getPointCount() < minimum)
        program.addPoint(*program.getPoint(program.getPointCount() - 1));
    return true;
}

void WinVelmontDevicePrograms::slotNew()
{
    const auto chosen = device();
    const int type = chosen && chosen->getDeviceType() == DeviceKind::Treadmill
                         ? CourseType::Running
                         : CourseType::Fitness;
    SLPath program = WinVelmontAdjustCourse::newCourse(type, chosen.get());
    program.setName(tr("Programm %1").arg(m_programs.size() + 1));
    program.setDeviceCourse(true);
    // The program joins the list after it was accepted, so cancelling leaves no trace.
    if (!edit(program))
        return;
    m_programs.push_back(program);
    // Must come before noteChange(), which marks whatever is current.
    showList(int(m_programs.size()) - 1);
    noteChange();
}

void WinVelmontDevicePrograms::slotAdjust()
{
    if (!edit(*currentProgram()))
        return;
    noteChange();
    // The same row stays current and the tree sends no signal, so preview and spin box limits are
    // refreshed by hand.
    showCurrentProgram();
}

void WinVelmontDevicePrograms::slotRemove()
{
    const int row = tree->currentIndex().row();
    m_programs.erase(m_programs.begin() + row);
    // Set directly, since the program that could carry the mark is gone.
    m_isChanged = true;
    // The one above becomes current: after row 3 it is 2, after row 0 the new row 0, if there is
    // one.
    showList(std::max(0, row - 1));
}

bool WinVelmontDevicePrograms::take(const std::optional<DevicePrograms::List> &programs)
{
    // Null means unreadable and an empty list means nothing found. In both cases the present
    // programs stay as they are.
    if (!programs || programs->empty()) {
        Prompts::warn(this, programs ? tr("Es wurden keine Programme gefunden.")
                                     : tr("Die Programme konnten nicht gelesen werden!"));
        return false;
    }
    m_programs = *programs;
    // Drops the current row, so that noteSaved() begins with the first new program and not at the
    // old position.
    tree->clear();
    noteSaved();
    return true;
}

void WinVelmontDevicePrograms::slotRead()
{
    if (settleChanges() && take(DevicePrograms::readFrom(*device())))
        m_textOnDevice = DevicePrograms::textOn(*device());
}

bool WinVelmontDevicePrograms::mayEraseProgramsOn(const DeviceBase &device)
{
    const QByteArray text = DevicePrograms::textOn(device);
    const auto programs = DevicePrograms::fromXml(text);
    // Nothing is asked if the memory is empty, holds an empty list, or still has the text last
    // read or written here. A text that can't be parsed does lead to the question, as it may be
    // worth keeping.
    return text.isEmpty() || text == m_textOnDevice || (programs && programs->empty())
           || Prompts::confirm(this, tr("Im Gerät sind Programme, die nicht gelesen wurden. "
                                        "Sollen sie überschrieben werden?"));
}

void WinVelmontDevicePrograms::slotWrite()
{
    const auto chosen = device();
    // The whole list is checked before anything is sent, so one unsuitable program leaves the
    // device as it was.
    for (const SLPath &program : m_programs) {
        if (!DevicePrograms::suits(program, *chosen)) {
            return Prompts::warn(
                this, tr("Das Programm \"%1\" passt nicht zu diesem Gerät!").arg(nameOf(program)));
        }
    }
    if (!mayEraseProgramsOn(*chosen))
        return;
    if (!DevicePrograms::writeTo(*chosen, m_programs)) {
        return Prompts::warn(this, tr("Die Programme konnten nicht ins Gerät geschrieben werden! "
                                      "Ist es verbunden, und hat es Platz für alle?"));
    }
    // Read back instead of taken from toXml(), because mayEraseProgramsOn() compares with what the
    // device returns.
    m_textOnDevice = DevicePrograms::textOn(*chosen);
    noteSaved();
}

void WinVelmontDevicePrograms::slotOpen()
{
    if (!settleChanges())
        return;
    FileDialog dialog(this, windowTitle(), ApplicationProxy::instance()->getDocumentsDir());
    setFiltersToOpen(dialog, programFiles().filter);
    dialog.setDefaultSuffix("dk");
    dialog.setFileMode(QFileDialog::ExistingFile);
    if (!dialog.exec())
        return;
    const auto text = readFile(dialog.selectedFiles().value(0));
    // A file that can't be read becomes nullopt and gets the same warning as a damaged one. After
    // success the list no longer comes from the device, so the next writing asks before it
    // replaces programs there.
    if (take(text ? DevicePrograms::fromXml(*text) : std::nullopt))
        m_textOnDevice.clear();
}

void WinVelmontDevicePrograms::slotSave()
{
    const QString folder = ApplicationProxy::instance()->getDocumentsDir();
    const QString name =
        askForFileToWrite(this, windowTitle(), folder, {}, {programFiles()}).fileName;
    // No name means that the user cancelled; the changes stay marked.
    if (name.isEmpty())
        return;
    if (!writeFile(name, DevicePrograms::toXml(m_programs)))
        return Prompts::warn(this, tr("Die Datei %1 konnte nicht geschrieben werden!").arg(name));
    // Reached after a successful write, so a failed one keeps the programs marked as changed.
    noteSaved();
}
