#pragma once

#include <QColor>
#include <QFrame>

/// A swatch that shows a colour. A click on it lets the user choose another.
class QColorPickFrame : public QFrame
{
    Q_OBJECT

public:
    explicit QColorPickFrame(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    void setColor(QColor color);                ///< announces it, even when it is the same
    QColor getColor() const { return m_color; } ///< invalid until one has been set or chosen

signals:
    void sigColorChanged();

protected:
    void mousePressEvent(QMouseEvent *event) override;

private:
    void showColor(const QColor &color);

    QColor m_color;
};
