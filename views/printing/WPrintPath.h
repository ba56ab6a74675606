#pragma once

#include "base/shapes/BBox2D.h"
#include "views/printing/PrintPanel.h"

/// The panel that prints the 2D map along a line, page after page, north up.
class WPrintPath : public PrintPanel
{
    Q_OBJECT

public:
    WPrintPath(QWidget *parent, const char *name, Qt::WindowFlags flags = {});

    /// Shows the panel for the first selected line, or tells why there is nothing to print.
    void printStrip();

private:
    QString takeSelectedLine(); ///< gives what is wrong with it
    std::vector<BBox2D> layPages() const;
    QString summarize() const override;
    bool printPages() override;

    QString m_name;
    std::vector<P2D> m_line; ///< a copy: the object may go while the panel is open
};
