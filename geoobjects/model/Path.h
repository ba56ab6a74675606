#pragma once

#include "base/ColorRGBA.h"
#include "base/shapes/BBox2D.h"
#include "geoobjects/model/GvGeoObject.h"
#include "geoobjects/undo/PointRecord.h"

#include <QCoreApplication>
#include <memory>
#include <vector>

class PathDrawable2D;
class PathDrawable3D;
class PathQuadTile;
class PathQuadtree;
struct GpsRoute;
struct GpsTrack;
struct PathDrawStyle;
struct PathState;

/// A line or an area of the map. An area is closed from its last point to its first; the list
/// never repeats the first. Positions are absolute grid coordinates, and an index that an operation
/// takes must lie in the list.
class Path : public GvGeoObject
{
    Q_DECLARE_TR_FUNCTIONS(Path)

public:
    enum Kind { Line = 5, Area = 6 };
    using Points = std::vector<std::unique_ptr<PathPoint>>;

    Path() : Path(Line) {}
    explicit Path(int kind);
    explicit Path(const GpsTrack &track);
    explicit Path(const GpsRoute &route); ///< it does not take the route's name
    Path(const Path &other);
    Path &operator=(const Path &other);
    ~Path() override;
    /// Takes over everything, the identifier too; its own points are replaced.
    void copyFrom(const Path &other);

    Path *clone() const override;
    void setLink(const QString &link) override { m_link = link; }
    void changeLink(const QString &link) override;
    void changeName(const QString &name) override;
    void setSelected(bool selected) override;
    bool isSelected() const override;
    DrawableObject *getDrawable2D() const override;
    DrawableObject *getDrawable3D() const override;
    void save(XML_File &element) override;
    bool load(XML_File &element) override;

    static QString getDefaultName(int kind);
    int getKind() const { return m_kind; }
    void setKind(int kind);
    /// Also tells the registry's listeners. It records no undo: that is a change of the list.
    void changeKind(int kind);

    // The look. Getters read the 2D drawable for "which" 0, else the 3D one; both always exist.
    double getWidthFactor() const { return m_widthFactor; }
    void setWidthFactor(double factor);
    float getTransparency(int which, bool *ok = nullptr) const; ///< 1 is opaque
    void setTransparency(int which, float alpha);
    ColorRGBA getPathColor(int which, bool *ok = nullptr) const;
    void setPathColor(int which, const ColorRGBA &color);
    ColorRGBA getPointColor(int which, bool *ok = nullptr) const;
    void setPointColor(int which, const ColorRGBA &color);
    ColorRGBA getMarkingColor(int which, bool *ok = nullptr) const; ///< of the selected point
    void setMarkingColor(int which, const ColorRGBA &color);

    /// The place that the height profile points at, shown in the 2D view. Not saved.
    P2D getMarkPosition() const { return m_markPosition; }
    void setMarkPosition(const P2D &position) { m_markPosition = position; }
    bool isMarkVisible() const { return m_isMarkVisible; }
    void setMarkVisible(bool visible) { m_isMarkVisible = visible; }

    int getNumPoints() const { return int(m_points.size()); }
    /// Null outside the list. Who changes the point marks the line modified; who moves it also
    /// calls invalidateDraping().
    PathPoint *getPoint(int index) const;
    const Points &getPoints() const { return m_points; }
    int getSelectedPoint() const { return m_selectedPoint; } ///< -1: none
    void setSelectedPoint(int index) { m_selectedPoint = index; }
    bool isSelectedPoint(int index) const { return index == m_selectedPoint; }
    bool allPointsHaveSpeed() const;
    bool allPointsHavePulse() const;
    bool allPointsHaveWatt() const;
    bool allPointsHaveInclination() const;

    // The points, without undo. The selection stays with its point; results are the new index.
    /// With \a noFiling the caller builds a whole line and ends with refreshDrawables().
    int appendPoint(const PathPoint &point, bool noFiling = false);
    /// Gives a new line all its points, as a receiver or a file has told them. Those that know no
    /// heights tell 0: when every point is at 0 none gets a height, and the ground's count.
    void appendRecorded(std::vector<PathPoint> points);
    int insertPointBefore(int index, const PathPoint &point);
    int insertPointAfter(int index, const PathPoint &point);
    void setPointPosition(int index, const P2D &position);
    int replacePoint(int index, PathPoint *point); ///< deletes \a point
    void removePoint(int index);
    void removeAllPoints();
    void reverse();
    /// Joins the two lines at their selected end points; \a other is then deleted when it stood in
    /// the registry. False, with nothing changed, when one of the two is no end point.
    bool join(Path *other);

    // The same with undo.
    bool changeAppendPoint(const PathPoint &point); ///< false for the line's first point
    int changeInsertPointBefore(int index, const PathPoint &point);
    int changeInsertPointAfter(int index, const PathPoint &point);
    void changePointPosition(int index, const P2D &position);
    void changeRemovePoint(int index);
    void changeReverse();
    bool changeJoin(Path *other);
    void changeWidth(double factor);
    void changeTransparency(int which, float alpha);
    void changePathColor(int which, const ColorRGBA &color);
    void changePointColor(int which, const ColorRGBA &color);
    void changeMarkingColor(int which, const ColorRGBA &color);

    double getLength() const;    ///< metres
    double getPerimeter() const; ///< with the way back to the first point
    double getArea() const;      ///< square kilometres
    BBox2D getBoundingBox() const;
    /// -1 when it is more than \a tolerance sixtieths of the 2D camera's height away.
    int findNearestPoint(const P2D &position, int tolerance) const;
    /// Whether the position lies on that point's symbol in the 2D view.
    bool isPointHit2D(const P2D &position, int index) const;

    // For GPS receivers: name and positions. A \a prefix of 0 is no letter.
    GpsTrack toGpsTrack() const;
    GpsRoute toGpsRoute(char prefix) const; ///< its points are WPa, WPa1, WPa2, ...
    /// Its points are WPa1, WPa2, ...; no name in the list is used again, for route or points.
    void appendAsGpsRoute(std::vector<GpsRoute> &routes, char prefix) const;

    // Exchange files (geoobjects/exchange/). A failed write leaves the old file; the readers fill a
    // new line, and give it no point when they fail.
    bool writePath2DFile(const QString &fileName) const;
    bool readPath2DFile(const QString &fileName);                 ///< names the line after the file
    static bool isProtectedPath2DFile(const QByteArray &content); ///< enciphered: not readable
    bool writeCoordinateText(const QString &fileName, int system) const; ///< a CoordSystem
    /// Latitude and longitude, or the grid of Luxembourg; it finds the separator by itself.
    bool readCoordinateText(const QString &fileName);

    /// The record shares the points that have not changed with the records taken before.
    void getState(PathState &state) const;
    /// True when the kind has changed. Lock, remark and visibility are not undone: they are only
    /// given to a line that \a isNew.
    bool setState(const PathState &state, bool isNew = false);

    // Laying the line on the terrain of the 3D view.
    void refreshDrawables() { invalidateDraping(); }
    void invalidateDraping() { m_isDraped = false; }
    void invalidate3D(bool drapeNow);
    bool needsDraping() const { return !m_isDraped; }
    void resetDraping();
    void initQuadtree(const BBox2D &box, int levels);
    void fitQuadtreeToTerrain(); ///< to that of the registry, when there is one
    PathQuadtree &getQuadtree() const { return *m_quadtree; }
    /// Cuts the line into the tiles of its quadtree. False when that was still up to date.
    bool buildDraping();
    /// The terrain has drawn this tile: the line's pieces in it are drawn in the same frame.
    void drapeTile(int tileKey, int terrainTileHandle);
    const std::vector<PathQuadTile *> &getTilesToDraw() const { return m_tilesToDraw; }
    void drawVisibleTiles();
    void clearTilesToDraw() { m_tilesToDraw.clear(); }
    void discardDisplayLists();

private:
    const PathDrawStyle &getStyle(int which, bool *ok) const;
    template <class Change>
    void changeStyles(int which, Change change);
    bool loadPoints(XML_File &element);
    void pointsChanged();
    void record(LastChangeKind kind, const QString &text, int point = -1);
    void recordPointAdded();

    int m_kind = Line;
    std::unique_ptr<PathDrawable2D> m_drawable2D;
    std::unique_ptr<PathDrawable3D> m_drawable3D;
    Points m_points;
    int m_selectedPoint = -1;
    double m_widthFactor = 1;
    P2D m_markPosition;
    bool m_isMarkVisible = false;

    std::unique_ptr<PathQuadtree> m_quadtree;
    std::vector<PathQuadTile *> m_tilesToDraw;
    bool m_isDraped = false;
    bool m_displayListsStale = false;

    mutable PointRecord m_lastRecord;
};
