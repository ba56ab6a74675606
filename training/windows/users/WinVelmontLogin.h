#pragma once

#include "training/windows/common/VelmontDialog.h"
#include "ui_GUI_VelmontLogin.h"

/// Asks who trains, for his password and on which device; or lets several users be picked.
class WinVelmontLogin : public VelmontDialog, public Ui::GUI_VelmontLogin
{
    Q_OBJECT

public:
    enum Purpose { LogIn, PickSeveral };

    WinVelmontLogin(Purpose purpose, QWidget *parent);

    void accept() override;

    /// One after a login.
    QList<int> userIds() const { return tree->selectedUserIds(); }
    int deviceHandle() const; ///< -1 for none

protected:
    void keyPressEvent(QKeyEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void slotNewUser();
    bool admit(int userId);

    Purpose m_purpose;
};
