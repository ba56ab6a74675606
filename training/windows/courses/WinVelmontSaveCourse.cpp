/*
 * Every opening starts in the name field with its text selected, so that typing replaces the
 * proposed name.
 */
#include "training/windows/courses/WinVelmontSaveCourse.h"

#include "documents/Letters.h"

WinVelmontSaveCourse::WinVelmontSaveCourse(QWidget *parent) : VelmontDialog(parent)
{
    setupUi(this);
    resize(forLetters(size()));
}

int WinVelmontSaveCourse::exec()
{
    leName->setFocus();
    leName->selectAll();
    return VelmontDialog::exec();
}
