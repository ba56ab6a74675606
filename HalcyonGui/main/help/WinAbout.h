#pragma once

#include "HalcyonGui/main/help/GUI_About.h"

/// The about box: version, rights and the installed products. A click hides it.
class WinAbout : public GUI_About
{
    Q_OBJECT

public:
    explicit WinAbout(QWidget *parent = nullptr);

    void showAbout();

protected:
    void mousePressEvent(QMouseEvent *) override { hide(); }
};
