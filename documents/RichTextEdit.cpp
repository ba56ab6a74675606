#include "documents/RichTextEdit.h"

#include "documents/RichTextDocument.h"

#include <QMimeData>
#include <QTextDocumentFragment>

RichTextEdit::RichTextEdit(QWidget *parent) : QTextEdit(parent)
{
    setDocument(new RichTextDocument(this));
}

void RichTextEdit::replaceText(const QString &text)
{
    document()->clear();
    setWordWrapMode(QTextOption::WrapAnywhere); // until the words are known
    // Plain text keeps its blanks and line breaks as it is, and its lines can still be wrapped.
    const bool isRich = Qt::mightBeRichText(text) && RichTextDocument::canLayOut(text);
    const QString plain = RichTextDocument::beginningOf(text);
    if (isRich)
        setHtml(text);
    else
        setPlainText(plain);
    m_isWhole = isRich || plain == text;
    if (isRich || !RichTextDocument::hasEndlessWord(plain))
        setWordWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
}

/// Without the usual third form, an office document, for which every picture's file is read anew.
QMimeData *RichTextEdit::createMimeDataFromSelection() const
{
    const QTextDocumentFragment selection = textCursor().selection();
    auto *data = new QMimeData;
    data->setHtml(selection.toHtml("utf-8"));
    data->setText(selection.toPlainText());
    return data;
}
