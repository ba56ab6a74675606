#pragma once

#include "training/windows/common/VelmontDialog.h"

#include <deque>
#include <memory>

class Ui_GUI_VelmontPWCResult;

/// The result of a PWC test beside the rating table of its kind.
class WinVelmontPWCResult : public VelmontDialog
{
    Q_OBJECT

public:
    struct Result
    {
        QString rider;
        int percent = 0;
        int kind = 0;
    };

    explicit WinVelmontPWCResult(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontPWCResult() override;

    /// Without blocking. While another result is shown, this one waits until that is closed.
    void showInTurn(const Result &result);
    void dropWaitingResults() { m_waiting.clear(); }
    void done(int code) override;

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
    void showNext();

    std::unique_ptr<Ui_GUI_VelmontPWCResult> m_ui;
    std::deque<Result> m_waiting;
};
