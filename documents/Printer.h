#pragma once

#include <QCoreApplication>
#include <QDateTime>
#include <QPrinter>
#include <functional>

/// A printer or a PDF file, as the user has chosen. A file is replaced only with his consent, and
/// only by a whole one.
class Printer : public QPrinter
{
    Q_DECLARE_TR_FUNCTIONS(Printer)

public:
    enum PageChoice { AllPages, PageRanges };

    Printer() : QPrinter(ScreenResolution) {}

    /// The printer's dialog, which asks before a file is replaced. False when he has cancelled.
    bool setUp(QWidget *parent, PageChoice choice = PageRanges);
    /// For a print that does not follow setUp() at once: shows the dialog when there is neither a
    /// printer nor a file yet, and asks when it would replace a file that the dialog has not asked
    /// about. Whoever keeps that file chooses another in the dialog.
    bool mayPrint(QWidget *parent);

    /// The page as print() lays it out, with what a printer leaves white in landscape.
    QPageLayout printedLayout() const;

    /// \a paint draws all pages on the device that it is given, which has these settings. False
    /// when it fails or the pages did not arrive, in the queue or on the disk; an older file is
    /// then as it was.
    [[nodiscard]] bool print(const std::function<bool(QPrinter &)> &paint);

private:
    bool hasTarget() const { return outputFormat() == NativeFormat || !outputFileName().isEmpty(); }
    void layOut(const QPageLayout &page);
    bool printOnPaper(const std::function<bool(QPrinter &)> &paint);

    QDateTime m_givenUp; ///< tells the file that he has agreed to replace: its last change
};
