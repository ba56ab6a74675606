#pragma once

#include <QWidget>

class QwtPlot;
class SLPath;

/// A course at a glance: the bars of a program, or the heights of a course on the map.
class CoursePreview : public QWidget
{
    Q_OBJECT

public:
    explicit CoursePreview(QWidget *parent = nullptr);

    void showCourse(const SLPath *course); ///< null: none

private:
    void showProgram(const SLPath &course);
    void showHeights(const SLPath &course);

    QwtPlot *m_plot;
};
