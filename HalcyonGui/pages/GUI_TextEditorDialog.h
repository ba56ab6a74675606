/*
 * Builds the text editor's window and numbers its alignment buttons; a subclass does the editing
 * in the pure virtual slots.
 */
#pragma once

#include "ui_GUI_TextEditorDialog.h"

#include <QButtonGroup>
#include <QDialog>

/// The form of the rich-text editor.
class GUI_TextEditorDialog : public QDialog, protected Ui::GUI_TextEditorDialog
{
    Q_OBJECT

public:
    explicit GUI_TextEditorDialog(QWidget *parent = nullptr, Qt::WindowFlags flags = {})
        : QDialog(parent, flags)
    {
        setupUi(this);
        // The ids follow the order of the list: 0 left, 1 centre, 2 right, 3 justify.
        // slotAlignChanged() receives them, so another order would change what they mean.
        int id = 0;
        for (auto *button :
             {leftAlignButton, centerAlignButton, rightAlignButton, justifyAlignButton})
            alignButtonGroup->addButton(button, id++);
        // idClicked comes from clicks only, so checking a button from code doesn't call the slot.
        connect(alignButtonGroup, &QButtonGroup::idClicked, this,
                &GUI_TextEditorDialog::slotAlignChanged);
    }

public slots:
    virtual void slotUndo() = 0;
    virtual void slotRedo() = 0;
    virtual void slotCopy() = 0;
    virtual void slotCut() = 0;
    virtual void slotPaste() = 0;
    virtual void slotFontChanged(const QString &family) = 0;
    virtual void slotBold(bool on) = 0;
    virtual void slotItalic(bool on) = 0;
    virtual void slotUnderline(bool on) = 0;
    virtual void slotFontsizeChanged(const QString &points) = 0;
    virtual void slotCancel() = 0;
    virtual void slotSave() = 0;
    virtual void slotAlignChanged(int button) = 0;

protected slots:
    virtual void languageChange() { retranslateUi(this); }

protected:
    // Made before the constructor's body runs, which already fills it.
    QButtonGroup *const alignButtonGroup = new QButtonGroup(this);
};
