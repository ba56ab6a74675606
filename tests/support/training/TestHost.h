#pragma once

#include "training/courses/CourseHeader.h"
#include "training/courses/SLPath.h"
#include "training/plugin/HostCallbacks.h"

#include <QLabel>
#include <QMap>
#include <QStringList>

#include <deque>

/// A host of the training module with two labels for map windows, which notes what it is asked.
/// It uses nothing of the module but headers. One at a time.
struct TestHost
{
    TestHost() { s_host = this; }
    ~TestHost() { s_host = nullptr; }

    /// Gives it a course that leads north and rises by two percent.
    void addCourse(const QString &name, double metres)
    {
        SLPath course;
        course.setId(9001 + m_courses.size());
        course.setName(name);
        for (double share : {0.0, 0.5, 1.0}) {
            SLPathPoint point;
            point.mapPosition = P2D(3500000, 5500000 + share * metres);
            point.height = 300 + share * metres * 0.02;
            course.addPoint(point);
        }
        m_courses.push_back(course);
        CourseHeader &header = *m_headers.emplace_back(std::make_unique<CourseHeader>());
        header.displayName = name;
        header.courseType = CourseType::Animation;
        header.idText = course.getIdString();
        headers.push_back(&header);
    }

    static HostCallbacks callbacks()
    {
        HostCallbacks c;
        c.close = [] { s_host->ending += "Close"; };
        c.returnWin2D = [] { s_host->ending += "ReturnWin2D"; };
        c.returnWin3D = [] { s_host->ending += "ReturnWin3D"; };
        c.getPath = [](QString id) -> SLPath * {
            for (SLPath &course : s_host->m_courses) {
                if (course.getIdString() == id)
                    return &course;
            }
            return nullptr;
        };
        c.showPath = [](SLPath *course) {
            s_host->shownCourse = course ? course->getIdString() : QString();
            return 1;
        };
        c.openProfile = [](std::vector<SLPath *> paths, QWidget *) { s_host->profile = paths; };
        c.setPosition = [](double x, double y, int rider) { s_host->positions[rider] = {x, y}; };
        c.setPositionName = [](QString name, int rider) { s_host->names[rider] = name; };
        c.get3DFrom2D = [](double x, double y) { return V3D(x, y, 300); };
        return c;
    }

    QLabel window2D{"2D"}, window3D{"3D"};
    std::vector<CourseHeader *> headers;

    QStringList ending;  ///< the calls at the module's end, in their order
    QString shownCourse; ///< its id
    std::vector<SLPath *> profile;
    QMap<int, QPointF> positions;
    QMap<int, QString> names;

private:
    static inline TestHost *s_host = nullptr;
    std::deque<SLPath> m_courses;
    std::vector<std::unique_ptr<CourseHeader>> m_headers;
};
