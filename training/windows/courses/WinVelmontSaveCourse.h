#pragma once

#include "training/windows/common/VelmontDialog.h"

#include <QLineEdit>

/// Asks for the name of a course and its folder in the course tree. It checks neither.
class WinVelmontSaveCourse : public VelmontDialog
{
    Q_OBJECT

public:
    explicit WinVelmontSaveCourse(QWidget *parent = nullptr);

    int exec() override; ///< 1 after "Weiter", else 0

    QLineEdit *leName = nullptr, *leVDir = nullptr;
};
