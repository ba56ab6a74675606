#pragma once

#include "training/plugin/KeyMapperExecuter.h"
#include "training/views/TrainingWindow.h"
#include "ui_GUI_VelmontSelectTraining.h"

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
    void saveAsNewCourse(const SLPath &course);

    void slotNext();
    void slotNew();
    void slotAdjust();
    void slotDelete();

    struct Choice
    {
        QString courseId;
        int userId = 0, deviceKind = 0; ///< whose it was, and on what; no user is the studio
    };

    static Choice choiceOf(const QString &courseId); ///< by the present rider

    int m_mode = 1;
    std::map<int, Choice> m_choices; ///< the course last shown of each type
    KeyMapperExecuter m_executer;
    WinVelmontSaveCourse *m_saveCourse;
};
