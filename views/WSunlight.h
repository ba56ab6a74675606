#pragma once

#include "views/EnhWidget.h"

class DispOpenGL;
class QSlider;
class WAerolux;

/// The panel "Sonnenstand": direction and height of the sun over the 3D terrain. The terrain is
/// lit only while the panel is shown.
class WSunlight : public EnhWidget
{
    Q_OBJECT

public:
    WSunlight(QWidget *parent, const char *name, Qt::WindowFlags flags = {});

    void setup(DispOpenGL *display, WAerolux *view);

protected:
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void applySun();

    DispOpenGL *m_display = nullptr;
    WAerolux *m_view = nullptr;
    QSlider *m_azimuth = nullptr;
    QSlider *m_height = nullptr;
};
