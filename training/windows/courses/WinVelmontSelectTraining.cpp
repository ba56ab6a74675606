/*
 * Fills a tree with the courses of one type, previews the current one and hands it over when the
 * user confirms. setMode() stores the type, then fillTree() builds folders from the course
 * manager's headers and selects an item, and that change of selection leads to
 * showCurrentCourse(). The tree items hold bare pointers to headers they don't own, so the tree is
 * emptied on hiding and setMode() has to run before the next use. New and adjusted courses are
 * saved through a callback given to the editing dialog. What lastCourseId() holds when the tree is
 * filled decides which course is selected.
 */
#include "training/windows/courses/WinVelmontSelectTraining.h"

#include "training/control/ProgramAdjustments.h"
#include "training/courses/CourseHeader.h"
#include "training/courses/SLCourseManager.h"
#include "training/courses/SLPath.h"
#include "training/database/SLUser.h"
#include "training/devices/DeviceBase.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/common/TreeItems.h"
#include "training/windows/courses/WinVelmontAdjustCourse.h"
#include "training/windows/courses/WinVelmontSaveCourse.h"
#include "training/windows/main/WinVelmontMain.h"
#include "training/windows/users/UserTree.h"

#include <QShowEvent>

namespace {

/// Ask again after every dialog: he may have been logged out meanwhile.
const SLUser *currentUser()
{
    return ApplicationProxy::instance()->getMainWindow()->currentUser();
}

const DeviceBase *currentDevice()
{
    return ApplicationProxy::instance()->getMainWindow()->currentDevice();
}

quint16 language()
{
    return ApplicationProxy::instance()->getLangID();
}

/// The headers of the host name no owner that could be trusted.
bool isOwnCourse(const CourseHeader *header)
{
    // A missing header and a missing user both give false. The const_cast only fits the list's
    // element type: contains() compares the pointers and changes nothing.
    return header && currentUser() && header->ownerUserId == currentUser()->getID()
           && !SLCourseManager::instance()->getHostCourses().contains(
               const_cast<CourseHeader *>(header));
}

// Looks among the direct children and makes the folder if there is none, so courses in "A/B" and
// "A/C" share one "A".
QTreeWidgetItem *subfolder(QTreeWidgetItem *parent, const QString &name)
{
    for (int i = 0; i < parent->childCount(); ++i) {
        auto *child = static_cast<TreeItemBase *>(parent->child(i));
        // The kind is compared too, lest a course be taken for a folder of the same name.
        if (child->getKind() == TreeItemBase::Folder && child->text(0) == name)
            return child;
    }
    return new TreeItemFolder(parent, name);
}

// Empty where the minute sets no such value; the callers count that as within range.
std::optional<double> loadOf(const SLPathPoint &minute, const DeviceBase &device)
{
    return device.getDeviceType() == DeviceKind::Treadmill ? minute.speed : minute.watt;
}

/// As it is written: watts are no levels for a rower.
bool canRideAll(const SLPath &program, const DeviceBase &device)
{
    // One minute out of range is enough to fail: with loads from 25 to 400, a single minute of 450
    // watts rules the program out. Inclines count only where the device has a real range of them,
    // so a device with equal limits isn't held against a hilly program.
    const ValueRange loads{device.getMinValue(), device.getMaxValue()};
    const ValueRange inclines{device.getMinIncline(), device.getMaxIncline()};
    const bool hasInclines = inclines.minimum < inclines.maximum;
    for (int i = 0; i < program.getPointCount(); ++i) {
        const SLPathPoint &minute = *program.getPoint(i);
        const std::optional<double> load = loadOf(minute, device);
        if ((load && !loads.contains(*load))
            || (hasInclines && minute.inclination && !inclines.contains(*minute.inclination)))
            return false;
    }
    return true;
}

/// As it would be ridden.
bool canRideAny(const SLPath &program, const DeviceBase &device)
{
    const ValueRange loads{device.getMinValue(), device.getMaxValue()};
    // A copy, because convertToLevels() works on the object it is given and the program passed in
    // belongs to the course manager.
    SLPath ridden = program;
    convertToLevels(ridden, device);
    for (int i = 0; i < ridden.getPointCount(); ++i) {
        const std::optional<double> load = loadOf(*ridden.getPoint(i), device);
        // One minute within range, or one without a load, is enough. A program without points
        // gives false here, but true in canRideAll().
        if (!load || loads.contains(*load))
            return true;
    }
    return false;
}

/// Whether the current device can do the program by that measure; any other course suits it.
bool suitsDevice(const CourseHeader &header, bool (*canRide)(const SLPath &, const DeviceBase &))
{
    const DeviceBase *device = currentDevice();
    // Asked before getPath(), so that neither case needs the course itself. Past this point, a
    // course that the manager can't deliver counts as unsuitable.
    if (!device || header.courseType == CourseType::Animation)
        return true;
    const SLPath *course = SLCourseManager::instance()->getPath(header.idText);
    // The regulator replaces the values of one with a fixed pulse.
    return course && (course->isFixTargetPulse() || canRide(*course, *device));
}

/// That of \a courseId. Else, of those that suit the device, the first that lies in no subfolder,
/// else the first.
QTreeWidgetItem *itemToBeginWith(QTreeWidget *tree, const QString &courseId)
{
    TreeItemFile *best = nullptr;
    // The flag must keep folders out of the loop, for the cast below takes each item for a file
    // without a check.
    for (QTreeWidgetItemIterator it(tree, QTreeWidgetItemIterator::Selectable); *it; ++it) {
        auto *file = static_cast<TreeItemFile *>(*it);
        if (file->course->idText == courseId)
            return file;
        // A file directly in a top folder has no grandparent. So a first match in
        // "Standardkurse/A" gives way to a later one directly in "Standardkurse", but never to
        // another in a subfolder. The device is asked last, as that may need the whole course. The
        // loop goes on after a good match since the wanted ID may still follow.
        if ((!best || (best->parent()->parent() && !file->parent()->parent()))
            && suitsDevice(*file->course, canRideAll))
            best = file;
    }
    return best;
}

QString lengthText(const SLPath &course)
{
    // One point is one minute: 45 points give "45 min".
    if (course.getCourseType() != CourseType::Animation)
        return WinVelmontSelectTraining::tr("%1 min").arg(course.getPointCount());

    // Without a user, a default SLUser supplies the unit.
    const SLUser units = currentUser() ? *currentUser() : SLUser();
    return (units.getRouteUnit() == 1 ? WinVelmontSelectTraining::tr("%L1 Meilen")
                                      : WinVelmontSelectTraining::tr("%L1 km"))
        .arg(units.convertDistance(course.getLength() / 1000), 0, 'f', 1);
}

} // namespace

// The save dialog is a child of this window, which deletes it; m_saveCourse needs no deletion of
// its own.
WinVelmontSelectTraining::WinVelmontSelectTraining(QWidget *parent)
    : TrainingWindow(parent, {}), m_saveCourse(new WinVelmontSaveCourse(this))
{
    setupUi(this);
    using Self = WinVelmontSelectTraining;
    connect(pbNext, &QPushButton::clicked, this, &Self::slotNext);
    connect(pbBack, &QPushButton::clicked, this, &Self::cancelled);
    connect(pbNew, &QPushButton::clicked, this, &Self::slotNew);
    connect(pbAdjust, &QPushButton::clicked, this, &Self::slotAdjust);
    connect(pbDelete, &QPushButton::clicked, this, &Self::slotDelete);
    connect(tree, &QTreeWidget::currentItemChanged, this, &Self::showCurrentCourse);
    // Queued: taking a course fills the tree anew.
    connect(tree, &QTreeWidget::activated, this, &Self::slotNext, Qt::QueuedConnection);
    // Both signals share one handler, which asks the item for its state. It passes that on to the
    // folder item, and leaves other items alone.
    for (auto signal : {&QTreeWidget::itemCollapsed, &QTreeWidget::itemExpanded}) {
        connect(tree, signal, this, [](QTreeWidgetItem *item) {
            if (auto *folder = dynamic_cast<TreeItemFolder *>(item))
                folder->setOpen(folder->isExpanded());
        });
    }

    // The hints are in the order of the buttons 1 to 4 and must match the handlers below: up,
    // back, down, apply.
    m_executer.setKeyHints(KeyHint::Up, KeyHint::Back, KeyHint::Down, KeyHint::Apply);
    m_executer.onRelease(1, [this] { stepThroughTree(tree, -1); });
    m_executer.onRelease(2, [this] { emit cancelled(); });
    m_executer.onRelease(3, [this] { stepThroughTree(tree, 1); });
    m_executer.onRelease(4, [this] { slotNext(); });
}

void WinVelmontSelectTraining::showEvent(QShowEvent *event)
{
    // Spontaneous events come from the window system, as when a minimised window is restored. The
    // buttons were not given up then, so they needn't be taken again.
    if (event->spontaneous())
        return;
    watchFrame();
    m_executer.activate();
}

void WinVelmontSelectTraining::hideEvent(QHideEvent *event)
{
    if (event->spontaneous())
        return;
    // Counterpart of activate() in showEvent(): a hidden window must not react to the panel
    // buttons.
    m_executer.deactivate();
    // The headers may be gone before the next setMode().
    const QSignalBlocker blocker(tree);
    // Blocked so that emptying the tree can't set off showCurrentCourse(). Labels and buttons
    // therefore keep their state until fillTree() runs again.
    tree->clear();
}

void WinVelmontSelectTraining::setMode(int courseType)
{
    // Must be set first, as fillTree() and lastCourseId() read it. A remembered course stays
    // selected if the device can do at least one of its minutes; otherwise the choice is made
    // again by the stricter canRideAll(), and may end with nothing selected.
    m_mode = courseType;
    fillTree();
    // What he has chosen himself may be too hard for his device here and there, but not all of it.
    if (currentHeader() && !suitsDevice(*currentHeader(), canRideAny))
        tree->setCurrentItem(itemToBeginWith(tree, {}));
}

// Returns the map's own entry, so callers can assign to it; a combination not met before gets an
// empty one. The entry depends on the mode, user and device at the moment of the call, so don't
// keep the reference across a dialog.
QString &WinVelmontSelectTraining::lastCourseId()
{
    const int studio = 0;
    return m_lastCourseIds[{m_mode, currentUser() ? currentUser()->getID() : studio,
                            currentDevice() ? currentDevice()->getDeviceType() : 0}];
}

void WinVelmontSelectTraining::fillTree()
{
    {
        // The block ends with these braces, because setCurrentItem() below has to reach
        // showCurrentCourse().
        const QSignalBlocker blocker(tree);
        tree->clear();
    }
    SLCourseManager *manager = SLCourseManager::instance();
    const bool isTreadmill =
        currentDevice() && currentDevice()->getDeviceType() == DeviceKind::Treadmill;
    const int pulseMode = isTreadmill ? SLCourseManager::AlsoSpeed : SLCourseManager::AlsoPower;
    addCourses(tr("Standardkurse"), manager->getStandardCourses(m_mode, pulseMode));
    if (const SLUser *user = currentUser())
        addCourses(userCaption(*user), manager->getUserCourses(m_mode, user, pulseMode));
    if (m_mode == CourseType::Animation)
        addCourses(tr("Karte"), manager->getHostCourses());
    tree->expandAll();

    // When no course fits, this sets null on a tree that has no current item. Nothing changes then
    // and no signal comes, hence the direct call below, which clears the labels and disables the
    // buttons.
    tree->setCurrentItem(itemToBeginWith(tree, lastCourseId()));
    if (!tree->currentItem())
        showCurrentCourse();
}

void WinVelmontSelectTraining::addCourses(const QString &folder,
                                          const QList<CourseHeader *> &headers)
{
    constexpr int mostLevels = 50; // the tree can't be as deep as a stranger's course may say
    // No empty top folder is made: showCurrentCourse() takes a tree without top items as the sign
    // that there are no courses.
    if (headers.isEmpty())
        return;
    auto *top = new TreeItemFolder(tree, folder);
    for (CourseHeader *header : headers) {
        QTreeWidgetItem *parent = top;
        // Empty parts are skipped, so "A//B/" gives A and B, and an empty directory puts the
        // course right under the top folder.
        const QStringList names = header->virtualDirectory.split('/', Qt::SkipEmptyParts);
        // Levels beyond the limit are dropped, not the course: one that names 60 folders lies in
        // the 50th.
        for (const QString &name : names.mid(0, mostLevels))
            parent = subfolder(parent, name);
        (new TreeItemFile(parent, header->displayName))->course = header;
    }
    // Sorted within this top folder only; the top folders keep the order in which fillTree() adds
    // them.
    top->sortChildren(0, Qt::AscendingOrder);
}

const CourseHeader *WinVelmontSelectTraining::currentHeader() const
{
    // Null for a folder as well as for no item at all.
    const auto *file = dynamic_cast<const TreeItemFile *>(tree->currentItem());
    return file ? file->course : nullptr;
}

void WinVelmontSelectTraining::showCurrentCourse()
{
    const CourseHeader *header = currentHeader();
    const SLPath *course = header ? SLCourseManager::instance()->getPath(header->idText) : nullptr;
    // With a folder or nothing selected the remembered ID stays, so a later fillTree() can return
    // to that course.
    if (header)
        lastCourseId() = header->idText;

    const QString nothing = tree->topLevelItemCount() > 0 ? "" : tr("Es gibt noch keinen Kurs.");
    lbName->setText(header ? header->displayName : nothing);
    lbLength->setText(course ? lengthText(*course) : "");
    constexpr int longestRemark = 5000;
    const QString remark =
        course ? course->getRemark(language()) + '\n' + course->getComment2(language()) : "";
    // Trimming removes the line break that is left over when one of the two texts is empty.
    lbRemark->setText(remark.trimmed().left(longestRemark));
    preview->showCourse(course);

    const bool mayEdit = currentUser() && m_mode != CourseType::Animation;
    // A header is enough here; whether the course can really be loaded is found out in
    // loadCurrentCourse().
    pbNext->setEnabled(header);
    pbNew->setEnabled(mayEdit);
    pbAdjust->setEnabled(mayEdit && header && header->customizable);
    // Doesn't depend on mayEdit: a user's own map course can be deleted, though not adjusted.
    pbDelete->setEnabled(isOwnCourse(header));
}

/// Null, and the user is told, for a course that can't be ridden.
SLPath *WinVelmontSelectTraining::loadCurrentCourse()
{
    const CourseHeader *header = currentHeader();
    if (!header)
        return nullptr;
    SLPath *course = SLCourseManager::instance()->getPath(header->idText);
    // A course without points is refused like a missing one, which keeps the promise made for
    // courseChosen().
    if (course && course->getPointCount() > 0)
        return course;
    Prompts::warn(this,
                  tr("Der Kurs \"%1\" konnte nicht geladen werden!").arg(header->displayName));
    return nullptr;
}

void WinVelmontSelectTraining::slotNext()
{
    // The queued call from the tree may arrive after the window was hidden, and must not start a
    // course then.
    if (const SLPath *course = isVisible() ? loadCurrentCourse() : nullptr)
        emit courseChosen(*course);
}

void WinVelmontSelectTraining::slotNew()
{
    SLPath course = WinVelmontAdjustCourse::newCourse(m_mode, currentDevice());
    const auto save = [this](SLPath &edited) { return saveAsNewCourse(edited); };
    // After a save, lastCourseId() holds the new course's ID, so fillTree() selects it.
    if (WinVelmontAdjustCourse(this, save).exec(&course, currentDevice()))
        fillTree();
}

void WinVelmontSelectTraining::slotAdjust()
{
    SLPath *stored = loadCurrentCourse();
    if (!stored)
        return;
    const auto save = [&](SLPath &edited) {
        // Decided at the moment of saving, not when the dialog opens, because the user may have
        // been logged out in between. A course that isn't his own is never overwritten but saved
        // as a new one.
        if (!isOwnCourse(currentHeader()))
            return saveAsNewCourse(edited);
        // The manager is handed its own object, so the edited values must be in it before the
        // update. If that fails, the former values are put back and memory keeps the state before
        // the edit.
        const SLPath former = std::exchange(*stored, edited);
        if (SLCourseManager::instance()->updateUserCourse(stored))
            return true;
        *stored = former;
        Prompts::warn(this, tr("Der Kurs konnte nicht gespeichert werden!"));
        return false;
    };
    // The dialog works on a copy, so cancelling leaves the manager's course as it was.
    SLPath course = *stored;
    if (WinVelmontAdjustCourse(this, save).exec(&course, currentDevice()))
        fillTree();
}

/// False when the user has cancelled, or it can't be written.
bool WinVelmontSelectTraining::saveAsNewCourse(SLPath &course)
{
    m_saveCourse->leName->setText(course.getName(language()));
    m_saveCourse->leVDir->setText(course.getVirtualDirectory());
    // The user is asked for again after the dialog, since a course can't be saved without an
    // owner.
    if (!m_saveCourse->exec() || !currentUser())
        return false;

    // The new name holds in every language.
    const QString remark = course.getRemark(language()), comment = course.getComment2(language());
    // Remark and comment had to be read before this clears the texts. Only their wording in the
    // present language is carried over.
    course.clearLanguageStrings();
    course.setName(m_saveCourse->leName->text());
    course.setRemark(remark);
    course.setComment2(comment);
    course.setVirtualDirectory(m_saveCourse->leVDir->text());
    // The manager keeps the object after a successful save, which is why release() comes only
    // then. On failure the unique_ptr still owns the copy and deletes it.
    auto copy = std::make_unique<SLPath>(course);
    if (!SLCourseManager::instance()->saveUserCourse(copy.get(), currentUser())) {
        Prompts::warn(this, tr("Der Kurs konnte nicht gespeichert werden!"));
        return false;
    }
    lastCourseId() = copy.release()->getIdString();
    return true;
}

void WinVelmontSelectTraining::slotDelete()
{
    const CourseHeader *header = currentHeader();
    if (!header
        || !Prompts::confirm(this, tr("Soll der Kurs \"%1\" gelöscht werden?").arg(lbName->text())))
        return;
    if (!SLCourseManager::instance()->deleteUserCourse(*header))
        return Prompts::warn(this, tr("Der Kurs konnte nicht gelöscht werden!"));
    // The deleted course's ID finds no item any more, so the selection falls to a course that
    // suits the device.
    fillTree();
}
