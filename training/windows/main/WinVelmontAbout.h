#pragma once

#include "training/windows/common/VelmontDialog.h"
#include "ui_GUI_VelmontAbout.h"

/// Product and version, and the way to the help and to the module's data.
class WinVelmontAbout : public VelmontDialog, public Ui::GUI_VelmontAbout
{
    Q_OBJECT

public:
    /// The help as a web page when there is one beside the file that the host's language names.
    static QString helpDocument();

    explicit WinVelmontAbout(QWidget *parent);
};
