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
    m_isWhole = richDocument().setText(text);
    moveCursor(QTextCursor::Start);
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

/// What is pasted comes from outside, too, and may name pictures.
void RichTextEdit::insertFromMimeData(const QMimeData *source)
{
    const QString plain = source->text();
    if (source->hasHtml() && richDocument().tryOut(source->html(), true))
        insertHtml(source->html());
    else
        insertPlainText(richDocument().tryOut(plain, false) ? plain
                                                            : RichTextDocument::beginningOf(plain));
    ensureCursorVisible();
}

RichTextDocument &RichTextEdit::richDocument()
{
    return static_cast<RichTextDocument &>(*document());
}
