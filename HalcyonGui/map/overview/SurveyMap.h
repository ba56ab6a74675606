#pragma once

#include "HalcyonGui/map/overview/SurveyMapData.h"
#include "base/shapes/BBox2D.h"
#include "engine/Camera.h"

#include <QLabel>

/// An overview picture with the 3D camera and the area of the 2D view marked on it. A click or a
/// drag takes the 2D view there. Needs both map views.
class SurveyMap : public QLabel
{
    Q_OBJECT

public:
    explicit SurveyMap(QWidget *parent = nullptr);

    /// Where the picture lies that the owner has set as pixmap. Until then nothing is marked and
    /// clicks are ignored.
    void setData(const SurveyMapData &record);
    SurveyMapData getData() const { return m_record; }

signals:
    void sigFlyToCoordiantes(int x, int y); ///< grid metres

public slots:
    void slotClippingArea(BBox2D area);
    void slotCameraChanged(Camera camera);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void flyTo(const QPoint &pixel);
    void drawClippingArea(QPainter &painter) const;
    void drawCamera(QPainter &painter) const;

    SurveyMapData m_record;
    BBox2D m_clipArea; ///< of the 2D view
    Camera m_camera;
    bool m_isPressed = false;
};
