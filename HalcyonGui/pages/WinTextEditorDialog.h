#pragma once

#include "HalcyonGui/pages/GUI_TextEditorDialog.h"
#include "documents/HoldsChanges.h"

/// The editor for a formatted text, such as the description of a project.
class WinTextEditorDialog : public GUI_TextEditorDialog, public HoldsChanges
{
    Q_OBJECT

public:
    /// Lets the user edit \a text. The result is rich text, or \a text itself when he has changed
    /// nothing; null when he has cancelled.
    static QString editText(const QString &text, QWidget *parent = nullptr);

    /// Whether the user gives up a text that he has changed and not saved.
    static bool mayDropText(QWidget *parent);

    explicit WinTextEditorDialog(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    /// Rich or plain. One of which only the beginning can be shown can't be edited.
    void setText(const QString &text);
    QString text() const { return descriptionTextEdit->text(); }
    bool isEdited() const { return descriptionTextEdit->isWhole() && text() != m_textBefore; }

    bool settleChanges() override { return !isEdited() || mayDropText(this); }
    void accept() override;
    void reject() override;

private slots:
    void slotUndo() override { descriptionTextEdit->undo(); }
    void slotRedo() override { descriptionTextEdit->redo(); }
    void slotCut() override { descriptionTextEdit->cut(); }
    void slotCopy() override { descriptionTextEdit->copy(); }
    void slotPaste() override { descriptionTextEdit->paste(); }
    void slotAlignChanged(int button) override;
    void slotBold(bool on) override;
    void slotUnderline(bool on) override { descriptionTextEdit->setFontUnderline(on); }
    void slotItalic(bool on) override { descriptionTextEdit->setFontItalic(on); }
    void slotFontChanged(const QString &family) override;
    void slotFontsizeChanged(const QString &points) override;
    void slotTextColorChanged();

    // The controls follow the cursor, without formatting anything themselves.
    void fontChanged(const QFont &font);
    void alignmentChanged(int alignment);

    void slotSave() override { accept(); }
    void slotCancel() override { reject(); }

private:
    void showFormatAtCursor();

    QString m_textBefore;
};
