/*
 * Offers the lines of the project as courses and puts a chosen course on both maps. The list hands
 * out identifiers as text, getPath turns one into a fitted course and keeps it, show displays a
 * course and takeOffMap undoes that. Whether the shown line belongs to the project or was made for
 * the occasion decides how it leaves the map.
 */
#include "integration/ProjectCourses.h"

#include "engine/DispOpenGL.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "integration/CourseLine.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"

#include <QEvent>

namespace {

GeoObjectManager &registry()
{
    return *GeoObjectManager::instance();
}

Path *findLine(GvGUID id)
{
    return dynamic_cast<Path *>(registry().findObjectById(id));
}

/// Narrow and plain: the camera comes close, and the points are many.
Path *makeLineOf(const SLPath &course)
{
    auto *line = new CourseLine(course);
    line->setWidthFactor(0.5);
    line->setPointColor(Which::Both, line->getPathColor(Which::Only2D));
    return line;
}

/// From the south, until the training takes the camera.
void lookAt3D(const Path &line)
{
    constexpr double leastSize = 1000;
    const BBox2D box = line.getBoundingBox();
    const double size = std::max({box.width(), box.height(), leastSize});
    const P3D middle = g_view3D->getTerrainPoint(interpolate(box.min, 0.5, box.max));
    Camera camera = *g_view3D->getDisplay()->getCamera();
    camera.setLookAt(middle + V3D(0, -1.3, 0.9) * size, middle, {0, 0, 1});
    g_view3D->applyCamera(camera);
    g_view3D->liftCameraAboveTerrain();
}

} // namespace

void center2DOnObject(const Path *line)
{
    if (!line || line->getNumPoints() == 0)
        return;
    const BBox2D box = line->getBoundingBox();
    const V2D margin = (box.max - box.min) * 0.08; // for the markers at the ends
    g_view2D->zoomToArea(V2D(box.min - margin), V2D(box.max + margin));
}

std::vector<CourseHeader> ProjectCourses::list()
{
    // This deletes the courses, so pointers from getPath are valid only until the next call. Until
    // then getPath returns a course as it was when first asked for, whatever has happened to its
    // line.
    m_courses.clear();
    std::vector<CourseHeader> headers;
    for (const GvGeoObject *object : registry().getObjects()) {
        if (object->getType() != GvGeoObject::LineObject)
            continue;
        CourseHeader &header = headers.emplace_back();
        header.displayName = object->getName();
        header.courseType = CourseType::Animation;
        header.idText = QString::number(object->getId());
        header.hostFlag = true;
    }
    return headers;
}

SLPath *ProjectCourses::getPath(const QString &idText)
{
    std::unique_ptr<SLPath> &course = m_courses[idText];
    const Path *source = findLine(idText.toULongLong());
    if (!course && source) {
        // Fitting changes a copy; the project's line stays as drawn. On failure the entry remains
        // null, and the next call tries again.
        CourseLine line(*source);
        if (!line.fitToTerrain())
            return nullptr;
        course = line.toCourse();
        course->setLinkedToMapPath(true);
    }
    return course.get();
}

void ProjectCourses::show(const SLPath *course)
{
    takeOffMap();
    if (!course)
        return;

    // A linked course is shown by its project line; if that is gone, a line is made from the
    // course instead.
    Path *line = course->isLinkedToMapPath() ? findLine(course->getId()) : nullptr;
    m_isShownLineOwn = !line;
    if (m_isShownLineOwn) {
        registry().insertObject(line = makeLineOf(*course), 0); // below the markers
        registry().sendSigObjectListChanged();
    }
    m_shownId = line->getId();
    line->setVisible(true);
    line->setSelected(true);
    registry().sendSigSelectionChanged();

    if (line->getNumPoints() > 0)
        lookAt3D(*line);
    center2DOnObject(line);
    g_view2D->installEventFilter(this);
}

void ProjectCourses::takeOffMap()
{
    g_view2D->removeEventFilter(this);
    Path *line = findLine(std::exchange(m_shownId, 0));
    if (!line)
        return;
    if (m_isShownLineOwn) {
        // The registry gives the line up, and this pointer deletes it at the end of the block,
        // after the signal.
        const std::unique_ptr<GvGeoObject> leaving(registry().removeObject(line));
        registry().sendSigObjectListChanged();
    } else {
        line->setVisible(false);
        line->setSelected(false);
        registry().sendSigSelectionChanged();
    }
}

const Path *ProjectCourses::getShownLine() const
{
    return findLine(m_shownId);
}

/// The view gets its size only after the course is shown, and the user can't move the map.
bool ProjectCourses::eventFilter(QObject *, QEvent *event)
{
    if (event->type() == QEvent::Resize) {
        // The filter runs before the view handles the resize, so the zoom is queued until after
        // it. The line is looked up only then; center2DOnObject accepts null if it has gone
        // meanwhile.
        QMetaObject::invokeMethod(
            this, [this] { center2DOnObject(getShownLine()); }, Qt::QueuedConnection);
    }
    return false;
}
