#pragma once

#include "training/plugin/KeyMapperExecuter.h"
#include "training/views/TrainingWindow.h"
#include "ui_GUI_VelmontSelectTraining.h"

#include <array>
#include <map>

class SLPath;
class WinVelmontSaveCourse;
struct CourseHeader;

/// Lists the courses of one type, shows them, and lets the user make, adjust and delete his own.
/// It has the panel buttons while it is shown.
class WinVelmontSelectTraining : public TrainingWindow, public Ui::GUI_VelmontSelectTraining
{
    Q_OBJECT

public:
    explicit WinVelmontSelectTraining(QWidget *parent = nullptr);

    /// The course type; lists its courses anew, for the main window's user and device.
    void setMode(int courseType);
    int getMode() const { return m_mode; }

    WinVelmontSaveCourse *getSaveCourse() const { return m_saveCourse; }

signals:
    /// It has points, and stays the course manager's.
    void courseChosen(const SLPath &course);
    void cancelled();

protected:
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void fillTree();
    void addCourses(const QString &folder, const QList<CourseHeader *> &headers);
    void showCurrentCourse();
    const CourseHeader *currentHeader() const;
    SLPath *loadCurrentCourse();
    bool saveAsNewCourse(SLPath &course);

    void slotNext();
    void slotNew();
    void slotAdjust();
    void slotDelete();

    /// The course of this type that the present rider was last shown on this kind of device.
    QString &lastCourseId();

    int m_mode = 1;
    std::map<std::array<int, 3>, QString> m_lastCourseIds; ///< by type, rider and kind of device
    KeyMapperExecuter m_executer;
    WinVelmontSaveCourse *m_saveCourse;
};
