#pragma once

#include "base/shapes/BBox2D.h"
#include "core/GvGUID.h"
#include "views/printing/PrintPanel.h"

class Path;

/// The panel that prints the 2D map along a line, page after page, north up.
class WPrintPath : public PrintPanel
{
    Q_OBJECT

public:
    WPrintPath(QWidget *parent, const char *name, Qt::WindowFlags flags = {});

    /// Shows the panel for the first selected line, or tells why there is nothing to print.
    void printStrip();

private:
    const Path *line() const;  ///< null when it is gone
    QString findFault() const; ///< why there are no pages
    std::vector<BBox2D> layPages() const;
    QString summarize() const override;
    bool printPages() override;

    GvGUID m_lineId = 0; ///< the line may be edited or go while the panel is open
};
