#pragma once

#include "documents/Printer.h"
#include "views/EnhWidget.h"
#include "views/printing/PrintJob.h"

#include <QTimer>
#include <memory>

namespace Ui {
class PrintPanel;
}

/// What the print panels share: the program's one printer, a summary of what will be printed, and
/// the way from the print button through the printer's dialog to the pages.
class PrintPanel : public EnhWidget
{
    Q_OBJECT

public:
    PrintPanel(QWidget *parent, const char *name, Qt::WindowFlags flags);
    ~PrintPanel() override;

    /// Made on first use, because looking for printers can take seconds.
    static Printer *getPrinter();
    /// The printer's dialog. False when the user has cancelled.
    static bool setUpPrinter(QWidget *parent);

protected:
    /// Both for the paper that is chosen now. printPages() is false when nothing was printed.
    virtual QString summarize() const = 0;
    virtual bool printPages() = 0;

    /// \a preview may be null.
    void present(const QImage &preview = {});
    void showPreview(const QImage &preview);
    void refresh();
    void addOption(const QString &label, QWidget *field);

    static QSize getRoom() { return PrintJob::getRoom(*getPrinter()); }
    /// Names the selected 2D map.
    static PrintJob::Footer makeMapFooter(double scale);

    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void print();

    std::unique_ptr<Ui::PrintPanel> m_form;
    /// While the panel is open, the paper, the line and the map can change elsewhere.
    QTimer m_refreshing;
};
