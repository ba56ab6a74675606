/*
 * Shows a protocol given as HTML in a scrolling preview and prints it on request. The HTML is kept
 * beside the preview because printing lays it out again for the size of the printer's page. Only a
 * successful print closes the window with accept(); a refusal, a cancelled setup or a failure
 * leaves it open.
 */
#include "training/evaluation/WinVelmontPrintViewer.h"

#include "documents/Printer.h"
#include "training/evaluation/PrintAdmission.h"
#include "training/evaluation/SLPrintViewer.h"
#include "training/windows/common/Pictures.h"
#include "ui_GUI_VelmontPrintViewer.h"

#include <QMessageBox>
#include <QScrollArea>
#include <QTextDocument>

WinVelmontPrintViewer::WinVelmontPrintViewer(QWidget *parent, Qt::WindowFlags flags)
    : VelmontDialog(parent, flags), m_ui(std::make_unique<Ui_GUI_VelmontPrintViewer>()),
      m_preview(new SLPrintViewer)
{
    m_ui->setupUi(this);
    setWindowIcon(trainingIcon("velmont"));
    setKeyHints(KeyHint::None, KeyHint::Back, KeyHint::None, KeyHint::None);
    connect(m_ui->pbPrint, &QPushButton::clicked, this, &WinVelmontPrintViewer::slotPrint);

    auto *scrollArea = new QScrollArea(m_ui->frame21);
    scrollArea->setAlignment(Qt::AlignHCenter);
    // The scroll area becomes the owner of the preview, which is why it is not deleted here.
    scrollArea->setWidget(m_preview);
    m_ui->gridLayout->addWidget(scrollArea, 0, 0);
    // Widens the window if needed and does not narrow it: a preview of 800 pixels asks for at
    // least 848.
    const int marginsAndScrollBar = 48;
    resize(std::max(width(), m_preview->width() + marginsAndScrollBar), height());
}

WinVelmontPrintViewer::~WinVelmontPrintViewer() = default;

int WinVelmontPrintViewer::exec(const QString &html)
{
    m_html = html;
    m_preview->setDocument(html);
    return exec();
}

void WinVelmontPrintViewer::slotPrint()
{
    if (!admitPrint(this))
        return;
    Printer printer;
    // Offers the file of the last print again. The name is taken over after the setup was
    // confirmed, so cancelling does not change it.
    printer.setOutputFileName(m_lastFile);
    printer.setPageSize(QPageSize(QPageSize::A4));
    printer.setDocName(tr("VELMONT Testprotokoll"));
    if (!printer.setUp(this))
        return;
    m_lastFile = printer.outputFileName();
    const bool isPrinted = printer.print([&](QPrinter &device) {
        m_preview->layOut(m_html, {device.width(), device.height()})->print(&device);
        return true;
    });
    if (!isPrinted)
        QMessageBox::critical(this, tr("Fehler"),
                              tr("Das Protokoll konnte nicht gedruckt werden!"));
    else
        accept();
}
