#pragma once

#include <QComboBox>

/// A combo box whose owner can fill the list just before it opens. Mouse and keys do not open an
/// empty box, so the owner leaves at least one item in it.
class GvComboBox : public QComboBox
{
    Q_OBJECT

public:
    using QComboBox::QComboBox;

    void showPopup() override;

signals:
    void sigPopup();

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
};
