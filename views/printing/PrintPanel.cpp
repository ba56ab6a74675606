/*
 * Runs a print panel from its appearance to the printing. present() fills and shows it; from then
 * on a timer re-reads printer and summary until it is hidden. The print button and the Enter key
 * lead through the printer's dialog to printPages() of the derived class. Since the panels share
 * one printer, an orientation chosen in one holds for the others.
 */
#include "views/printing/PrintPanel.h"

#include "core/VersionControl.h"
#include "ui_PrintPanel.h"

#include <QApplication>
#include <QKeyEvent>

namespace {

constexpr QSize largestPreview(300, 300);

} // namespace

PrintPanel::PrintPanel(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : EnhWidget(parent, name, flags), m_form(std::make_unique<Ui::PrintPanel>())
{
    m_form->setupUi(this);
    connect(m_form->printButton, &QPushButton::clicked, this, &PrintPanel::print);
    connect(m_form->closeButton, &QPushButton::clicked, this, &QWidget::close);
    // activated() comes from the user's choice alone, so setCurrentIndex() in refresh() does not
    // lead back here. The entries must stand in the order of QPageLayout::Orientation, portrait
    // first.
    connect(m_form->orientation, qOverload<int>(&QComboBox::activated), this, [this](int index) {
        getPrinter()->setPageOrientation(QPageLayout::Orientation(index));
        refresh();
    });
    m_refreshing.setInterval(300);
    connect(&m_refreshing, &QTimer::timeout, this, [this] {
        if (!QApplication::activeModalWidget()) // the view may be drawing pages behind it
            refresh();
    });
}

// Defined here because unique_ptr needs the complete Ui::PrintPanel to delete it.
PrintPanel::~PrintPanel() = default;

Printer *PrintPanel::getPrinter()
{
    static auto *const printer = new Printer;
    return printer;
}

bool PrintPanel::setUpPrinter(QWidget *parent)
{
    return getPrinter()->setUp(parent, Printer::AllPages);
}

void PrintPanel::present(const QImage &preview)
{
    showPreview(preview);
    // Calls the virtual summarize(), so a constructor of this class could not do it. Done before
    // show(), it spares the user an outdated text until the timer's first tick.
    refresh();
    show();
    raise();
    activateWindow();
}

void PrintPanel::showPreview(const QImage &preview)
{
    m_form->preview->setVisible(!preview.isNull());
    if (!preview.isNull()) {
        // Shrinks but does not enlarge: 1200 x 600 becomes 300 x 150, while 200 x 100 stays.
        m_form->preview->setPixmap(
            QPixmap::fromImage(preview.scaled(preview.size().boundedTo(largestPreview),
                                              Qt::KeepAspectRatio, Qt::SmoothTransformation)));
    }
}

void PrintPanel::refresh()
{
    m_form->orientation->setCurrentIndex(getPrinter()->pageLayout().orientation());
    m_form->summary->setText(summarize());
}

void PrintPanel::addOption(const QString &label, QWidget *field)
{
    QFormLayout &options = *m_form->options;
    // Looked up before the new row is added. The form must already have a last row with a widget
    // as its field.
    QWidget *above = options.itemAt(options.rowCount() - 1, QFormLayout::FieldRole)->widget();
    options.addRow(label, field);
    setTabOrder(above, field);
}

PrintJob::Footer PrintPanel::makeMapFooter(double scale)
{
    const VersionControl &installation = *VersionControl::instance();
    // In the order of Footer's members. The place is left to the caller, and the text size keeps
    // its default.
    return {installation.get2DDataSetName(), PrintJob::describeScale(scale),
            installation.getDataCopyright2D(), QString()};
}

void PrintPanel::print()
{
    // What the panel showed may have been withdrawn while the dialog was open.
    if (setUpPrinter(this) && isVisible() && printPages())
        hide();
}

void PrintPanel::showEvent(QShowEvent *event)
{
    EnhWidget::showEvent(event);
    m_refreshing.start();
}

void PrintPanel::hideEvent(QHideEvent *event)
{
    EnhWidget::hideEvent(event);
    m_refreshing.stop();
    // Two of this map are not two of every map. Merely minimised it is not hidden.
    if (isHidden())
        getPrinter()->setCopyCount(1);
}

void PrintPanel::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Escape)
        close();
    else if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        print();
    else
        EnhWidget::keyPressEvent(event);
}
