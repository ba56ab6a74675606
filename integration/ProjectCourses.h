#pragma once

#include "core/GvGUID.h"
#include "training/courses/CourseHeader.h"
#include "training/courses/SLPath.h"

#include <QObject>
#include <map>
#include <memory>
#include <vector>

class Path;

/// The lines of the open project as courses, and the course that the map shows.
class ProjectCourses : public QObject
{
public:
    /// Forgets the courses made so far and lists the lines that are there now.
    std::vector<CourseHeader> list();
    /// Made at the first call and kept until the next list(). Null when no line has the id, and
    /// while the map can't tell the heights.
    SLPath *getPath(const QString &idText);

    /// In place of the one before; null: none. A course made of a line is shown by that line, any
    /// other by a line of its own in the registry.
    void show(const SLPath *course);
    const Path *getShownLine() const; ///< null without one

protected:
    bool eventFilter(QObject *view2D, QEvent *event) override;

private:
    void takeOffMap();

    std::map<QString, std::unique_ptr<SLPath>> m_courses;
    GvGUID m_shownId = 0;
    bool m_isShownLineOwn = false;
};

/// Zooms the 2D view to the line; nothing for null.
void center2DOnObject(const Path *line);
