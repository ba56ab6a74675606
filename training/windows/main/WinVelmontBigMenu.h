#pragma once

#include "training/windows/common/VelmontDialog.h"

class QToolButton;

/// The commands that a rider needs, as large buttons to be worked with the panel keys.
class WinVelmontBigMenu : public VelmontDialog
{
    Q_OBJECT

public:
    WinVelmontBigMenu(const QList<QAction *> &actions, QWidget *parent);

    using VelmontDialog::open;
    /// True shows the actions that are enabled now, and does not block; false closes the menu.
    void open(bool on);

    void accept() override; ///< triggers the marked action

protected:
    void moveSelection(int step) override;

private:
    QList<QAction *> m_actions;
    QList<QAction *> m_offered;
    QList<QToolButton *> m_buttons; ///< one for each action offered
    int m_marked = 0;
};
