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
    // Plain text keeps its blanks and line breaks as it is, and its lines can still be wrapped.
    if (Qt::mightBeRichText(text) && RichTextDocument::canLayOut(text))
        setHtml(text);
    else
        setPlainText(text);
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
