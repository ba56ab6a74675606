#pragma once

#include "training/windows/common/VelmontDialog.h"
#include "ui_GUI_VelmontSaveCourse.h"

/// Asks for the name of a course (leName) and its folder in the course tree (leVDir). It checks
/// neither.
class WinVelmontSaveCourse : public VelmontDialog, public Ui::GUI_VelmontSaveCourse
{
    Q_OBJECT

public:
    explicit WinVelmontSaveCourse(QWidget *parent = nullptr);

    int exec() override; ///< 1 after "Weiter", else 0
};
