#pragma once

#include "base/ColorRGBA.h"
#include "base/algebra/Vector.h"
#include "geoobjects/model/GvGeoObject.h"

#include <QCoreApplication>
#include <memory>

class POIDrawable2D;
class POIDrawable3D;
struct GpsWaypoint;
struct PoiState;
struct SignStyle;

/// A map object that marks one point, with a sign in the 2D view, in the 3D view, or in both.
///
/// Setters with "which" answer whether every sign that it means exists. Getters read the 3D sign
/// for 1 and else the 2D sign; "ok" tells whether it exists.
class POI : public GvGeoObject
{
    Q_DECLARE_TR_FUNCTIONS(POI)

public:
    enum Kind2D { Picture2D, Text2D, Marker2D, Annotation2D, None2D };
    enum Kind3D { Picture3D, Text3D, None3D };

    POI(); ///< with both drawables, of no kind yet
    POI(int kind2D, int kind3D);
    explicit POI(const GpsWaypoint &waypoint); ///< a text point
    POI(const POI &other);
    POI &operator=(const POI &) = delete;
    ~POI() override;

    POI *clone() const override;
    void setLink(const QString &link) override { m_link = link; }
    void changeLink(const QString &link) override;
    void changeName(const QString &name) override;
    void setSelected(bool selected) override; ///< false also ends a run of edits
    bool isSelected() const override;
    DrawableObject *getDrawable2D() const override;
    DrawableObject *getDrawable3D() const override;
    void save(XML_File &element) override;
    bool load(XML_File &element) override; ///< into an object from the default constructor

    // The position in its three forms; each setter derives the two others.
    P2D getPosition() const { return m_geoPosition; } ///< longitude, latitude
    P2D getGridPosition() const { return m_gridPosition; }
    P3D get3DPosition() const { return m_modelPosition; } ///< in the scene, with its height
    void setPosition(const P3D &scene);
    void setGridPosition(const P2D &grid); ///< these two take the height from the terrain
    void setWgs84Position(const P2D &geographic);
    /// Stands the sign on the terrain as it is now. No edit: the height is not saved.
    void placeOnTerrain();

    int getDrawType() const; ///< None2D without a 2D sign
    int get3DDrawType() const;
    /// Both also reset the sign's text and the object's name. False without that drawable.
    bool setDrawType(int kind);
    bool set3DDrawType(int kind);
    /// Also makes or deletes signs; a new one takes the look of the other.
    void setDrawTypes(int kind2D, int kind3D);
    QString defaultName() const { return defaultNameFor(getDrawType(), get3DDrawType()); }
    static QString defaultNameFor(int kind2D, int kind3D);

    QString getText(int which, bool *ok = nullptr) const;
    bool setText(int which, const QString &text);
    ColorRGBA getTextColor(int which, bool *ok = nullptr) const; ///< the 2D sign only for 0
    bool setTextColor(int which, const ColorRGBA &color);
    ColorRGBA getBorderColor(int which, bool *ok = nullptr) const; ///< of the frame line
    bool setBorderColor(int which, const ColorRGBA &color);
    ColorRGBA getFrameColor(int which, bool *ok = nullptr) const; ///< of the background
    bool setFrameColor(int which, const ColorRGBA &color);
    float getBackAlpha(int which, bool *ok = nullptr) const; ///< 1 is opaque
    bool setBackAlpha(int which, float alpha);
    int getBorderType(int which, bool *ok = nullptr) const; ///< SignStyle::Border
    bool setBorderType(int which, int type);
    double getScaleFactor(int which, bool *ok = nullptr) const;
    bool setScaleFactor(int which, double factor);
    double getDistance(int which, bool *ok = nullptr) const; ///< above the ground
    bool setDistance(int which, double distance);
    float getSignHeight(int which, bool *ok = nullptr) const; ///< -1 without the sign
    bool setSignHeight(int which, float height);
    QString getPictureFile(int which, bool *ok = nullptr) const; ///< ok: there is a name
    /// False, with nothing changed, for a file that can't be opened.
    bool setPictureFile(int which, const QString &file);
    /// For both signs, when the same picture lies elsewhere now: no test, no edit.
    void setPictureFileName(const QString &file);

    // The pointer under the 3D sign and the symbol of a marker.
    ColorRGBA getArrowColor(bool *ok = nullptr) const;
    bool setArrowColor(const ColorRGBA &color);
    int get3DArrowType(bool *ok = nullptr) const; ///< SignStyle::Pointer, else none
    bool set3DArrowType(int type);
    int getMarkerType(bool *ok = nullptr) const; ///< SignStyle::Marker
    bool setMarkerType(int type);

    // The same with undo. A colour that could not be set leaves no entry.
    void changePosition(const P3D &scene);
    void changeGridPosition(const P2D &grid);
    void changeWgs84Position(const P2D &geographic);
    bool changeSize(int which, double factor); ///< recorded for one sign at a time only
    bool changeDistance(int which, double distance);
    bool changeBackAlpha(int which, float alpha);
    bool changePictureFile(int which, const QString &file);
    bool changeText(int which, const QString &text);
    bool changeTextColor(int which, const ColorRGBA &color);
    bool changeBorderColor(int which, const ColorRGBA &color);
    bool changeFrameColor(int which, const ColorRGBA &color);
    bool changeArrowColor(const ColorRGBA &color);

    GpsWaypoint toGpsWaypoint() const;

    void getState(PoiState &state) const;
    /// True when the kind of a sign has changed. What is edited without undo (lock, remark,
    /// visibility, symbol, frame and pointer style) only goes to an object that \a isNew and to
    /// signs that have to be made again.
    bool setState(const PoiState &state, bool isNew = false);

private:
    template <class Value>
    Value getStyle(int which, bool *ok, Value SignStyle::*member, const Value &fallback) const;
    template <class Value>
    bool setStyle(int which, Value SignStyle::*member, const Value &value);
    static bool isReadable(const QString &file);
    void standAt(const P3D &scene);
    void place(const P2D &geographic, const P2D &grid);
    void record(LastChangeKind kind, const QString &text);
    void recordColor(int which, const QString &text);

    P2D m_gridPosition, m_geoPosition;
    P3D m_modelPosition;
    std::unique_ptr<POIDrawable2D> m_drawable2D;
    std::unique_ptr<POIDrawable3D> m_drawable3D;
};
