#pragma once

#include "documents/HoldsChanges.h"
#include "training/database/SLUser.h"
#include "training/database/SLUserGroup.h"
#include "training/windows/common/VelmontDialog.h"
#include "ui_GUI_VelmontUsers.h"

/// Makes, changes and deletes users and groups. No change is lost without a question.
class WinVelmontUsers : public VelmontDialog, public HoldsChanges, public Ui::GUI_VelmontUsers
{
    Q_OBJECT

public:
    explicit WinVelmontUsers(QWidget *parent);

    void accept() override { reject(); }
    void reject() override;
    bool settleChanges() override;

signals:
    void aboutToDeleteUser(int id);

public slots:
    void slotNewUser();
    void slotNewGroup();
    bool slotSave();
    void slotDelete();

private:
    void followTree();
    void refillTree();
    void showUser(const SLUser &user);
    void showGroup(const SLUserGroup &group);
    void showPage(QWidget *page);
    bool saveUser();
    bool saveGroup();
    QVariantList entries() const;

    // The record of the page shown; not valid while it is new.
    SLUser m_user;
    SLUserGroup m_group;
    SLUserGroup m_parentOfNewGroup;
    QVariantList m_entriesShown;
};
