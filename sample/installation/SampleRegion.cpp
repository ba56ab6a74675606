#include "sample/installation/SampleRegion.h"

#include "core/CoordManager.h"

namespace {

constexpr double quadtreeSize = 65536, dataSize = quadtreeSize / 4;

/// The lower left corner of the root tile. A multiple of 4 m, because single precision holds no
/// finer eastings where a zone stands in front of them.
P2D corner(const Edition &edition)
{
    if (edition.coordinateSystem == CoordSystem::Ch1903)
        return {568000, 168000};
    return {edition.zone * 1e6 + 424000, 5648000};
}

const char *nameOf(int coordinateSystem)
{
    switch (coordinateSystem) {
    case CoordSystem::Utm:
        return "csUTM";
    case CoordSystem::Ch1903:
        return "csCH1903";
    default:
        return "csGK";
    }
}

/// The first volume list of the edition in a folder, or one that only the sample knows.
QString listIn(const Edition &edition, const QString &folder)
{
    for (const VolumeList &list : edition.volumeLists) {
        if (list.folder == folder)
            return folder + '/' + list.fileName;
    }
    return folder + "/muster_virt.txt";
}

} // namespace

SampleRegion::SampleRegion(const Edition &edition)
    : views{{"Karte", "TD/karte.qtf", "SD/tk25_3D.cfg"},
            {"Luftbild", "TD/luftbild.qtf", "SD/luftbild_3D.cfg"}},
      pictureList(listIn(edition, "TD")), heightList(listIn(edition, "DEM")),
      hasVectorLayer(edition.vectorLayer), coordSystem(nameOf(edition.coordinateSystem)),
      zone(edition.zone)
{
    const P2D lower = corner(edition);
    quadtree = BBox2D(lower, lower + V2D(quadtreeSize, quadtreeSize));
    const P2D lowerData = lower + V2D(dataSize, dataSize);
    data = BBox2D(lowerData, lowerData + V2D(dataSize, dataSize));
}
