#pragma once

#include "training/windows/common/VelmontDialog.h"
#include "ui_GUI_VelmontPassword.h"

/// Lets a user change his password. Accepted means stored.
class WinVelmontPassword : public VelmontDialog, public Ui::GUI_VelmontPassword
{
    Q_OBJECT

public:
    WinVelmontPassword(int userId, QWidget *parent);

    void accept() override;

private:
    int m_userId;
};
