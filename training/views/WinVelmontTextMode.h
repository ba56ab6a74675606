#pragma once

#include "training/views/TrainingWindow.h"

#include <memory>

class Ui_GUI_VelmontTextMode;

/// One column of the user status at a time, in very large letters.
class WinVelmontTextMode : public TrainingWindow
{
    Q_OBJECT

public:
    explicit WinVelmontTextMode(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontTextMode() override;

    void showInArea();

    void nextValue();
    void refreshValue();
    int currentValueId() const { return m_valueId; }
    void setDeviceText(const QString &text);

protected:
    void resizeEvent(QResizeEvent *e) override;

private:
    void fitLetters();

    std::unique_ptr<Ui_GUI_VelmontTextMode> m_ui;
    int m_valueId = 1;
};
