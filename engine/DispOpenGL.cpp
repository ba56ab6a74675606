#include "engine/DispOpenGL.h"

#include "engine/DrawableObject.h"
#include "engine/Gl.h"
#include "engine/GlScope.h"
#include "engine/OffscreenAction.h"
#include "engine/QuadTreeMediator.h"
#include "resources/files/MapOrigin.h"

#include <algorithm>

namespace {

constexpr int pickSize = 5; ///< pixels

void setEnabled(GLenum capability, bool enabled)
{
    enabled ? glEnable(capability) : glDisable(capability);
}

/// What every drawable starts from. On the map the order alone decides who covers whom.
void loadDefaultState(bool isMap)
{
    for (GLenum capability : {GL_DEPTH_TEST, GL_CULL_FACE, GL_LIGHTING})
        setEnabled(capability, !isMap);
    glEnable(GL_TEXTURE_2D);
    glDisable(GL_BLEND);
    glDepthFunc(GL_LEQUAL);
    glCullFace(GL_BACK);
    glShadeModel(GL_SMOOTH);
    glTexEnvi(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, GL_MODULATE);
    glColor4f(1, 1, 1, 1);
}

void loadFog(const DispOpenGL::Fog &fog, bool enabled)
{
    setEnabled(GL_FOG, enabled);
    constexpr GLint modes[] = {GL_LINEAR, GL_EXP, GL_EXP2};
    glFogi(GL_FOG_MODE, modes[std::clamp(fog.mode, 0, 2)]);
    glFogf(GL_FOG_DENSITY, std::max(fog.density, 0.f));
    glFogf(GL_FOG_START, fog.start);
    glFogf(GL_FOG_END, fog.end);
    const float color[] = {fog.color.r, fog.color.g, fog.color.b, fog.color.a};
    glFogfv(GL_FOG_COLOR, color);
}

/// The scene point at \a depth (0 near, 1 far) of the depth buffer, under \a pixel.
P3D pointAtDepth(const Camera &camera, const P2D &pixel, double depth)
{
    P3D from;
    V3D direction;
    camera.ray(pixel, from, direction);
    const double near = camera.getNear(), far = camera.getFar();
    const double along = near * far / (far - depth * (far - near));
    return from + direction * (along / dot(direction, camera.getAxes().forward));
}

/// The record that OpenGL keeps for each name that was hit.
struct HitRecord
{
    GLuint nameCount, nearest, farthest, name;
};

} // namespace

DispOpenGL::DispOpenGL() : m_queue(this) {}

DispOpenGL::~DispOpenGL() = default;

void DispOpenGL::setCamera(const Camera &camera)
{
    const int width = getWidth(), height = getHeight();
    const bool isParallel = m_camera.isParallel();
    m_camera = camera;
    m_camera.setResolution(width, height);
    m_camera.setParallel(isParallel);
}

void DispOpenGL::setSize(int width, int height)
{
    m_camera.setResolution(width, height);
}

void DispOpenGL::setTerrain(QuadTreeMediator *terrain)
{
    if (m_terrain)
        m_queue.remove(m_terrain);
    m_terrain = terrain;
    if (m_terrain)
        m_queue.getGroup(RenderQueue::Terrain)->add(m_terrain);
}

void DispOpenGL::addRenderTarget(OffscreenAction *target)
{
    if (std::find(m_targets.begin(), m_targets.end(), target) == m_targets.end())
        m_targets.push_back(target);
}

bool DispOpenGL::removeRenderTarget(OffscreenAction *target)
{
    const auto found = std::find(m_targets.begin(), m_targets.end(), target);
    if (found == m_targets.end())
        return false;
    m_targets.erase(found);
    return true;
}

void DispOpenGL::render()
{
    if (m_targets.empty())
        renderFrame();
    for (OffscreenAction *target : std::vector<OffscreenAction *>(m_targets))
        target->render();
}

void DispOpenGL::renderPart(const QRect &part)
{
    m_part = part;
    glPushAttrib(GL_ALL_ATTRIB_BITS);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    loadPixelProjection();
    m_background.draw(this);

    loadDefaultState(m_camera.isParallel());
    loadFog(m_fog, m_fogEnabled);
    loadCamera();
    loadLight();
    for (DrawableObject *drawable : m_queue.getDrawOrder(m_camera))
        drawAlone(drawable);
    glPopAttrib();
}

/// Whatever the drawable leaves behind, the next one starts from the default state.
void DispOpenGL::drawAlone(DrawableObject *drawable) const
{
    if (!drawable->visible || !drawable->prepareDrawing())
        return;
    loadCamera();
    glPushAttrib(GL_ALL_ATTRIB_BITS);
    drawable->draw();
    glPopAttrib();
}

void DispOpenGL::loadPixelProjection() const
{
    glMatrixMode(GL_PROJECTION);
    glLoadIdentity();
    glOrtho(m_part.x(), m_part.x() + m_part.width(), m_part.y(), m_part.y() + m_part.height(), -1,
            1);
    glMatrixMode(GL_MODELVIEW);
    glLoadIdentity();
}

P3D DispOpenGL::getDrawingEye() const
{
    const V3D eye = m_camera.getEye();
    if (!m_camera.isParallel())
        return P3D(eye);
    return {eye.x - g_mapOrigin.x, eye.y - g_mapOrigin.y, eye.z};
}

/// The part's borders at one metre from the eye, in metres from the line of sight.
DispOpenGL::Window DispOpenGL::getWindow() const
{
    const double metre = 1 / m_camera.getPixelsPerMetre(1);
    const double left = m_part.x() - getWidth() / 2., lower = m_part.y() - getHeight() / 2.;
    return {left * metre, (left + m_part.width()) * metre, lower * metre,
            (lower + m_part.height()) * metre};
}

void DispOpenGL::loadCamera() const
{
    const auto [left, right, lower, upper] = getWindow();
    glMatrixMode(GL_PROJECTION);
    glLoadIdentity();
    if (m_camera.isParallel()) {
        // The map lies at height 0, a little room above and below it serves stacked symbols.
        glOrtho(left, right, lower, upper, m_camera.getEye().z - 1000, m_camera.getEye().z + 1000);
    } else {
        const double near = m_camera.getNear();
        glFrustum(left * near, right * near, lower * near, upper * near, near, m_camera.getFar());
    }

    // The translation is worked out in double precision, which OpenGL would not do.
    const auto [x, y, z] = m_camera.getAxes();
    const V3D eye(getDrawingEye());
    const double view[] = {x.x, y.x, -z.x, 0, x.y,          y.y,          -z.y,        0,
                           x.z, y.z, -z.z, 0, -dot(x, eye), -dot(y, eye), dot(z, eye), 1};
    glMatrixMode(GL_MODELVIEW);
    glLoadMatrixd(view);
}

std::array<DispOpenGL::Plane, 5> DispOpenGL::getFrustum() const
{
    const auto [left, right, lower, upper] = getWindow();
    const auto [x, y, z] = m_camera.getAxes();
    const V3D eye(getDrawingEye());
    if (m_camera.isParallel()) {
        return {{{x, dot(x, eye) + left},
                 {-x, -dot(x, eye) - right},
                 {y, dot(y, eye) + lower},
                 {-y, -dot(y, eye) - upper},
                 {z, dot(z, eye) - 1000}}};
    }
    const V3D normals[] = {x - z * left, z * right - x, y - z * lower, z * upper - y};
    std::array<Plane, 5> planes;
    for (int i = 0; i < 4; ++i)
        planes[i] = {normals[i], dot(normals[i], eye)};
    planes[4] = {z, dot(z, eye) + m_camera.getNear()};
    return planes;
}

void DispOpenGL::setSun(bool on, const V3D &direction)
{
    m_sunOn = on;
    m_sunDirection = direction.length() > baseEpsilon ? direction.getNormalized() : V3D(0, 0, 1);
}

/// One light that stands in the scene: the sun, or straight above for the signs when it is off.
void DispOpenGL::loadLight() const
{
    const V3D to = m_sunOn ? m_sunDirection : V3D(0, 0, 1);
    const float position[] = {float(to.x), float(to.y), float(to.z), 0};
    const float ambient[] = {0.35f, 0.35f, 0.35f, 1}, diffuse[] = {0.85f, 0.85f, 0.85f, 1};
    glEnable(GL_LIGHT0);
    glLightfv(GL_LIGHT0, GL_POSITION, position);
    glLightfv(GL_LIGHT0, GL_AMBIENT, ambient);
    glLightfv(GL_LIGHT0, GL_DIFFUSE, diffuse);
}

void DispOpenGL::setTextureFilter(bool mipmap, bool trilinear)
{
    if (m_terrain)
        m_terrain->setTextureFilter(mipmap, trilinear);
}

DrawableObject *DispOpenGL::pick(const P2D &viewPosition)
{
    const P2D pixel(viewPosition.x, getHeight() - viewPosition.y);
    if (DrawableObject *object = pickObject(pixel))
        return object;

    P3D from, hit;
    V3D direction;
    m_camera.ray(pixel, from, direction);
    if (!m_terrain || !m_terrain->intersectRay(from, direction, hit))
        return nullptr;
    m_terrain->setPickPoint(hit);
    return m_terrain;
}

/// Lets OpenGL tell which objects touch the few pixels around the place, and how near.
DrawableObject *DispOpenGL::pickObject(const P2D &pixel)
{
    std::vector<DrawableObject *> objects;
    for (DrawableObject *drawable : m_queue.getDrawOrder(m_camera)) {
        if (drawable->pickable && drawable->visible && drawable != m_terrain)
            objects.push_back(drawable);
    }
    if (objects.empty())
        return nullptr;
    if (m_terrain)
        m_terrain
            ->reportTiles(); // lines are drawn on the tiles that were named since the last frame

    const GlScope scope;
    if (!scope.isCurrent())
        return nullptr;
    const QRect part = m_part;
    m_part = {int(pixel.x) - pickSize / 2, int(pixel.y) - pickSize / 2, pickSize, pickSize};

    std::vector<HitRecord> hits(objects.size());
    glSelectBuffer(GLsizei(4 * hits.size()), &hits.front().nameCount);
    glRenderMode(GL_SELECT);
    glInitNames();
    glPushName(0);
    glPushAttrib(GL_ALL_ATTRIB_BITS);
    loadDefaultState(m_camera.isParallel());
    for (size_t i = 0; i < objects.size(); ++i) {
        glLoadName(GLuint(i));
        drawAlone(objects[i]);
    }
    glPopAttrib();
    hits.resize(std::max(glRenderMode(GL_RENDER), 0));
    m_part = part;

    std::sort(hits.begin(), hits.end(),
              [](const HitRecord &a, const HitRecord &b) { return a.nearest < b.nearest; });
    for (const HitRecord &hit : hits) {
        const P3D point = pointAtDepth(m_camera, pixel, hit.nearest / double(0xFFFFFFFF));
        if (!isHidden(point)) {
            objects[hit.name]->setPickPoint(point);
            return objects[hit.name];
        }
    }
    return nullptr;
}

/// Whether the ground lies in front of the point. Lines lie on the ground, so some room is left.
bool DispOpenGL::isHidden(const P3D &point) const
{
    const P3D eye = getDrawingEye();
    const V3D way = point - eye;
    P3D ground;
    if (!m_terrain || way.length() < 1
        || !m_terrain->intersectRay(eye, way.getNormalized(), ground))
        return false;
    return ::distance(eye, ground) < 0.97 * way.length() - 10;
}

std::vector<DrawableObject *> DispOpenGL::getDrawablesNear(const P2D &map, int)
{
    std::vector<DrawableObject *> hit;
    for (DrawableObject *drawable : m_queue.getDrawOrder(m_camera)) {
        if (drawable != m_terrain && drawable->visible && drawable->isHit({map.x, map.y, 0}))
            hit.push_back(drawable);
    }
    std::reverse(hit.begin(), hit.end());
    return hit;
}
