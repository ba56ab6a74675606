#pragma once

#include "HalcyonGui/pages/GUI_AnnotationsPOI.h"

/// The edit page of an annotation: a text in the 2D map.
class WinAnnotationsPOI : public GUI_AnnotationsPOI
{
    Q_OBJECT

public:
    using GUI_AnnotationsPOI::GUI_AnnotationsPOI;

protected slots:
    void slotAnnotationsSize2DChanged(int percent) override;

protected:
    void fillAppearanceTab() override;
    void rename(const QString &name) override;
    QWidget *firstField() const override { return textLineEdit; }
};
