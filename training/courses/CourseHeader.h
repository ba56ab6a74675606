#pragma once

#include <QString>

class SLPath;

/// One entry of a list of courses: what is known of a course before its points are loaded.
struct CourseHeader
{
    QString displayName;
    int courseType = 0;
    int ownerUserId = -1; ///< -1 for a standard course
    QString idText;
    bool hostFlag = false;
    bool customizable = false;
    QString fileName;
    QString virtualDirectory; ///< folders of the course tree, separated by "/"
    double hostValue1 = 0;    ///< the host's own values travel along unread
    double hostValue2 = 0;
    QString hostText1;
    QString hostText2;
    SLPath *path = nullptr; ///< null until it is first needed; owned by the header's maker
    int hostNumber = 0;
};
