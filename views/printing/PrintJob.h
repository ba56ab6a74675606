#pragma once

#include <QCoreApplication>
#include <QProgressDialog>
#include <QTemporaryDir>
#include <functional>
#include <vector>

class Printer;
class QPrinter;

/// Collects pages, with a progress dialog, and prints them when all are there: a print that is
/// cancelled or fails wastes no paper and leaves an older file as it was. Pictures wait on the
/// disk.
///
/// Every operation is false when the user has cancelled, or after he was told of a failure.
class PrintJob
{
    Q_DECLARE_TR_FUNCTIONS(PrintJob)

public:
    /// The two lines below a page's picture.
    struct Footer
    {
        QString caption, scale;   ///< left and right
        QString copyright, place; ///< smaller, below them
        int textSize = 12;        ///< points
    };
    /// Draws into a rectangle of the printer's pixels.
    using Drawing = std::function<bool(QPainter &, const QRectF &)>;

    /// The largest picture that a page holds, in the pixels of printed pictures.
    static QSize getRoom(const Printer &printer);
    static QString describeScale(double scale);

    PrintJob(Printer &printer, QWidget *parent, int pageCount);

    /// A null \a picture is one for which the graphics memory was too small.
    bool addPage(const QImage &picture, const Footer &footer);
    bool addPage(const QSize &size, Drawing drawing, const Footer &footer);
    bool print();

private:
    struct Page
    {
        QSize size;
        Drawing drawing;
        Footer footer;
    };

    bool paintPages(QPrinter &device);
    bool fail(const QString &message);

    Printer &m_printer;
    QProgressDialog m_progress;
    QTemporaryDir m_spool;
    std::vector<Page> m_pages;
};
