/*
 * Maps points and paths onto one numbering of kinds, finds the icon for a kind and converts an
 * object in place. The draw types of a point and the kinds of a path must keep the values of the
 * enum, because they are passed through unchanged.
 */
#include "HalcyonGui/objects/ObjectKind.h"

#include "geoobjects/model/POI.h"
#include "geoobjects/model/Path.h"

int ObjectKind::of(const GvGeoObject &object)
{
    if (object.getType() == GvGeoObject::PointObject)
        return static_cast<const POI &>(object).getDrawType();
    return static_cast<const Path &>(object).getKind();
}

QIcon ObjectKind::icon(int kind)
{
    // Indexed by kind, so the order must match the enum; the empty icon holds the place of NoSign.
    static const QIcon icons[] = {QIcon(":/icons/object-picture.svg"),
                                  QIcon(":/icons/object-text.svg"),
                                  QIcon(":/icons/object-marker.svg"),
                                  QIcon(":/icons/object-annotation.svg"),
                                  QIcon(),
                                  QIcon(":/icons/object-line.svg"),
                                  QIcon(":/icons/object-area.svg")};
    return kind >= 0 && kind < int(std::size(icons)) ? icons[kind] : QIcon();
}

void ObjectKind::convert(GvGeoObject &object, int kind)
{
    if (kind == of(object))
        return;
    if (auto *path = dynamic_cast<Path *>(&object)) {
        path->changeKind(kind);
        return;
    }
    // The caller must pass a point's kind here and a path's kind above, as neither is checked.
    auto &point = static_cast<POI &>(object);
    // Name and text are read before the types change and written back afterwards. The text of the
    // 2D sign then serves both signs; a marker gets None3D.
    const QString name = point.getName(), text = point.getText(Which::Only2D);
    const int kind3D = kind == Picture ? POI::Picture3D : kind == Text ? POI::Text3D : POI::None3D;
    point.setDrawTypes(kind, kind3D);
    point.setName(name);
    point.setText(Which::Both, text);
}
