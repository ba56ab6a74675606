#pragma once

#include <QWidget>

class WinVelmontSaveCourse;

/// Lists the courses of one type, shows them, and lets the user make, adjust and delete his own.
class WinVelmontSelectTraining : public QWidget
{
    Q_OBJECT

public:
    explicit WinVelmontSelectTraining(QWidget *parent = nullptr);

    /// The course type; lists its courses anew.
    void setMode(int courseType);
    int getMode() const { return m_mode; }

    WinVelmontSaveCourse *getSaveCourse() const { return m_saveCourse; }

signals:
    void onMoved(QMoveEvent *event);
    void onResize(QResizeEvent *event);

private:
    int m_mode = 1;
    WinVelmontSaveCourse *m_saveCourse = nullptr;
};
