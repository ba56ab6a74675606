#include "training/windows/courses/WinVelmontSaveCourse.h"

WinVelmontSaveCourse::WinVelmontSaveCourse(QWidget *parent) : VelmontDialog(parent)
{
    setupUi(this);
}

int WinVelmontSaveCourse::exec()
{
    leName->setFocus();
    leName->selectAll();
    return VelmontDialog::exec();
}
