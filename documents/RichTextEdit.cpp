#include "documents/RichTextEdit.h"

#include "documents/RichTextDocument.h"

#include <QDropEvent>
#include <QMessageBox>
#include <QMimeData>
#include <QTextDocumentFragment>
#include <QTimer>

RichTextEdit::RichTextEdit(QWidget *parent) : QTextEdit(parent)
{
    setDocument(new RichTextDocument(this));
}

void RichTextEdit::replaceText(const QString &text)
{
    m_isWhole = richDocument().setText(text);
    moveCursor(QTextCursor::Start);
}

QString RichTextEdit::text() const
{
    return richDocument().withOwnNames(toHtml());
}

bool RichTextEdit::canShowAgain()
{
    return richDocument().tryOut(text(), true, RichTextDocument::patienceToShow).has_value();
}

/// Without the usual third form, an office document, for which every picture's file is read anew.
QMimeData *RichTextEdit::createMimeDataFromSelection() const
{
    const QTextDocumentFragment selection = textCursor().selection();
    auto *data = new QMimeData;
    data->setHtml(richDocument().withOwnNames(selection.toHtml("utf-8")));
    data->setText(selection.toPlainText());
    return data;
}

void RichTextEdit::insertFromMimeData(const QMimeData *source)
{
    if (isReadOnly())
        return;
    if (const auto text = m_dropped ? m_dropped : tryOut(*source)) {
        source->hasHtml() ? insertHtml(*text) : insertPlainText(*text);
        ensureCursorVisible();
    }
}

/// What can't be inserted stays where it was: a text that is moved goes there first.
void RichTextEdit::dropEvent(QDropEvent *event)
{
    m_dropped = tryOut(*event->mimeData());
    if (m_dropped) {
        QTextEdit::dropEvent(event);
        m_dropped.reset();
    } else {
        QDragLeaveEvent end;
        dragLeaveEvent(&end);
        event->ignore();
    }
}

/// What is inserted comes from outside, too. It goes in as a whole or not at all.
std::optional<QString> RichTextEdit::tryOut(const QMimeData &source)
{
    const bool isRich = source.hasHtml(); // also a picture that comes from a web page
    const bool isText = !source.text().isEmpty() || (isRich && !source.hasImage());
    std::optional<QString> text;
    if (isText)
        text = richDocument().tryOut(isRich ? source.html() : source.text(), isRich);
    if (!text && !source.formats().isEmpty()) {
        const QString reason =
            isText ? QObject::tr("Der Text ist zu umfangreich. Er wurde nicht eingefügt.")
                   : QObject::tr("Hier kann nur Text eingefügt werden.");
        // Later: while a text is dropped, the program that it comes from waits.
        QTimer::singleShot(0, this, [this, reason] {
            QMessageBox::information(this, QObject::tr("Beschreibung"), reason);
        });
    }
    return text;
}

RichTextDocument &RichTextEdit::richDocument() const
{
    return static_cast<RichTextDocument &>(*document());
}
