#pragma once

#include <QTextEdit>

/// Shows and edits rich text that comes from a file, in a RichTextDocument.
class RichTextEdit : public QTextEdit
{
public:
    explicit RichTextEdit(QWidget *parent = nullptr);

    /// In the place of setText(). Rich text that can't be laid out is shown as it is written, and
    /// of an endless one only the beginning.
    void replaceText(const QString &text);
    bool isWhole() const { return m_isWhole; }

protected:
    QMimeData *createMimeDataFromSelection() const override;

private:
    bool m_isWhole = true;
};
