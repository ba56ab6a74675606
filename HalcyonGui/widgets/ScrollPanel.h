#pragma once

#include <QScrollArea>

/// Shows a panel as if it stood there itself, and lets it scroll where there is too little height.
/// The mouse wheel changes nothing in it.
class ScrollPanel : public QScrollArea
{
public:
    explicit ScrollPanel(QWidget *parent = nullptr);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

protected:
    bool viewportEvent(QEvent *event) override;
};
