#include "HalcyonGui/pages/WinTextEditorDialog.h"

#include <QFontDatabase>

namespace {

/// In the order of the buttons.
constexpr Qt::AlignmentFlag alignments[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight,
                                            Qt::AlignJustify};

void showState(QAbstractButton *button, bool on)
{
    const QSignalBlocker quiet(button);
    button->setChecked(on);
}

} // namespace

QString WinTextEditorDialog::editText(const QString &text, QWidget *parent)
{
    WinTextEditorDialog dialog(parent);
    dialog.setWindowTitle("Richtext Editor");
    dialog.resize(800, 600);
    dialog.setText(text);
    return dialog.exec() == Accepted ? dialog.text() : QString();
}

WinTextEditorDialog::WinTextEditorDialog(QWidget *parent, Qt::WindowFlags flags)
    : GUI_TextEditorDialog(parent, flags)
{
    fontComboBox->addItems(QFontDatabase().families());
    for (const int points : QFontDatabase::standardSizes())
        fontsizeComboBox->addItem(QString::number(points));
    showFormatAtCursor();

    connect(textcolorPickFrame, &QColorPickFrame::sigColorChanged, this,
            &WinTextEditorDialog::slotTextColorChanged);
    connect(descriptionTextEdit, &QTextEdit::currentCharFormatChanged, this,
            &WinTextEditorDialog::showFormatAtCursor);
    for (const auto signal :
         {&QTextEdit::cursorPositionChanged, &QTextEdit::selectionChanged, &QTextEdit::textChanged})
        connect(descriptionTextEdit, signal, this, &WinTextEditorDialog::showFormatAtCursor);
}

void WinTextEditorDialog::setText(const QString &text)
{
    descriptionTextEdit->replaceText(text);
    descriptionTextEdit->setFocus();
}

void WinTextEditorDialog::slotAlignChanged(int button)
{
    if (button >= 0 && button < int(std::size(alignments)))
        descriptionTextEdit->setAlignment(alignments[button]);
}

void WinTextEditorDialog::slotBold(bool on)
{
    descriptionTextEdit->setFontWeight(on ? QFont::Bold : QFont::Normal);
}

void WinTextEditorDialog::slotFontChanged(const QString &family)
{
    QTextCharFormat format;
    format.setFontFamily(family);
    format.setFontFamilies({family}); // loaded text has this list, which would win
    descriptionTextEdit->mergeCurrentCharFormat(format);
    descriptionTextEdit->setFocus();
}

void WinTextEditorDialog::slotFontsizeChanged(const QString &points)
{
    if (points.toInt() > 0)
        descriptionTextEdit->setFontPointSize(points.toInt());
    showFormatAtCursor();
    descriptionTextEdit->setFocus();
}

void WinTextEditorDialog::slotTextColorChanged()
{
    descriptionTextEdit->setTextColor(textcolorPickFrame->getColor());
}

void WinTextEditorDialog::fontChanged(const QFont &font)
{
    fontComboBox->setEditText(font.family());
    fontsizeComboBox->setEditText(
        QString::number(font.pointSize() > 0 ? font.pointSize() : QFontInfo(font).pointSize()));
    showState(boldButton, font.bold());
    showState(italicButton, font.italic());
    showState(underlineButton, font.underline());
}

void WinTextEditorDialog::alignmentChanged(int alignment)
{
    const auto found = std::find_if(std::begin(alignments), std::end(alignments),
                                    [&](int flag) { return alignment & flag; });
    alignButtonGroup->button(found == std::end(alignments) ? 0 : int(found - alignments))
        ->setChecked(true);
}

void WinTextEditorDialog::showFormatAtCursor()
{
    fontChanged(descriptionTextEdit->currentFont().resolve(descriptionTextEdit->font()));
    alignmentChanged(int(descriptionTextEdit->alignment()));
    const QSignalBlocker quiet(textcolorPickFrame);
    textcolorPickFrame->setColor(descriptionTextEdit->textColor());
}
