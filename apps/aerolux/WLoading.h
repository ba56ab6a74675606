#pragma once

#include <QPixmap>
#include <QWidget>

/// The title picture in the middle of the screen while the program starts. Without a picture it
/// stays hidden.
class WLoading : public QWidget
{
public:
    explicit WLoading(const QString &titleFile);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QPixmap m_title;
};
