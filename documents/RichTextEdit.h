#pragma once

#include <QTextEdit>

/// Shows and edits rich text that comes from a file, in a RichTextDocument.
class RichTextEdit : public QTextEdit
{
public:
    explicit RichTextEdit(QWidget *parent = nullptr);

    /// setText() for a field that shows one text after the other: the old pictures make room.
    void replaceText(const QString &text);

protected:
    QMimeData *createMimeDataFromSelection() const override;
};
