#pragma once

#include <QWidget>
#include <memory>

class QTextDocument;

/// The first page of an HTML text, as large as on paper.
class SLPrintViewer : public QWidget
{
    Q_OBJECT

public:
    explicit SLPrintViewer(QWidget *parent = nullptr);
    ~SLPrintViewer() override;

    void setDocument(const QString &html);

    /// \a html in this widget's font on pages of that size, its pictures from the install folder.
    std::unique_ptr<QTextDocument> layOut(const QString &html, const QSize &page) const;

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    std::unique_ptr<QTextDocument> m_document;
};
