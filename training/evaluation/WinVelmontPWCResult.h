#pragma once

#include "training/windows/common/VelmontDialog.h"

#include <memory>

class Ui_GUI_VelmontPWCResult;

/// The result of a PWC test beside the rating table of its kind. open() shows it without blocking.
class WinVelmontPWCResult : public VelmontDialog
{
    Q_OBJECT

public:
    explicit WinVelmontPWCResult(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontPWCResult() override;

    void setResult(int percent);
    /// 0 PWC 130, 1 PWC 150, 2 PWC 170, 3 exhaustion.
    void setMode(int kind);
    /// The five ranges of the result, from the best to the worst.
    static QStringList ratingBands(int kind);

protected slots:
    void keyButton1(bool) override {}
    void keyButton3(bool) override {}
    void keyButton4(bool) override {}

private:
    std::unique_ptr<Ui_GUI_VelmontPWCResult> m_ui;
};
