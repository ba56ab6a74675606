#pragma once

#include <QLabel>

/// Opens a document or a web link. How its window is shown is up to the desktop.
bool shellOpenDocument(const QString &target, int showCommand);

/// A text that opens an address or a document when it is clicked.
class LinkLabel : public QLabel
{
    Q_OBJECT

public:
    LinkLabel(const QString &text, const QString &address, QWidget *parent = nullptr);

protected:
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    QString m_address;
};
