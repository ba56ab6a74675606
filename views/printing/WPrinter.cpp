/*
 * Holds one picture at a time, together with what is needed to draw it again: the area of a map,
 * the camera of a terrain or the source of another picture. The public setters store these and
 * meet in showPicture(), which shows the panel and renews the preview. Later changes reach the
 * preview through a timer. Preview and print both use drawAnew(), except that a source paints
 * straight into the print job. Call setup() first, and prepareMapFrame() before setImage2D() or
 * setImage3D(), because redrawing and footer rely on the data sets noted there.
 */
#include "views/printing/WPrinter.h"

#include "core/VersionControl.h"
#include "engine/DispOpenGL.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"
#include "views/printing/MapSheet.h"
#include "views/printing/PagePictures.h"
#include "views/printing/PrintSource.h"

#include <QApplication>
#include <QPainter>

namespace {

QImage pictureOf(PrintSource &source, const QSize &size)
{
    QImage picture(size, QImage::Format_RGB32);
    // A new QImage has undefined contents, so whatever the source leaves unpainted has to be made
    // white here.
    picture.fill(Qt::white);
    QPainter painter(&picture);
    source.printInto(&painter, 0, 0, float(size.width()), float(size.height()));
    return picture;
}

} // namespace

WPrinter::WPrinter(QWidget *parent, const char *name, Qt::WindowFlags flags)
    : PrintPanel(parent, name, flags)
{
    setWindowTitle(tr("Drucken"));
    m_previewDelay.setSingleShot(true);
    // Each start() begins the wait again: edits at 0, 100 and 200 ms lead to one preview at about
    // 450 ms.
    m_previewDelay.setInterval(250);
    connect(&m_previewDelay, &QTimer::timeout, this, &WPrinter::renewPreview);
}

void WPrinter::setup(Viewer2D *map, WAerolux *terrain)
{
    m_view2D = map;
    m_view3D = terrain;
    connect(map, &Viewer2D::sigContentChanged, this, [this] { noteChange(Content::Map); });
    connect(terrain, &WAerolux::sigContentChanged, this, [this] { noteChange(Content::Terrain); });
}

void WPrinter::prepareMapFrame()
{
    const VersionControl &data = *VersionControl::instance();
    m_map = {data.getSelected2DDataSet(), data.get2DDataSetName(), data.getDataCopyright2D()};
    m_terrain = {data.getSelected3DDataSet(), data.get3DDataSetName(), data.getDataCopyright3D()};
}

void WPrinter::setImage2D(const QImage &picture, int withFrame, const BBox2D &area)
{
    m_area = area;
    showPicture(Content::Map, picture, withFrame, nullptr);
}

void WPrinter::setImage3D(const QImage &picture, int withFrame)
{
    // Keeps a copy, so that moving the camera in the view later does not change the page.
    m_camera = *m_view3D->getDisplay()->getCamera();
    showPicture(Content::Terrain, picture, withFrame, nullptr);
}

void WPrinter::printPicture(const QImage &picture, int withFrame, PrintSource *source)
{
    prepareMapFrame();
    showPicture(Content::Picture, picture, withFrame, source);
}

void WPrinter::sourceChanged(const PrintSource *source)
{
    if (source == m_source)
        noteChange(Content::Picture);
}

void WPrinter::releaseSource(const PrintSource *source)
{
    // Without the null test, a null source would match the null m_source of a map or terrain and
    // close the panel.
    if (!source || source != m_source)
        return;
    m_source = nullptr;
    hide();
}

void WPrinter::showPicture(Content content, const QImage &picture, bool withFrame,
                           PrintSource *source)
{
    m_content = content;
    m_picture = picture;
    m_hasFrame = withFrame;
    m_source = source;
    // Has to come before renewPreview(), which does nothing while the panel is hidden.
    present(picture);
    renewPreview(); // paper shows a finer map than the screen, and smaller signs
}

void WPrinter::noteChange(Content content)
{
    if (content == m_content && isVisible())
        m_previewDelay.start();
}

void WPrinter::renewPreview()
{
    m_previewDelay.stop();
    if (!isVisible())
        return;
    // Tries again after another delay for as long as a modal window is open.
    if (QApplication::activeModalWidget()) // the views may be drawing other pages behind it
        return m_previewDelay.start();
    if (const QImage page = drawAnew(); !page.isNull())
        showPreview(m_picture = page);
}

QString WPrinter::summarize() const
{
    const QSize paper = toPaper(getPrintedSize()).toSize();
    const QString size = tr("%1 x %2 mm").arg(paper.width()).arg(paper.height());
    const QString scale = makeFooter().scale;
    return scale.isEmpty() ? size : size + ", " + scale;
}

bool WPrinter::printPages()
{
    PrintJob job(*getPrinter(), this, 1);
    if (!m_source)
        return job.addPage(drawAnew(), makeFooter()) && job.print();

    const auto drawing = [this](QPainter &painter, const QRectF &place) {
        // Tested again at drawing time, since releaseSource() may have cleared the pointer after
        // the job was set up; the result then reports that nothing was drawn.
        if (m_source) {
            m_source->printInto(&painter, qRound(place.x()), qRound(place.y()),
                                float(place.width()), float(place.height()));
        }
        return m_source != nullptr;
    };
    return job.addPage(getPrintedSize(), drawing, makeFooter()) && job.print();
}

QSize WPrinter::getPrintedSize() const
{
    if (m_content == Content::Map)
        return MapSheet::fitted(m_area, getRoom()).pixels;
    // Enlarges small pictures too: 800 x 600 in a room of 1000 x 1000 becomes 1000 x 750.
    return m_picture.size().scaled(getRoom(), Qt::KeepAspectRatio);
}

QImage WPrinter::drawAnew() const
{
    const VersionControl &data = *VersionControl::instance();
    const QSize size = getPrintedSize();
    // The view is asked to draw only while the noted data set is still the selected one. Otherwise
    // the stored picture is scaled at the end, so that the page keeps matching its footer.
    if (m_content == Content::Map && m_map.index == data.getSelected2DDataSet())
        return MapPictures(*m_view2D).draw(MapSheet::fitted(m_area, getRoom()), {{}, size});
    if (m_content == Content::Terrain && m_terrain.index == data.getSelected3DDataSet())
        return drawTerrainPicture(*m_view3D, m_camera, size);
    if (m_source)
        return pictureOf(*m_source, size);
    // The proportions were settled by getPrintedSize(), so the picture may be stretched to exactly
    // that size.
    return m_picture.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

PrintJob::Footer WPrinter::makeFooter() const
{
    PrintJob::Footer footer;
    if (!m_hasFrame)
        return footer;
    const DataSet &shown = m_content == Content::Terrain ? m_terrain : m_map;
    footer.caption = shown.name;
    footer.copyright = shown.copyright;
    // The scale stays empty for terrains and other pictures, and summarize() then gives the size
    // alone.
    if (m_content == Content::Map)
        footer.scale = PrintJob::describeScale(MapSheet::fitted(m_area, getRoom()).scale);
    return footer;
}
