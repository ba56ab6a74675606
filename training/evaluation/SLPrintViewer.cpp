#include "training/evaluation/SLPrintViewer.h"

#include "documents/RichTextDocument.h"
#include "platform/QtPaths.h"
#include "training/plugin/ApplicationProxy.h"

#include <QAbstractTextDocumentLayout>
#include <QDir>
#include <QPageLayout>
#include <QPainter>

SLPrintViewer::SLPrintViewer(QWidget *parent) : QWidget(parent)
{
    // With a printer's usual margins. Asking one would make every start wait for the print system.
    const QPageLayout page(QPageSize(QPageSize::A4), QPageLayout::Portrait, {10, 10, 10, 10});
    resize(page.paintRectPixels(logicalDpiY()).size());
}

SLPrintViewer::~SLPrintViewer() = default;

std::unique_ptr<QTextDocument> SLPrintViewer::layOut(const QString &html, const QSize &page) const
{
    const QDir installFolder(resolvePath(ApplicationProxy::instance()->getInstallDir()));
    auto document = std::make_unique<RichTextDocument>();
    document->setBaseUrl(QUrl::fromLocalFile(installFolder.absolutePath() + '/'));
    document->setDefaultFont(font());
    document->setText(html); // it holds the comments of a course file
    document->setPageSize(page);
    return document;
}

void SLPrintViewer::setDocument(const QString &html)
{
    m_document = layOut(html, size());
    update();
}

void SLPrintViewer::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), Qt::white);
    if (!m_document)
        return;
    QAbstractTextDocumentLayout::PaintContext context;
    context.clip = rect();
    context.palette.setColor(QPalette::Text, Qt::black); // also on a dark desktop
    m_document->documentLayout()->draw(&painter, context);
}
