#pragma once

#include "training/windows/common/VelmontDialog.h"
#include "ui_GUI_VelmontStudio.h"

/// Sets up a training of several riders. Accepting writes it into the settings.
class WinVelmontStudio : public VelmontDialog, public Ui::GUI_VelmontStudio
{
    Q_OBJECT

public:
    /// \a courseTypeNames has the name of each type of course.
    WinVelmontStudio(const QMap<int, QString> &courseTypeNames, QWidget *parent);

    void accept() override;

private:
    void showCourseTypes();
    void showDevices();
    void showFont(const QFont &font);
    QComboBox *userBox(int row) const;

    QMap<int, QString> m_courseTypeNames;
    QFont m_font;
};
