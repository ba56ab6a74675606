#pragma once

#include "HalcyonGui/pages/GUI_TextPOI.h"

/// The edit page of a text point: a text on a sign, in both views.
class WinTextPOI : public GUI_TextPOI
{
    Q_OBJECT

public:
    using GUI_TextPOI::GUI_TextPOI;

protected slots:
    void slotTextPointSize2DChanged(int percent) override;
    void slotTextPointSize3DChanged(int percent) override;

protected:
    void fillAppearanceTab() override;
    void rename(const QString &name) override;
    QWidget *firstField() const override { return textLineEdit; }
};
