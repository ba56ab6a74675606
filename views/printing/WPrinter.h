#pragma once

#include "base/shapes/BBox2D.h"
#include "engine/Camera.h"
#include "views/printing/PrintPanel.h"

#include <QImage>
#include <QTimer>

class PrintSource;
class Viewer2D;
class WAerolux;

/// The panel that previews a picture and prints it as large as a page allows. What a map window
/// showed is drawn anew in the resolution of the paper, as long as its data set stays selected;
/// the preview follows what is edited meanwhile.
class WPrinter : public PrintPanel
{
    Q_OBJECT

public:
    WPrinter(QWidget *parent, const char *name, Qt::WindowFlags flags = {});
    void setup(Viewer2D *map, WAerolux *terrain);

    /// Notes the selected data sets, whose names and copyright lines go below the next picture.
    void prepareMapFrame();

    /// Each shows the panel. With \a withFrame 0 nothing is written below the picture.
    void setImage2D(const QImage &picture, int withFrame, const BBox2D &area);
    void setImage3D(const QImage &picture, int withFrame);
    /// \a source, unless null, draws the page in the picture's place.
    void printPicture(const QImage &picture, int withFrame, PrintSource *source);
    void sourceChanged(const PrintSource *source); ///< it would draw another page now
    /// For a source that goes or has nothing to draw any more. Closes the panel if it shows that.
    void releaseSource(const PrintSource *source);

private:
    enum class Content { Map, Terrain, Picture };
    struct DataSet
    {
        int index = -1;
        QString name, copyright;
    };

    void showPicture(Content content, const QImage &picture, bool withFrame, PrintSource *source);
    void noteChange(Content content);
    void renewPreview();
    QString summarize() const override;
    bool printPages() override;
    QSize getPrintedSize() const;
    QImage drawAnew() const;
    PrintJob::Footer makeFooter() const;

    Viewer2D *m_view2D = nullptr;
    WAerolux *m_view3D = nullptr;
    DataSet m_map, m_terrain;
    Content m_content = Content::Picture;
    QImage m_picture;
    bool m_hasFrame = false;
    BBox2D m_area;                   ///< of a map
    Camera m_camera;                 ///< of a terrain
    PrintSource *m_source = nullptr; ///< of another picture
    QTimer m_previewDelay;           ///< a run of edits draws one preview
};
