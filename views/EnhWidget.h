#pragma once

#include <QWidget>

/// Base of the tool panels: tells when it is hidden, resized, focused or sent a key.
class EnhWidget : public QWidget
{
    Q_OBJECT

public:
    explicit EnhWidget(QWidget *parent = nullptr, const char *name = nullptr,
                       Qt::WindowFlags flags = {});

signals:
    void sigWidgetHide();
    void sigWidgetResize();
    void sigWidgetFocus();
    void sigWidgetKey(QKeyEvent *event);

protected:
    void hideEvent(QHideEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
};
