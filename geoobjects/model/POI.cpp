/*
 * Keeps a sign on the map: its position in geographic, grid and scene coordinates, and up to two
 * drawables, one for each view, that hold their own style. The position setters derive the other
 * coordinates and end in standAt(), which also updates the 3D drawable. The style accessors go
 * through the templates getStyle() and setStyle(), where a missing sign gives a fallback or false.
 * Signs are made or dropped by setDrawTypes() and by setState(), which then hand the new drawables
 * to the registry. Files store the geographic position alone, while undo records hold the grid
 * position as well.
 */
#include "geoobjects/model/POI.h"

#include "core/CoordManager.h"
#include "core/TerrainPoint.h"
#include "core/XML_File.h"
#include "geoobjects/drawing/POIDrawable2D.h"
#include "geoobjects/drawing/POIDrawable3D.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/StoredValues.h"
#include "geoobjects/undo/ObjectState.h"
#include "geoobjects/undo/UndoStack.h"
#include "gps/GpsRecords.h"
#include "platform/QtPaths.h"

#include <QFileInfo>

namespace {

const ColorRGBA black(0, 0, 0);
constexpr float storedScale2D = 2; ///< a 2D sign keeps twice the factor that its users see

/// A sign that joins \a other, with its look.
template <class Sign>
std::unique_ptr<Sign> makeSignLike(POI &owner, int kind, const POIDrawable *other, float scale)
{
    auto sign = std::make_unique<Sign>(owner, kind);
    // Without a model the new sign keeps its own defaults.
    if (!other)
        return sign;
    const SignStyle &model = other->getStyle();
    // Starts from the new sign's own style, so that what is not copied below, such as height and
    // distance, stays as its kind has it.
    SignStyle style = sign->getStyle();
    style.text = model.text;
    style.textColor = model.textColor;
    style.frameColor = model.frameColor;
    style.borderColor = model.borderColor;
    style.borderType = model.borderType;
    style.backAlpha = model.backAlpha;
    // The two views store different factors for the same size: 1.5 in 3D becomes 3 in 2D, and the
    // other way round.
    style.scaleFactor = model.scaleFactor * scale;
    style.pictureFile = model.pictureFile;
    sign->setStyle(style);
    sign->visible = other->visible;
    sign->selected = other->selected;
    return sign;
}

// A drawable is tied to the POI it was made for, so a copy of the POI needs signs of its own.
template <class Sign>
std::unique_ptr<Sign> copySign(POI &owner, const Sign *source)
{
    if (!source)
        return nullptr;
    auto sign = std::make_unique<Sign>(owner, source->getDrawType());
    sign->copyBase(*source);
    sign->setStyle(source->getStyle());
    return sign;
}

/// True when the sign had to be made.
template <class Sign>
bool restoreSign(POI &owner, std::unique_ptr<Sign> &sign, std::optional<SignStyle> style)
{
    // No style in the record means that the object had no such sign then.
    if (!style) {
        sign.reset();
        return false;
    }
    const bool isMade = !sign;
    if (isMade) {
        sign = std::make_unique<Sign>(owner, style->kind);
    } else {
        // A sign that is still there keeps its present border, arrow and marker types; one made
        // anew takes them from the record.
        style->borderType = sign->getStyle().borderType;
        style->arrowType = sign->getStyle().arrowType;
        style->markerType = sign->getStyle().markerType;
    }
    sign->setStyle(*style);
    return isMade;
}

void saveSign(XML_File &element, const QString &key, const POIDrawable *sign)
{
    if (!sign)
        return;
    XML_File child = element.addChild(key);
    sign->save(child);
}

template <class Sign>
bool loadSign(XML_File &element, const QString &key, std::unique_ptr<Sign> &sign)
{
    // A missing element drops the sign and counts as success. Only a sign that fails to read its
    // element gives false.
    XML_File child = element.getDirectChild(key);
    if (!child.isValid())
        sign.reset();
    return !sign || sign->load(child);
}

} // namespace

// Both signs exist from the start, though of no kind, because load() changes and drops signs but
// makes none.
POI::POI()
    : m_drawable2D(std::make_unique<POIDrawable2D>(*this, None2D)),
      m_drawable3D(std::make_unique<POIDrawable3D>(*this, None3D))
{
    setWgs84Position({0, 0});
}

POI::POI(int kind2D, int kind3D)
{
    if (kind2D != None2D)
        m_drawable2D = std::make_unique<POIDrawable2D>(*this, kind2D);
    if (kind3D != None3D)
        m_drawable3D = std::make_unique<POIDrawable3D>(*this, kind3D);
    // After the signs are made, since the position is also written into the 3D sign.
    setName(defaultName());
    setWgs84Position({0, 0});
}

POI::POI(const GpsWaypoint &waypoint) : POI(Text2D, Text3D)
{
    setWgs84Position({waypoint.position.longitude, waypoint.position.latitude});
    setText(Which::Both, waypoint.hasComment ? waypoint.comment : waypoint.name);
    // Replaces the default name that the other constructor has set.
    setName(waypoint.name);
}

POI::POI(const POI &other)
    : GvGeoObject(other), m_gridPosition(other.m_gridPosition), m_geoPosition(other.m_geoPosition),
      m_drawable2D(copySign(*this, other.m_drawable2D.get())),
      m_drawable3D(copySign(*this, other.m_drawable3D.get()))
{
    // Sets the scene position, which the list above leaves out, and the box of the copied 3D sign.
    // The height is taken over without asking the terrain.
    standAt(other.m_modelPosition);
}

POI::~POI() = default;

POI *POI::clone() const
{
    auto *copy = new POI(*this);
    // The copy is not registered, so the new identifier does not touch the index.
    copy->setId(makeId());
    return copy;
}

void POI::setSelected(bool selected)
{
    if (m_drawable2D)
        m_drawable2D->selected = selected;
    if (m_drawable3D)
        m_drawable3D->selected = selected;
    // The next edit after a deselection starts an undo step of its own, even if it is of the same
    // kind as the last.
    if (!selected)
        UndoStack::endRunOf(getId());
}

bool POI::isSelected() const
{
    // The 2D sign decides; the 3D sign is asked only when there is no 2D sign.
    return m_drawable2D ? m_drawable2D->selected : m_drawable3D && m_drawable3D->selected;
}

DrawableObject *POI::getDrawable2D() const
{
    return m_drawable2D.get();
}

DrawableObject *POI::getDrawable3D() const
{
    return m_drawable3D.get();
}

GpsWaypoint POI::toGpsWaypoint() const
{
    GpsWaypoint waypoint(getName(), m_geoPosition);
    // The text comes from the 2D sign, so a sign with only a 3D drawable gives a waypoint without
    // a comment.
    if (m_drawable2D)
        waypoint.setComment(getText(Which::Only2D));
    return waypoint;
}

// --- The position

void POI::setPosition(const P3D &scene)
{
    // Here the scene position is the source and keeps its height as given, whereas place() takes
    // the height from the terrain.
    m_geoPosition = CoordManager::instance()->mapToGeographic(scene.x, scene.y);
    m_gridPosition = CoordManager::instance()->geographicToGrid(m_geoPosition);
    // After the geographic position is set, because standAt() checks it against the map.
    standAt(scene);
    setModified(true);
}

void POI::setGridPosition(const P2D &grid)
{
    place(CoordManager::instance()->gridToGeographic(grid), grid);
}

void POI::setWgs84Position(const P2D &geographic)
{
    place(geographic, CoordManager::instance()->geographicToGrid(geographic));
}

void POI::place(const P2D &geographic, const P2D &grid)
{
    m_geoPosition = geographic;
    m_gridPosition = grid;
    // Reads the grid position that has just been stored.
    placeOnTerrain();
    setModified(true);
}

void POI::placeOnTerrain()
{
    const CoordManager &coordinates = *CoordManager::instance();
    // The scene counts from the origin: grid x 500100 with the origin at 500000 stands at x 100.
    // The object is not marked as modified, since its stored position stays the same.
    standAt({m_gridPosition.x - coordinates.getOriginX(),
             m_gridPosition.y - coordinates.getOriginY(), getTerrainPoint(m_gridPosition).z});
}

void POI::standAt(const P3D &scene)
{
    // Kept even without a 3D sign, so that setDrawTypes() can place one that is made later.
    m_modelPosition = scene;
    if (!m_drawable3D)
        return;
    m_drawable3D->box = BoundingBox3D::fromPoints(scene, scene);
    m_drawable3D->outsideMap =
        !CoordManager::instance()->isInsideMap(m_geoPosition.x, m_geoPosition.y);
}

// --- The kinds of sign

int POI::getDrawType() const
{
    // None2D stands both for a missing sign and for one that has no kind yet.
    return m_drawable2D ? m_drawable2D->getDrawType() : None2D;
}

int POI::get3DDrawType() const
{
    return m_drawable3D ? m_drawable3D->getDrawType() : None3D;
}

bool POI::setDrawType(int kind)
{
    if (!m_drawable2D)
        return false;
    m_drawable2D->setDrawType(kind);
    // Overwrites the present name, so a name that is to last must be set afterwards, as load()
    // does.
    setName(defaultName());
    setModified(true);
    return true;
}

bool POI::set3DDrawType(int kind)
{
    if (!m_drawable3D)
        return false;
    m_drawable3D->setDrawType(kind);
    setName(defaultName());
    setModified(true);
    return true;
}

void POI::setDrawTypes(int kind2D, int kind3D)
{
    // setDrawType() fails only when there is no 2D sign, and then one is made after the look of
    // the 3D sign.
    if (kind2D != None2D && !setDrawType(kind2D)) {
        m_drawable2D =
            makeSignLike<POIDrawable2D>(*this, kind2D, m_drawable3D.get(), storedScale2D);
        // makeSignLike() does not copy the arrow color.
        if (m_drawable3D)
            setStyle(Which::Only2D, &SignStyle::arrowColor, getArrowColor());
    }
    if (kind2D == None2D && m_drawable3D)
        m_drawable2D.reset(); // first, so that the name follows the 3D sign
    if (kind3D != None3D && !set3DDrawType(kind3D)) {
        m_drawable3D =
            makeSignLike<POIDrawable3D>(*this, kind3D, m_drawable2D.get(), 1 / storedScale2D);
        // A new 3D sign has no box for this position yet.
        standAt(m_modelPosition);
    }
    // Going from only 2D to only 3D, the 2D sign had to live until here as the model for the new
    // 3D sign.
    if (kind2D == None2D)
        m_drawable2D.reset();
    if (kind3D == None3D)
        m_drawable3D.reset();
    setModified(true);
    GeoObjectManager::instance()->reinsertObject(this);
}

QString POI::defaultNameFor(int kind2D, int kind3D)
{
    // The 3D kind counts only without a 2D kind: Marker2D with Text3D is "Markierung", None2D with
    // Text3D is "Textpunkt".
    const bool isOnly3D = kind2D == None2D;
    if (kind2D == Picture2D || (isOnly3D && kind3D == Picture3D))
        return tr("Bildpunkt");
    if (kind2D == Text2D || (isOnly3D && kind3D == Text3D))
        return tr("Textpunkt");
    if (kind2D == Marker2D)
        return tr("Markierung");
    return kind2D == Annotation2D ? tr("Beschriftung") : tr("undefiniert");
}

// --- The look

template <class Value>
Value POI::getStyle(int which, bool *ok, Value SignStyle::*member, const Value &fallback) const
{
    // Which::Both reads the 2D sign and does not turn to the 3D sign when that is missing.
    const POIDrawable *sign = m_drawable2D.get();
    if (which == Which::Only3D)
        sign = m_drawable3D.get();
    if (ok)
        *ok = sign;
    return sign ? sign->getStyle().*member : fallback;
}

template <class Value>
bool POI::setStyle(int which, Value SignStyle::*member, const Value &value)
{
    // Changes one member in a copy and hands the whole style back, so that the sign gets the
    // change through its setter.
    const auto setIn = [&](POIDrawable *sign) {
        if (!sign)
            return false;
        SignStyle style = sign->getStyle();
        style.*member = value;
        sign->setStyle(style);
        return true;
    };
    setModified(true);
    // With Which::Both and a single sign, that sign is changed and the result is still false.
    const bool is2DDone = which == Which::Only3D || setIn(m_drawable2D.get());
    const bool is3DDone = which == Which::Only2D || setIn(m_drawable3D.get());
    return is2DDone && is3DDone;
}

QString POI::getText(int which, bool *ok) const
{
    return getStyle(which, ok, &SignStyle::text, {});
}

bool POI::setText(int which, const QString &text)
{
    return setStyle(which, &SignStyle::text, text);
}

ColorRGBA POI::getTextColor(int which, bool *ok) const
{
    // Which::Both means the 3D sign here, unlike in the other getters.
    return getStyle(which == Which::Only2D ? which : Which::Only3D, ok, &SignStyle::textColor,
                    black);
}

bool POI::setTextColor(int which, const ColorRGBA &color)
{
    return setStyle(which, &SignStyle::textColor, color);
}

ColorRGBA POI::getBorderColor(int which, bool *ok) const
{
    return getStyle(which, ok, &SignStyle::borderColor, black);
}

bool POI::setBorderColor(int which, const ColorRGBA &color)
{
    return setStyle(which, &SignStyle::borderColor, color);
}

ColorRGBA POI::getFrameColor(int which, bool *ok) const
{
    return getStyle(which, ok, &SignStyle::frameColor, black);
}

bool POI::setFrameColor(int which, const ColorRGBA &color)
{
    return setStyle(which, &SignStyle::frameColor, color);
}

float POI::getBackAlpha(int which, bool *ok) const
{
    return getStyle(which, ok, &SignStyle::backAlpha, 0.f);
}

bool POI::setBackAlpha(int which, float alpha)
{
    return setStyle(which, &SignStyle::backAlpha, alpha);
}

int POI::getBorderType(int which, bool *ok) const
{
    return getStyle(which, ok, &SignStyle::borderType, 0);
}

bool POI::setBorderType(int which, int type)
{
    return setStyle(which, &SignStyle::borderType, type);
}

double POI::getScaleFactor(int which, bool *ok) const
{
    // Which::Both reads the 2D sign, too, so its factor is halved as well: a stored 3 is reported
    // as 1.5.
    return getStyle(which, ok, &SignStyle::scaleFactor, 0.f)
           / (which == Which::Only3D ? 1 : storedScale2D);
}

bool POI::setScaleFactor(int which, double factor)
{
    const auto member = &SignStyle::scaleFactor;
    // Two calls, because the values differ: 1.5 for both is stored as 3 in 2D and as 1.5 in 3D.
    const bool is2DDone =
        which == Which::Only3D || setStyle(Which::Only2D, member, float(factor) * storedScale2D);
    const bool is3DDone = which == Which::Only2D || setStyle(Which::Only3D, member, float(factor));
    return is2DDone && is3DDone;
}

double POI::getDistance(int which, bool *ok) const
{
    return getStyle(which, ok, &SignStyle::distance, 0.f);
}

bool POI::setDistance(int which, double distance)
{
    return setStyle(which, &SignStyle::distance, float(distance));
}

float POI::getSignHeight(int which, bool *ok) const
{
    // Without the sign the height is -1.
    return getStyle(which, ok, &SignStyle::height, -1.f);
}

bool POI::setSignHeight(int which, float height)
{
    return setStyle(which, &SignStyle::height, height);
}

QString POI::getPictureFile(int which, bool *ok) const
{
    const QString file = getStyle(which, nullptr, &SignStyle::pictureFile, {});
    // Here ok tells whether a picture is named, not whether the sign exists.
    if (ok)
        *ok = !file.isEmpty();
    return file;
}

bool POI::setPictureFile(int which, const QString &file)
{
    // A file that cannot be read leaves the style and the modified mark untouched.
    return isReadable(file) && setStyle(which, &SignStyle::pictureFile, file);
}

bool POI::isReadable(const QString &file)
{
    const QFileInfo picture(resolvePath(file));
    return !file.isEmpty() && picture.isFile() && picture.isReadable();
}

void POI::setPictureFileName(const QString &file)
{
    // Unlike setPictureFile(), this neither checks the file nor marks the object as modified.
    if (m_drawable2D)
        m_drawable2D->setPictureFileName(file);
    if (m_drawable3D)
        m_drawable3D->setPictureFileName(file);
}

ColorRGBA POI::getArrowColor(bool *ok) const
{
    return getStyle(Which::Only3D, ok, &SignStyle::arrowColor, black);
}

bool POI::setArrowColor(const ColorRGBA &color)
{
    // The sign is checked first because setStyle() marks the object as modified even when there is
    // none.
    return m_drawable3D && setStyle(Which::Only3D, &SignStyle::arrowColor, color);
}

int POI::get3DArrowType(bool *ok) const
{
    return getStyle(Which::Only3D, ok, &SignStyle::arrowType, int(SignStyle::Arrow));
}

bool POI::set3DArrowType(int type)
{
    return m_drawable3D && setStyle(Which::Only3D, &SignStyle::arrowType, type);
}

int POI::getMarkerType(bool *ok) const
{
    // A 2D sign of another kind gives 0 and a false ok, whatever its style holds as marker type.
    const bool isMarker = getDrawType() == Marker2D;
    if (ok)
        *ok = isMarker;
    return isMarker ? m_drawable2D->getStyle().markerType : 0;
}

bool POI::setMarkerType(int type)
{
    return getDrawType() == Marker2D && setStyle(Which::Only2D, &SignStyle::markerType, type);
}

// --- Files and undo records

void POI::save(XML_File &element)
{
    GvGeoObject::save(element);
    // Grid and scene positions are not written; load() derives them from this one.
    element.writeP2D("GeoPosition", m_geoPosition);
    element.writeInt("DrawType2D", getDrawType());
    element.writeInt("DrawType3D", get3DDrawType());
    saveSign(element, "POIDrawable2D", m_drawable2D.get());
    saveSign(element, "POIDrawable3D", m_drawable3D.get());
}

bool POI::load(XML_File &element)
{
    const P2D position = readStoredPosition(element);
    // Turns away NaN and infinite coordinates before they reach the conversions.
    if (!std::isfinite(V2D(position).length()))
        return false;
    setWgs84Position(position);
    const int kind2D = element.readInt("DrawType2D", -1);
    const int kind3D = element.readInt("DrawType3D", -1);
    // A missing kind makes the load fail, while an unknown number only becomes None below.
    if (kind2D == -1 || kind3D == -1)
        return false;
    setDrawType(kind2D >= 0 && kind2D < None2D ? kind2D : None2D);
    set3DDrawType(kind3D >= 0 && kind3D < None3D ? kind3D : None3D);

    // After the kinds, which reset the name: the stored name wins, and without one the default
    // name stays.
    GvGeoObject::load(element);
    if (!loadSign(element, "POIDrawable2D", m_drawable2D)
        || !loadSign(element, "POIDrawable3D", m_drawable3D))
        return false;
    // The setters above have marked the object as modified, but it now matches its file.
    setModified(false);
    return true;
}

void POI::getState(PoiState &state) const
{
    getBaseState(state);
    state.geoPosition = m_geoPosition;
    state.gridPosition = m_gridPosition;
    state.sign2D = m_drawable2D ? std::optional(m_drawable2D->getStyle()) : std::nullopt;
    state.sign3D = m_drawable3D ? std::optional(m_drawable3D->getStyle()) : std::nullopt;
}

bool POI::setState(const PoiState &state, bool isNew)
{
    const std::pair kinds(getDrawType(), get3DDrawType());
    // Read before the signs are replaced, because a sign made anew does not know them.
    const bool wasVisible = isVisible(), wasSelected = isSelected();
    const bool is2DMade = restoreSign(*this, m_drawable2D, state.sign2D);
    const bool is3DMade = restoreSign(*this, m_drawable3D, state.sign3D);
    if (is2DMade || is3DMade) {
        setVisible(wasVisible);
        setSelected(wasSelected);
        // The new drawables are in no render queue yet.
        GeoObjectManager::instance()->queueDrawables(this);
    }
    // Both positions come from the record, so nothing is converted; the height is that of the
    // present terrain.
    place(state.geoPosition, state.gridPosition);
    // After setVisible() above, so that a new object ends with the visibility of its record.
    setBaseState(state, isNew);
    // True when a kind differs from before, with a missing sign counting as None.
    return kinds != std::pair(getDrawType(), get3DDrawType());
}
