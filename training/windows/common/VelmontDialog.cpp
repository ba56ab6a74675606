/*
 * Ties the panel buttons to a dialog for the time it is visible. The constructor connects the
 * executer's four signals to virtual slots, so a derived dialog changes a button by overriding its
 * slot. setVisible() is where the buttons are taken and given back, since showing and hiding pass
 * through it however the dialog was opened.
 */
#include "training/windows/common/VelmontDialog.h"

#include "training/windows/common/Pictures.h"
#include "training/windows/common/TreeItems.h"

VelmontDialog::VelmontDialog(QWidget *parent, Qt::WindowFlags flags) : QDialog(parent, flags)
{
    setWindowIcon(trainingIcon("velmont"));
    // Closing this dialog as the last window must not end the application.
    setAttribute(Qt::WA_QuitOnClose, false);
    connect(&m_executer, &KeyMapperExecuter::onButton1, this, &VelmontDialog::keyButton1);
    connect(&m_executer, &KeyMapperExecuter::onButton2, this, &VelmontDialog::keyButton2);
    connect(&m_executer, &KeyMapperExecuter::onButton3, this, &VelmontDialog::keyButton3);
    connect(&m_executer, &KeyMapperExecuter::onButton4, this, &VelmontDialog::keyButton4);
}

void VelmontDialog::setVisible(bool visible)
{
    // QDialog centres itself over its parent's window and on the screen unless it was moved.
    if (visible && !isVisible())
        setAttribute(Qt::WA_Moved, false);
    QDialog::setVisible(visible);

    // The hints are sent after activate(), from the stored set, so those chosen while the dialog
    // was hidden appear now.
    if (visible) {
        m_executer.activate();
        m_executer.setKeyHints(m_hints[0], m_hints[1], m_hints[2], m_hints[3]);
    } else {
        m_executer.deactivate();
    }
}

// Can be called at any time: a hidden dialog just remembers the codes and leaves the panel alone.
void VelmontDialog::setKeyHints(int hint1, int hint2, int hint3, int hint4)
{
    m_hints = {hint1, hint2, hint3, hint4};
    if (m_executer.isActive())
        m_executer.setKeyHints(hint1, hint2, hint3, hint4);
}

void VelmontDialog::moveSelection(int step)
{
    // A tree with the focus wins over the first one found among the children.
    auto *tree = qobject_cast<QTreeWidget *>(focusWidget());
    if (tree || (tree = findChild<QTreeWidget *>()))
        stepThroughTree(tree, step);
    else
        focusNextPrevChild(step > 0);
}

void VelmontDialog::keyButton1(bool press)
{
    if (!press)
        moveSelection(-1);
}

void VelmontDialog::keyButton2(bool press)
{
    if (!press)
        reject();
}

void VelmontDialog::keyButton3(bool press)
{
    if (!press)
        moveSelection(1);
}

void VelmontDialog::keyButton4(bool press)
{
    if (!press)
        accept();
}
