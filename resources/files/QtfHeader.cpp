/*
 * Reads and writes the header of a tiled picture and derives the keys of its tiles. Both
 * directions run through one field list, with the boxes taken apart into corner points on the way.
 * The tile kind follows from the extension field and in turn shapes the keys.
 */
#include "resources/files/QtfHeader.h"

#include "platform/Paths.h"
#include "resources/files/HeaderFields.h"

namespace {

constexpr char formatName[] = "QTF-File";

// The tags here are the file format, so a changed name makes older files unreadable for that
// field.
template <class Use>
void useFields(QtfHeader &header, P2D (&boxes)[4], Use use)
{
    use("Width", header.width);
    use("Height", header.height);
    use("Blobname", header.blobName);
    use("DataBlobname", header.dataBlobName);
    use("TileFileExtension", header.tileFileExtension);
    use("TileFilePrefix", header.tileFilePrefix);
    use("ModelBBoxMin", boxes[0]);
    use("ModelBBoxMax", boxes[1]);
    use("QTBBoxMin", boxes[2]);
    use("QTBBoxMax", boxes[3]);
    use("TileWidth", header.tileWidth);
    use("TileHeight", header.tileHeight);
    use("MaxQuadtreeDepth", header.maxQuadtreeDepth);
}

} // namespace

void QtfHeader::read(const std::string &file)
{
    XML_File xml;
    // Fields keep what they held before the call, and the caller gets no sign of the failure.
    if (!xml.openForLoad(QString::fromStdString(resolvePath(file)), formatName))
        return;
    P2D boxes[4];
    useFields(*this, boxes, HeaderFieldReader{xml});
    modelBox = BBox2D(boxes[0], boxes[1]);
    quadtreeBox = BBox2D(boxes[2], boxes[3]);
    xml.close();
}

bool QtfHeader::write(const std::string &file) const
{
    XML_File xml;
    if (!xml.openForSave(QString::fromStdString(resolvePath(file)), formatName))
        return false;
    // The field list needs a header it may change, since reading fills it; a const method has to
    // pass a copy.
    QtfHeader header = *this;
    P2D boxes[] = {modelBox.min, modelBox.max, quadtreeBox.min, quadtreeBox.max};
    useFields(header, boxes, HeaderFieldWriter{xml});
    return xml.close();
}

FileKind QtfHeader::tileKind() const
{
    const QString extension = QString::fromStdString(tileFileExtension);
    for (const auto &[text, kind] :
         {std::pair("jpg", FileKind::jpg), {"png", FileKind::png}, {"ecw", FileKind::ecw}}) {
        // Searching inside the text lets "JPG" and ".jpg" both match, but "jpeg" doesn't contain
        // "jpg" and stays unknown.
        if (extension.contains(text, Qt::CaseInsensitive))
            return kind;
    }
    return FileKind::unknown;
}

std::string QtfHeader::tileKey(const std::string &tileName) const
{
    // A tile of a large picture is a text that names its part.
    const bool isText = tileKind() == FileKind::ecw;
    // With prefix "t_" and tile "012", extension "png" gives "t_012.png" and "ecw" gives
    // "t_012.txt".
    return tileFilePrefix + tileName + '.' + (isText ? "txt" : tileFileExtension);
}
