/*
 * Reads and writes the header of tiled heights, builds the keys under which a tile's parts are
 * stored, and turns coordinate system names into codes. One field list serves both directions,
 * with the boxes passed as corner points. The three keys of a tile share prefix and name and
 * differ in what follows.
 */
#include "resources/files/QthfHeader.h"

#include "core/CoordSystemInfo.h"
#include "platform/Paths.h"
#include "resources/files/HeaderFields.h"

namespace {

constexpr char formatName[] = "QTHF-File";

// Corners go in the order model min, model max, quadtree min, quadtree max; read() and write()
// both rely on it.
template <class Use>
void useFields(QthfHeader &header, P3D (&boxes)[4], Use use)
{
    use("Blobname", header.blobName);
    use("TileConfigPostfix", header.tileConfigPostfix);
    use("TileHeightfieldPostfix", header.tileHeightfieldPostfix);
    use("TileNormalmapPostfix", header.tileNormalmapPostfix);
    use("TileFilePrefix", header.tileFilePrefix);
    use("ModelBBoxMin", boxes[0]);
    use("ModelBBoxMax", boxes[1]);
    use("QTBBoxMin", boxes[2]);
    use("QTBBoxMax", boxes[3]);
    use("NoHeightValue", header.noHeightValue);
    use("MaxQTDepth", header.maxDepth);
    use("RealQTDepth", header.realDepth);
    use("CoordSystem", header.coordSystem);
    use("Zone", header.zone);
    use("HeightFormat", header.heightFormat);
    use("NormalFormat", header.normalFormat);
}

} // namespace

void QthfHeader::read(const std::string &file)
{
    XML_File xml;
    // A file that can't be opened leaves the header as it was, without a message to the caller.
    if (!xml.openForLoad(QString::fromStdString(resolvePath(file)), formatName))
        return;
    P3D boxes[4];
    useFields(*this, boxes, HeaderFieldReader{xml});
    modelBox = BoundingBox3D(boxes[0], boxes[1]);
    quadtreeBox = BoundingBox3D(boxes[2], boxes[3]);
    xml.close();
}

bool QthfHeader::write(const std::string &file) const
{
    XML_File xml;
    if (!xml.openForSave(QString::fromStdString(resolvePath(file)), formatName))
        return false;
    // A copy, because the shared list takes a header it may change.
    QthfHeader header = *this;
    P3D boxes[] = {modelBox.min, modelBox.max, quadtreeBox.min, quadtreeBox.max};
    useFields(header, boxes, HeaderFieldWriter{xml});
    return xml.close();
}

std::string QthfHeader::configKey(const std::string &tileName) const
{
    // Unlike the other two keys this one has a fixed part: prefix "t", tile "01" and postfix
    // ".cfg" give "t01_ascii.cfg".
    return tileFilePrefix + tileName + "_ascii" + tileConfigPostfix;
}

std::string QthfHeader::heightKey(const std::string &tileName) const
{
    return tileFilePrefix + tileName + tileHeightfieldPostfix;
}

std::string QthfHeader::normalKey(const std::string &tileName) const
{
    return tileFilePrefix + tileName + tileNormalmapPostfix;
}

int coordinateSystemCode(const std::string &name)
{
    // The place in this list is the code, so new names belong at the end.
    static const char *const names[] = {"csGK", "csGEO", "csUTM", "csLUREF", "csCH1903", "csBMN"};
    // Catches a differing count of systems, but not a differing order.
    static_assert(std::size(names) == CoordSystem::Last + 1);
    const auto found = std::find(std::begin(names), std::end(names), name);
    // The comparison is exact: "csgk" gives -1.
    return found == std::end(names) ? -1 : int(found - names);
}
