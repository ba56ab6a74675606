/*
 * Edits one record at a time, a user in m_user or a group in m_group. A choice in the tree, a new
 * entry and closing all pass settleChanges() first, which compares the form with the snapshot that
 * showPage() took. Saving works on a copy and shows it again only on success, which renews the
 * snapshot. refillTree() then builds the tree with its signals blocked and marks the shown entry.
 */
#include "training/windows/users/WinVelmontUsers.h"

#include "training/windows/common/Prompts.h"
#include "training/windows/users/Passwords.h"

#include <QMetaProperty>

namespace {

using Form = Ui::GUI_VelmontUsers;

/// Calls \a link with each editor of the form and the getter and setter of the value that it shows.
template <class Link>
void forEachField(const Form &f, Link link)
{
    using U = SLUser;
    // showUser(), saveUser() and entries() all walk this list, so a field added here is shown,
    // saved and watched for changes at once. Group and password are not in it and are handled by
    // hand in those methods.
    link(f.leName, &U::getName, &U::setName);
    link(f.leFirstName, &U::getFirstName, &U::setFirstName);
    link(f.deBirthday, &U::getBirthday, &U::setBirthday);
    link(f.cbGender, &U::getGender, &U::setGender);
    link(f.sbWeight, &U::getWeight, &U::setWeight);
    link(f.sbHeight, &U::getHeight, &U::setHeight);
    link(f.leStreet, &U::getStreet, &U::setStreet);
    link(f.leCity, &U::getCity, &U::setCity);
    link(f.sbLimitPower, &U::getLimitPower, &U::setLimitPower);
    link(f.sbLimitPulse, &U::getLimitPulse, &U::setLimitPulse);
    link(f.sbLimitSpeed, &U::getLimitSpeed, &U::setLimitSpeed);
    link(f.sbMinPower, &U::getMinLimitPower, &U::setMinLimitPower);
    link(f.chRealistic, &U::isRealisticCalculation, &U::setRealisticCalculation);
    link(f.sbPowerFactor, &U::getPowerFactor, &U::setPowerFactor);
    link(f.chCrossIncline, &U::isEnableGradeFromPitchCross, &U::setEnableGradeFromPitchCross);
    link(f.cbRouteUnit, &U::getRouteUnit, &U::setRouteUnit);
    link(f.cbEnergyUnit, &U::getEnergyUnit, &U::setEnergyUnit);
    link(f.sbMemorySlot, &U::getMemorySlot, &U::setMemorySlot);
    link(f.leCustomName1, &U::getCustomName1, &U::setCustomName1);
    link(f.leCustomName2, &U::getCustomName2, &U::setCustomName2);
    link(f.leCustomName3, &U::getCustomName3, &U::setCustomName3);
    link(f.leCustomName4, &U::getCustomName4, &U::setCustomName4);
    link(f.leCustomValue1, &U::getCustomValue1, &U::setCustomValue1);
    link(f.leCustomValue2, &U::getCustomValue2, &U::setCustomValue2);
    link(f.leCustomValue3, &U::getCustomValue3, &U::setCustomValue3);
    link(f.leCustomValue4, &U::getCustomValue4, &U::setCustomValue4);
}

/// The property that holds what the user has entered.
const char *entryOf(const QWidget *editor)
{
    // The user property of a combo box is its text, but the record is linked with the position of
    // the choice. A line edit gives "text" here, a check box "checked".
    return qobject_cast<const QComboBox *>(editor) ? "currentIndex"
                                                   : editor->metaObject()->userProperty().name();
}

/// The root for -1.
SLUserGroup groupOf(int id)
{
    SLUserGroup group;
    group.load(id);
    return group;
}

} // namespace

WinVelmontUsers::WinVelmontUsers(QWidget *parent) : VelmontDialog(parent)
{
    setupUi(this);
    connect(pbNewUser, &QPushButton::clicked, this, &WinVelmontUsers::slotNewUser);
    connect(pbNewGroup, &QPushButton::clicked, this, &WinVelmontUsers::slotNewGroup);
    connect(pbSave, &QPushButton::clicked, this, &WinVelmontUsers::slotSave);
    connect(pbDelete, &QPushButton::clicked, this, &WinVelmontUsers::slotDelete);
    connect(chPassword, &QCheckBox::toggled, lePassword, &QWidget::setEnabled);
    connect(chRealistic, &QCheckBox::toggled, sbPowerFactor, &QWidget::setEnabled);
    // The connections above act only when a box changes, so the state that fits unticked boxes is
    // set by hand.
    lePassword->setEnabled(false);
    sbPowerFactor->setEnabled(false);
    // Queued: saving fills the tree anew, which must not happen inside its own signal.
    connect(tree, &QTreeWidget::itemSelectionChanged, this, &WinVelmontUsers::followTree,
            Qt::QueuedConnection);

    // The page comes first, because refillTree() looks at it to decide what to select.
    showPage(emptyPage);
    refillTree();
}

void WinVelmontUsers::reject()
{
    // accept() leads here too. A cancelled question or a failed save keeps the dialog open.
    if (settleChanges())
        VelmontDialog::reject();
}

/// Leaves the entry of the page shown selected.
void WinVelmontUsers::refillTree()
{
    // Otherwise followTree() would take the changes made by filling for a choice of the user.
    const QSignalBlocker blocker(tree);
    tree->fill(true);
    if (pages->currentWidget() == userPage)
        tree->setCurrentUser(m_user.getID());
    else if (pages->currentWidget() == groupPage)
        tree->setCurrentGroup(m_group.getID());
}

void WinVelmontUsers::followTree()
{
    // Read before settleChanges(), because a save in there fills the tree anew and selects the
    // saved entry instead of the one just clicked.
    const int userId = tree->currentUserId(), groupId = tree->currentGroupId();
    if (settleChanges()) {
        SLUser user;
        user.load(userId);
        if (user.isValid())
            showUser(user);
        else if (groupId >= 0)
            showGroup(groupOf(groupId));
    }
    // Brings the tree back in line with the page. If user 5 is shown, 8 is clicked and the
    // question is cancelled, the tree says 8 but m_user 5, so 5 is selected again.
    if (tree->currentUserId() != m_user.getID() || tree->currentGroupId() != m_group.getID())
        refillTree();
}

/// False when the user wants to go on with the page.
bool WinVelmontUsers::settleChanges()
{
    // Values are compared, not keystrokes: an edit that was taken back is no change.
    if (entries() == m_entriesShown)
        return true;
    const auto answer = Prompts::ask(this, tr("Sollen die Änderungen gespeichert werden?"));
    // Yes counts only if the save succeeds, so a missing name holds the caller up just like a
    // cancel.
    return answer == Prompts::No || (answer == Prompts::Yes && slotSave());
}

QVariantList WinVelmontUsers::entries() const
{
    // Both pages are read, whichever is shown. The ticked password box alone counts as a change,
    // so the password itself is not needed here.
    QVariantList values{leGroupName->text(), cbGroup->currentIndex(), chPassword->isChecked()};
    forEachField(*this,
                 [&](QWidget *editor, auto, auto) { values += editor->property(entryOf(editor)); });
    return values;
}

void WinVelmontUsers::showUser(const SLUser &user)
{
    m_user = user;
    m_group = {};
    forEachField(*this, [&](QWidget *editor, auto get, auto) {
        editor->setProperty(entryOf(editor), (user.*get)());
    });
    // With the box unticked saveUser() leaves the password as it is.
    chPassword->setChecked(false);
    lePassword->clear();

    cbGroup->clear();
    cbGroup->addItem(tr("keine"), -1);
    for (const auto &[id, path] : tree->groups())
        cbGroup->addItem(path, id);
    // findData() gives -1 for a group that is not listed, which becomes 0, the entry for none.
    // With groups 4 and 9 listed in this order, 9 is at index 2.
    cbGroup->setCurrentIndex(std::max(0, cbGroup->findData(user.getGroupID())));
    showPage(userPage);
}

void WinVelmontUsers::showGroup(const SLUserGroup &group)
{
    m_user = {};
    m_group = group;
    leGroupName->setText(group.getName());
    showPage(groupPage);
}

void WinVelmontUsers::showPage(QWidget *page)
{
    pages->setCurrentWidget(page);
    pbSave->setEnabled(page != emptyPage);
    pbDelete->setEnabled(m_user.isValid() || m_group.isValid());
    // Callers must fill the fields before showPage(); a field set afterwards would look like an
    // edit.
    m_entriesShown = entries();
}

void WinVelmontUsers::slotNewUser()
{
    if (!settleChanges())
        return;
    // The new user joins the group shown, or that of the user shown. This must be read before
    // showUser() replaces both records.
    const SLUserGroup group = m_group.isValid() ? m_group : groupOf(m_user.getGroupID());
    SLUser user;
    user.setDefaults();
    user.setPassword("");
    user.setGroup(&group);
    showUser(user);
    refillTree();
    tabs->setCurrentWidget(personTab);
    leName->setFocus();
}

void WinVelmontUsers::slotNewGroup()
{
    if (!settleChanges())
        return;
    // Kept for saveGroup(), because showGroup() overwrites m_group with the empty new one.
    m_parentOfNewGroup = m_group;
    showGroup({});
    refillTree();
    leGroupName->setFocus();
}

bool WinVelmontUsers::slotSave()
{
    const bool isUser = pages->currentWidget() == userPage;
    if ((isUser ? leName : leGroupName)->text().trimmed().isEmpty()) {
        Prompts::warn(this, tr("Bitte geben Sie einen Namen ein!"));
        return false;
    }
    if (isUser && chPassword->isChecked() && !Passwords::isLongEnough(this, lePassword->text()))
        return false;
    if (!(isUser ? saveUser() : saveGroup())) {
        Prompts::warn(this, tr("Der Eintrag konnte nicht gespeichert werden!"));
        return false;
    }
    // The name or the group may have changed, and a new entry is not in the tree yet.
    refillTree();
    return true;
}

bool WinVelmontUsers::saveUser()
{
    // If the save fails, m_user is still unchanged and the entries stay in the form for another
    // try.
    SLUser user = m_user;
    forEachField(*this, [&](const QWidget *editor, auto get, auto set) {
        using Value = std::decay_t<decltype((user.*get)())>;
        (user.*set)(editor->property(entryOf(editor)).value<Value>());
    });
    if (chPassword->isChecked())
        user.setPassword(lePassword->text());
    // The id that showUser() attached to the entry, -1 for none, not its position in the list.
    const SLUserGroup group = groupOf(cbGroup->currentData().toInt());
    user.setGroup(&group);

    // A valid record is saved in place, a new one is created; a negative result of create() counts
    // as failure.
    if (user.isValid() ? !user.save() : user.create(leName->text(), &group) < 0)
        return false;
    showUser(user);
    return true;
}

bool WinVelmontUsers::saveGroup()
{
    SLUserGroup group = m_group;
    group.setName(leGroupName->text());
    // The parent matters only when the group is created.
    if (group.isValid() ? !group.save()
                        : group.create(leGroupName->text(), &m_parentOfNewGroup) < 0)
        return false;
    showGroup(group);
    return true;
}

void WinVelmontUsers::slotDelete()
{
    const QString question =
        m_user.isValid()
            ? tr("Soll \"%1\" mit allen Trainings gelöscht werden?").arg(userCaption(m_user))
            : tr("Soll die Gruppe \"%1\" gelöscht werden? Ihre Mitglieder bleiben erhalten.")
                  .arg(m_group.getName());
    if (!Prompts::confirm(this, question))
        return;

    // Sent before the removal, so that directly connected listeners are done with the user when
    // remove() starts.
    if (m_user.isValid())
        emit aboutToDeleteUser(m_user.getID());
    if (!(m_user.isValid() ? m_user.remove() : m_group.remove()))
        return Prompts::warn(this, tr("Der Eintrag konnte nicht gelöscht werden!"));
    // The new snapshot also drops unsaved entries, so no question about them follows.
    showPage(emptyPage);
    refillTree();
}
