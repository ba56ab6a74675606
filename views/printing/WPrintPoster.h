#pragma once

#include "views/printing/PrintPanel.h"

class QCheckBox;
class QSpinBox;
struct MapSheet;

/// The panel that spreads what the 2D view shows over several pages, row by row from the north
/// west. Cut along their pictures, the pages fit together.
class WPrintPoster : public PrintPanel
{
    Q_OBJECT

public:
    WPrintPoster(QWidget *parent, const char *name, Qt::WindowFlags flags = {});

    void printPoster(); ///< shows the panel

signals:
    void sigScaleBarChanged(); ///< in the settings, which the 2D view has to follow

private:
    QSpinBox *addPageCount(const char *name, const QString &label);
    MapSheet makeSheet() const;
    QString summarize() const override;
    bool printPages() override;
    void applyScaleBar();

    QSpinBox *m_columns, *m_rows;
    QCheckBox *m_scaleBar;
};
