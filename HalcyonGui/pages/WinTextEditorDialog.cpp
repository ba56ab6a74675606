#include "HalcyonGui/pages/WinTextEditorDialog.h"

#include <QFontDatabase>
#include <QMessageBox>
#include <QTextBlock>

namespace {

/// In the order of the buttons.
constexpr Qt::AlignmentFlag alignments[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight,
                                            Qt::AlignJustify};

void showState(QAbstractButton *button, bool on)
{
    const QSignalBlocker quiet(button);
    button->setChecked(on);
}

/// With the entry that has the text, in capitals or not: the box would report it as chosen when the
/// focus leaves it.
void showText(QComboBox *box, const QString &text)
{
    const int entry = box->findText(text, Qt::MatchFixedString);
    box->setCurrentIndex(entry);
    if (entry < 0)
        box->setEditText(text);
}

/// A size relative to the normal one, as a heading has it, or one in pixels would win.
QTextCharFormat withPointSize(QTextCharFormat format, int points)
{
    format.clearProperty(QTextFormat::FontSizeAdjustment);
    format.clearProperty(QTextFormat::FontPixelSize);
    format.setFontPointSize(points);
    return format;
}

/// Of the selection, or else of what is typed next.
void setPointSize(QTextEdit &editor, int points)
{
    QTextCursor cursor = editor.textCursor();
    const int start = cursor.selectionStart(), end = cursor.selectionEnd();
    cursor.beginEditBlock();
    QTextBlockFormat noHeading; // it keeps its look; read again, a heading has one size throughout
    noHeading.setHeadingLevel(0);
    cursor.mergeBlockFormat(noHeading);
    for (QTextBlock block = editor.document()->findBlock(start);
         block.isValid() && block.position() < end; block = block.next()) {
        for (const QTextLayout::FormatRange &run : block.textFormats()) {
            cursor.setPosition(qBound(start, block.position() + run.start, end));
            cursor.setPosition(qBound(start, block.position() + run.start + run.length, end),
                               QTextCursor::KeepAnchor);
            cursor.setCharFormat(withPointSize(run.format, points));
        }
    }
    if (start < end)
        editor.setFontPointSize(points); // for the empty lines
    cursor.endEditBlock();
    if (start == end)
        editor.setCurrentCharFormat(withPointSize(editor.currentCharFormat(), points));
}

} // namespace

QString WinTextEditorDialog::editText(const QString &text, QWidget *parent)
{
    WinTextEditorDialog dialog(parent);
    dialog.setWindowTitle("Richtext Editor");
    dialog.resize(800, 600);
    dialog.setText(text);
    dialog.m_textBefore = dialog.text();
    if (dialog.exec() != Accepted)
        return {};
    return dialog.isEdited() ? dialog.text() : text;
}

bool WinTextEditorDialog::mayDropText(QWidget *parent)
{
    return QMessageBox::question(parent, tr("Beschreibung"),
                                 tr("Der geänderte Text ist nicht gespeichert.\n"
                                    "Soll er verworfen werden?"),
                                 QMessageBox::Yes | QMessageBox::No, QMessageBox::No)
           == QMessageBox::Yes;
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
    descriptionTextEdit->setReadOnly(!descriptionTextEdit->isWhole());
    descriptionTextEdit->setFocus();
}

void WinTextEditorDialog::accept()
{
    if (!isEdited() || descriptionTextEdit->canShowAgain()
        || QMessageBox::question(this, tr("Beschreibung"),
                                 tr("Der Text ist so umfangreich, dass er später nur noch zum Teil "
                                    "gezeigt wird und nicht mehr geändert werden kann.\n"
                                    "Soll er trotzdem übernommen werden?"),
                                 QMessageBox::Yes | QMessageBox::No, QMessageBox::No)
               == QMessageBox::Yes)
        GUI_TextEditorDialog::accept();
}

void WinTextEditorDialog::reject()
{
    if (settleChanges())
        GUI_TextEditorDialog::reject();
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
        setPointSize(*descriptionTextEdit, points.toInt());
    showFormatAtCursor();
    descriptionTextEdit->setFocus();
}

void WinTextEditorDialog::slotTextColorChanged()
{
    descriptionTextEdit->setTextColor(textcolorPickFrame->getColor());
}

void WinTextEditorDialog::fontChanged(const QFont &font)
{
    showText(fontComboBox, font.family());
    showText(fontsizeComboBox, QString::number(font.pointSize() > 0 ? font.pointSize()
                                                                    : QFontInfo(font).pointSize()));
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
