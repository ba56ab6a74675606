#pragma once

#include "base/shapes/BBox2D.h"

#include <QFrame>
#include <vector>

/// The preview of an export: a picture of the map as large as it fits, with a line on it.
class WFramePic : public QFrame
{
    Q_OBJECT

public:
    explicit WFramePic(QWidget *parent = nullptr);

    /// \a picture shows \a area; \a line is in the grid's coordinates and may be empty.
    void setPicture(const QImage &picture, const BBox2D &area, const std::vector<P2D> &line);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QImage m_picture;
    BBox2D m_area;
    std::vector<P2D> m_line;
};
