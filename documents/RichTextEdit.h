#pragma once

#include <QTextEdit>

#include <optional>

class RichTextDocument;

/// Shows and edits rich text that comes from a file, in a RichTextDocument.
class RichTextEdit : public QTextEdit
{
public:
    explicit RichTextEdit(QWidget *parent = nullptr);

    /// In the place of setText(). A text that can't be laid out at once is shown as it is written,
    /// and of a long one only the beginning.
    void replaceText(const QString &text);
    /// Else what is shown must not take the place of the text.
    bool isWhole() const { return m_isWhole; }
    /// In the place of toHtml().
    QString text() const;
    /// Whether replaceText() could show what is here now.
    bool canShowAgain();

protected:
    QMimeData *createMimeDataFromSelection() const override;
    void insertFromMimeData(const QMimeData *source) override;
    void dropEvent(QDropEvent *event) override;

private:
    std::optional<QString> tryOut(const QMimeData &source);
    RichTextDocument &richDocument() const;

    std::optional<QString> m_dropped; ///< tried out, and about to be inserted
    bool m_isWhole = true;
};
