/*
 * Lists the trainings of some users in a tree, to be chosen for an evaluation, a comparison curve
 * or a ghost race. selectTrainings sets the mode, which decides what is listed and how much can be
 * selected, fills the tree and runs the dialog. Applying works on the selected trainings;
 * printing, exporting, deleting and making courses work on itemsInHand(), which can be fewer.
 * slotDataSetSelected brings the buttons in line with both sets and has to run after each change
 * to the tree.
 */
#include "training/evaluation/WinVelmontSelectTrainingdata.h"

#include "core/FillText.h"
#include "core/ProgramKind.h"
#include "documents/PlainMessage.h"
#include "training/courses/SLCourseManager.h"
#include "training/courses/SLPath.h"
#include "training/database/SLUserDB.h"
#include "training/devices/DeviceFactory.h"
#include "training/evaluation/StoredTraining.h"
#include "training/evaluation/TestProtocol.h"
#include "training/evaluation/WinVelmontExportTrainingData.h"
#include "training/evaluation/WinVelmontPrintViewer.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/common/Pictures.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/common/TreeItems.h"
#include "training/windows/courses/WinVelmontSaveCourse.h"
#include "training/windows/courses/WinVelmontSelectTraining.h"
#include "training/windows/main/WinVelmontMain.h"
#include "ui_GUI_VelmontSelectTrainingData.h"

#include <QMessageBox>
#include <algorithm>

namespace {

WinVelmontMain *mainWindow()
{
    return ApplicationProxy::instance()->getMainWindow();
}

// Null when there is no main window, so the result is checked before use.
const SLUser *currentUser()
{
    return mainWindow() ? mainWindow()->currentUser() : nullptr;
}

int deviceKindOf(const SLTraining &training)
{
    return DeviceFactory::instance()->getDeviceClass(training.getDeviceID());
}

// The tree holds folders as well; for those, and for a null item, the result is null.
TreeItemFile *asTraining(QTreeWidgetItem *item)
{
    return dynamic_cast<TreeItemFile *>(item);
}

} // namespace

WinVelmontSelectTrainingdata::WinVelmontSelectTrainingdata(QWidget *parent, Qt::WindowFlags flags)
    : VelmontDialog(parent, flags), m_ui(std::make_unique<Ui_GUI_VelmontSelectTrainingData>()),
      m_export(new WinVelmontExportTrainingData(this))
{
    m_ui->setupUi(this);
    setWindowIcon(trainingIcon("evaluate"));
    QTreeWidget *tree = m_ui->lstDataSets;
    tree->sortByColumn(0, Qt::AscendingOrder);

    using Self = WinVelmontSelectTrainingdata;
    connect(tree, &QTreeWidget::itemSelectionChanged, this, &Self::slotDataSetSelected);
    // Needed beside the selection signal: in the map program the current entry decides what is in
    // hand, and it can change while the selection stays the same.
    connect(tree, &QTreeWidget::currentItemChanged, this, &Self::slotDataSetSelected);
    connect(tree, &QTreeWidget::itemDoubleClicked, this, &Self::slotSetDoubleClicked);
    connect(m_ui->pbApply, &QPushButton::clicked, this, &Self::slotApply);
    connect(m_ui->pbDelete, &QPushButton::clicked, this, &Self::slotDelete);
    connect(m_ui->pbExport, &QPushButton::clicked, this, &Self::slotExport);
    connect(m_ui->pbNew, &QPushButton::clicked, this, &Self::slotNewCourse);
    connect(m_ui->pbPrint, &QPushButton::clicked, this, &Self::slotPrint);
}

WinVelmontSelectTrainingdata::~WinVelmontSelectTrainingdata()
{
    // The tree is a child widget and is destroyed after m_ui is gone. Without this, a signal sent
    // by it at that point could reach slots that still use m_ui.
    m_ui->lstDataSets->disconnect(this);
}

// Listing

int WinVelmontSelectTrainingdata::selectTrainings(const std::vector<SLUser> &users, int mode,
                                                  const QString &courseId, int deviceKind,
                                                  const QList<int> *excludedIds)
{
    // Any other mode counts as Evaluation, which also keeps the index into the instructions within
    // range. The texts below must stay in the order of the mode values.
    m_mode = mode == ComparisonCurve || mode == GhostRace ? mode : Evaluation;
    const QString instructions[] = {
        tr("Wählen Sie die Meßreihen für die Auswertung aus:"),
        tr("Wählen Sie die Meßreihe mit dem darzustellenden Vergleichspulsverlauf aus:"),
        tr("Wählen Sie die Meßreihe gegen die Sie antreten wollen aus:")};
    m_ui->lblHeaderText->setText(instructions[m_mode]);
    QTreeWidget &tree = *m_ui->lstDataSets;
    // Deletes the items, so no item pointer may be kept from one call to the next.
    tree.clear();
    tree.setSelectionMode(m_mode == Evaluation ? QTreeWidget::MultiSelection
                                               : QTreeWidget::SingleSelection);

    // Only the ghost race filters: the training must not be excluded, must belong to the given
    // course and must come from the given kind of device, where 0 accepts any kind.
    const auto isOffered = [&](const SLTraining &training) {
        return m_mode != GhostRace
               || (!(excludedIds && excludedIds->contains(training.getID()))
                   && training.getCourseID() == courseId
                   && (deviceKind == 0 || deviceKind == deviceKindOf(training)));
    };
    // Sorting stays off while the tree is filled, so that not every new entry is sorted in by
    // itself; switching it on again sorts them all.
    tree.setSortingEnabled(false);
    for (const SLUser &user : users)
        addUser(user, isOffered);
    tree.setSortingEnabled(true);
    // With several users nothing is preselected.
    if (users.size() == 1)
        selectNewest();
    // Called directly because an empty or unselected list need not send a signal, and the buttons
    // would keep the state of the last use.
    slotDataSetSelected();
    return exec();
}

void WinVelmontSelectTrainingdata::addUser(const SLUser &user,
                                           const std::function<bool(const SLTraining &)> &isOffered)
{
    // The folder is added even if none of the user's trainings is offered.
    auto *folder =
        new TreeItemFolder(m_ui->lstDataSets, user.getName() + ", " + user.getFirstName());
    for (const SLTraining &training : user.getTrainings()) {
        if (!isOffered(training))
            continue;
        const QString time =
            QLocale::system().toString(training.getCreated(), QLocale::ShortFormat);
        auto *item = new TreeItemFile(folder, time + " --> " + training.getName());
        const int kind = deviceKindOf(training);
        item->id = training.getID();
        // Kept as a number for finding the newest training, since the short date in the text
        // follows the system's locale and does not compare by time.
        item->created = quint32(training.getCreated().toSecsSinceEpoch());
        // Marks the trainings from which slotNewCourse may make a course.
        item->power = kind == DeviceKind::Ergometer || kind == DeviceKind::CrossTrainer;
    }
    folder->setOpen(true);
}

// The items come in the order of the tree from top to bottom, on which moveSelection relies for
// its steps.
QList<TreeItemFile *> WinVelmontSelectTrainingdata::getAllTrainingItems() const
{
    QList<TreeItemFile *> items;
    for (QTreeWidgetItemIterator next(m_ui->lstDataSets); *next; ++next) {
        if (TreeItemFile *item = asTraining(*next))
            items << item;
    }
    return items;
}

// Selecting

void WinVelmontSelectTrainingdata::selectNewest()
{
    const QList<TreeItemFile *> items = getAllTrainingItems();
    // For an empty list this is end(), and nothing gets selected. Of several with the same time
    // the first in the tree wins.
    const auto newest = std::max_element(items.begin(), items.end(),
                                         [](auto *a, auto *b) { return a->created < b->created; });
    if (newest != items.end())
        m_ui->lstDataSets->setCurrentItem(*newest, 0, QItemSelectionModel::Select);
}

// Filters the list of trainings, so highlighted folders drop out and the order of the tree is
// kept.
QList<TreeItemFile *> WinVelmontSelectTrainingdata::selectedItems() const
{
    QList<TreeItemFile *> items = getAllTrainingItems();
    const auto isLeftOut = [](const TreeItemFile *item) { return !item->isSelected(); };
    items.erase(std::remove_if(items.begin(), items.end(), isLeftOut), items.end());
    return items;
}

QList<int> WinVelmontSelectTrainingdata::getSelectedTrainingIds() const
{
    QList<int> ids;
    for (const TreeItemFile *item : selectedItems())
        ids << item->id;
    return ids;
}

// What the buttons for print, export, delete and new course act on. It is empty outside the
// evaluation, which disables them there.
QList<TreeItemFile *> WinVelmontSelectTrainingdata::itemsInHand() const
{
    if (m_mode != Evaluation)
        return {};
    const QList<TreeItemFile *> selected = selectedItems();
    if (!isMapProgram() || selected.size() == 1)
        return selected;
    // The map program takes one at a time. The current entry need not be a highlighted one.
    TreeItemFile *current = asTraining(m_ui->lstDataSets->currentItem());
    // With A, B and C selected and B current, the result is B alone. If the current entry is a
    // folder or not selected, nothing is in hand.
    return selected.contains(current) ? QList{current} : QList<TreeItemFile *>();
}

void WinVelmontSelectTrainingdata::slotDataSetSelected()
{
    const QList<TreeItemFile *> items = itemsInHand();
    // Applying is possible in each mode, so it depends on the selection and not on what is in
    // hand.
    m_ui->pbApply->setEnabled(!selectedItems().isEmpty());
    for (QPushButton *button : {m_ui->pbPrint, m_ui->pbExport, m_ui->pbDelete})
        button->setEnabled(!items.isEmpty());
    // One suitable training is enough, as slotNewCourse passes over the others. A user must be
    // logged in, because the course is saved for him.
    m_ui->pbNew->setEnabled(
        currentUser()
        && std::any_of(items.begin(), items.end(), std::mem_fn(&TreeItemFile::power)));
}

// Moves from the first selected training and unselects that one; further selected ones stay
// selected.
void WinVelmontSelectTrainingdata::moveSelection(int step)
{
    const QList<TreeItemFile *> items = getAllTrainingItems();
    const QList<TreeItemFile *> selected = selectedItems();
    TreeItemFile *from = selected.value(0);
    // When moving up from the very top, the second selected one is the start. With A and B
    // selected at the top, step -1 goes from B to A and leaves just A; otherwise nothing would
    // happen.
    if (step < 0 && from == items.value(0) && selected.size() > 1)
        from = selected[1];
    // Without a selection the first training is taken. Beyond either end value() yields null and
    // the move is dropped.
    TreeItemFile *to = items.value(from ? items.indexOf(from) + step : 0);
    if (!to)
        return;
    if (from)
        from->setSelected(false);
    m_ui->lstDataSets->setCurrentItem(to, 0, QItemSelectionModel::Select);
}

void WinVelmontSelectTrainingdata::slotSetDoubleClicked(QTreeWidgetItem *item, int)
{
    if (!asTraining(item))
        return;
    // With multiple selection a click toggles an entry, so the double click may have left it
    // unselected, and slotApply would then do nothing.
    item->setSelected(true);
    slotApply();
}

void WinVelmontSelectTrainingdata::keyButton4(bool press)
{
    // Acts on the call with false, so a press followed by a release applies just once.
    if (!press)
        slotApply();
}

void WinVelmontSelectTrainingdata::slotApply()
{
    if (!selectedItems().isEmpty())
        accept();
}

// Working with the trainings

void WinVelmontSelectTrainingdata::slotDelete()
{
    // A list of its own, so it stays the same when removing items below changes the selection.
    const QList<TreeItemFile *> items = itemsInHand();
    const QString title = tr("Trainingsdaten löschen");
    if (items.isEmpty())
        return;
    const QString question =
        items.size() == 1 ? tr("Soll der Datensatz \"%1\" gelöscht werden?").arg(items[0]->text(0))
                          : fillText(tr("Wollen Sie die %i selektierten Datensätze löschen?"),
                                     {QString::number(items.size())});
    if (showPlainMessage(QMessageBox::Question, title, question, this,
                         QMessageBox::Yes | QMessageBox::No, QMessageBox::No)
        != QMessageBox::Yes)
        return;

    for (TreeItemFile *item : items) {
        // The entry leaves the tree only after the database has deleted its training, so the tree
        // keeps showing what is still stored. The first failure stops the rest; those deleted
        // before stay deleted.
        if (!SLUserDB::instance()->deleteTraining(item->id)) {
            QMessageBox::critical(this, title, tr("Der Datensatz konnte nicht gelöscht werden!"));
            break;
        }
        delete item;
    }
    slotDataSetSelected();
}

void WinVelmontSelectTrainingdata::slotExport()
{
    for (const TreeItemFile *item : itemsInHand()) {
        SLTraining training;
        training.load(item->id);
        // Trainings that are invalid or have no valid user are passed over. Closing the export
        // dialog without a written file ends the whole series.
        if (training.isValid() && training.getUser().isValid() && m_export->exec(&training) != 1)
            return;
    }
}

void WinVelmontSelectTrainingdata::slotPrint()
{
    for (const TreeItemFile *item : itemsInHand()) {
        const auto stored = StoredTraining::load(item->id);
        // A training that cannot be loaded is skipped, whereas a missing template or a preview
        // closed without printing ends the series.
        if (!stored)
            continue;
        const auto page = makeProtocol(*stored);
        if (!page)
            return Prompts::warn(this, tr("Die Vorlage für das Protokoll wurde nicht gefunden!"));
        if (mainWindow()->getPrintViewer()->exec(*page) != 1)
            return;
    }
}

// Makes a course from each suitable training in hand. Cancelling one ends the series without a
// message; courses stored before that remain.
void WinVelmontSelectTrainingdata::slotNewCourse()
{
    bool isAnyStored = false;
    for (const TreeItemFile *item : itemsInHand()) {
        const CourseOutcome outcome = item->power ? makeCourse(item->id) : CourseOutcome::None;
        if (outcome == CourseOutcome::Cancelled)
            return;
        // Holds the last outcome other than None. Stored followed by None still counts as success,
        // but Stored followed by NotWritten ends with the error message.
        if (outcome != CourseOutcome::None)
            isAnyStored = outcome == CourseOutcome::Stored;
        if (outcome == CourseOutcome::NotWritten)
            break;
    }
    if (!isAnyStored)
        QMessageBox::critical(this, tr("Kurs erzeugen"), tr("Es konnte kein Kurs erzeugt werden!"));
    else if (isMapProgram())
        QMessageBox::information(this, tr("Kurs erzeugen"), tr("Der Kurs wurde erzeugt!"));
}

// Turns one training into a course and asks for its name and folder. None means there was nothing
// to ask about: no user, no loadable training, or a course without points.
WinVelmontSelectTrainingdata::CourseOutcome WinVelmontSelectTrainingdata::makeCourse(int trainingId)
{
    const auto stored = StoredTraining::load(trainingId);
    std::unique_ptr<SLPath> course = stored ? stored->toPowerCourse() : nullptr;
    if (!currentUser() || !course || course->getPointCount() == 0)
        return CourseOutcome::None;

    // The dialog belongs to another window and is reused, so both inputs are set anew each time.
    WinVelmontSaveCourse &dialog = *mainWindow()->getSelectTraining()->getSaveCourse();
    dialog.leName->setText(stored->training.getName());
    dialog.leVDir->clear();
    if (dialog.exec() != 1 || !currentUser()) // he may have been logged out meanwhile
        return CourseOutcome::Cancelled;
    course->setName(dialog.leName->text());
    course->setVirtualDirectory(dialog.leVDir->text());
    if (!SLCourseManager::instance()->saveUserCourse(course.get(), currentUser()))
        return CourseOutcome::NotWritten;
    // Gives up ownership only after a successful save. On the failing path above, the unique_ptr
    // still deletes the course.
    course.release();
    return CourseOutcome::Stored;
}
