#pragma once

#include "HalcyonGui/pages/GUI_TextEditorDialog.h"

/// The editor for a formatted text, such as the description of a project.
class WinTextEditorDialog : public GUI_TextEditorDialog
{
    Q_OBJECT

public:
    /// Lets the user edit \a text. The result is rich text, or \a text itself when he has changed
    /// nothing; null when he has cancelled.
    static QString editText(const QString &text, QWidget *parent = nullptr);

    explicit WinTextEditorDialog(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    /// Rich or plain. One of which only the beginning can be shown can't be edited.
    void setText(const QString &text);
    QString text() const { return descriptionTextEdit->toHtml(); }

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
};
