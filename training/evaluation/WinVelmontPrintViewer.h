#pragma once

#include "training/windows/common/VelmontDialog.h"

#include <memory>

class SLPrintViewer;
class Ui_GUI_VelmontPrintViewer;

/// Shows the first page of a protocol and prints it on request.
class WinVelmontPrintViewer : public VelmontDialog
{
    Q_OBJECT

public:
    explicit WinVelmontPrintViewer(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontPrintViewer() override;

    using VelmontDialog::exec;
    /// 1 when it was printed, else 0. Pictures are looked for in the install folder.
    int exec(const QString &html);

public slots:
    virtual void slotPrint();

protected slots:
    void keyButton1(bool) override {}
    void keyButton3(bool) override {}
    void keyButton4(bool) override {}

private:
    std::unique_ptr<Ui_GUI_VelmontPrintViewer> m_ui;
    SLPrintViewer *m_preview;
    QString m_html;
    QString m_lastFile; ///< empty when he has printed on paper
};
