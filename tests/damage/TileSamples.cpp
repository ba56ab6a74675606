/*
 * Makes tiled pictures, tiled heights and pyramids, and damages one part of them at a time while
 * the parts around it stay sound. A write function lays a header and a container into the folder,
 * and a reader opens the header through CFileManager and asks for tile "3" or, for a pyramid, its
 * description. Headers, container keys and readers must agree on that tile name, on the postfixes
 * and on the name of the list, else even the sound form gives nothing.
 */
#include "Sample.h"

#include "mapdata/blobHashTable.h"
#include "resources/files/CFileManager.h"
#include "resources/files/CHeightfieldTileFileResource.h"
#include "resources/files/QtfHeader.h"
#include "resources/files/QthfHeader.h"
#include "resources/files/TileContainerWriter.h"
#include "tests/platform/Jp2File.h"
#include "tests/resources/PictureFiles.h"

namespace {

// Shared by writeContainer and both headers, which find the container's entries through it.
constexpr char listName[] = "tiles.list";
using Entries = std::vector<std::pair<std::string, Bytes>>;

// Writes the entries in the order given; close comes last, before a reader opens the container.
void writeContainer(const std::string &folder, const Entries &entries)
{
    TileContainerWriter container;
    std::string list = listName;
    container.open(folder + "tiles.any", list);
    for (const auto &[key, bytes] : entries)
        container.write(key, bytes);
    container.close();
}

/// The header file as it is written, to be damaged itself.
template <class Header>
std::function<Bytes(const std::string &)> makeHeader(const Header &header)
{
    // Captures a copy of the header, so the function can outlive the argument, as makeHeightHeader
    // does.
    return [=](const std::string &folder) {
        header.write(folder + "header");
        return readFile(folder + "header");
    };
}

// --- Tiled pictures

QtfHeader pictureHeader(const char *extension)
{
    // The box is 8192 units wide and high, 8 units for one of the 1024 pixels; tiles of 256 pixels
    // make 4 a side.
    QtfHeader header;
    header.width = header.height = 1024;
    header.blobName = header.dataBlobName = listName;
    header.tileFileExtension = extension;
    header.quadtreeBox = header.modelBox = BBox2D(P2D(3450000, 5680000), P2D(3458192, 5688192));
    header.tileWidth = header.tileHeight = 256;
    header.maxQuadtreeDepth = 3;
    return header;
}

bool readPictureTile(const std::string &folder)
{
    CFileManager &files = *CFileManager::instance();
    const FileHandle file = files.openFile(folder + "a.qtf", true);
    ImageRegionRequest request;
    request.width = request.height = 32;
    // The name without its extension; the container holds it as "3.png" or "3.txt", for example.
    request.tileName = "3";
    request.priority = ImageRegionRequest::required;
    // get() waits for the answer, so the request has ended before the handle is given up.
    const bool isFound = files.requestRegion(file, request).get().loaded;
    files.deleteFile(file);
    return isFound;
}

/// A tile whose own bytes are damaged, in a sound container.
Sample pictureTile(const char *extension, const std::function<Bytes()> &make)
{
    // Keeps extension as a pointer, which must stay valid as long as the sample; string literals
    // do.
    return {std::string(extension) + "-tile", [=](const std::string &) { return make(); },
            [=](const std::string &folder, const Bytes &content) {
                const QtfHeader header = pictureHeader(extension);
                header.write(folder + "a.qtf");
                // The key comes from the header, so it follows the extension. Check sums are
                // renewed after the damage, not before, or they would no longer fit.
                writeContainer(folder, {{header.tileKey("3"), withCheckSums(content)}});
            },
            readPictureTile};
}

Sample pictureHeaderSample()
{
    // The header is damaged but the tile keeps the key "3.png", so a header that now names another
    // extension or list may lead to no tile.
    return {"a.qtf", makeHeader(pictureHeader("png")),
            [](const std::string &folder, const Bytes &content) {
                writeFile(folder + "a.qtf", content);
                writeContainer(folder, {{"3.png", encodePng(redOverBlue())}});
            },
            readPictureTile};
}

/// Tiles that are windows of a large picture, which lies in the container as well.
void writeWindowTile(const std::string &folder, const Bytes &window, const Bytes &picture)
{
    // The header says "ecw", yet the tile lies under "3.txt": its text names the picture and the
    // part of it that makes up the tile.
    pictureHeader("ecw").write(folder + "a.qtf");
    writeContainer(folder, {{"3.txt", window}, {"large.jp2", picture}});
}

Bytes makeLargePicture(const std::string &folder)
{
    // The value x ^ y changes from pixel to pixel, such as 5 ^ 3 = 6 and 5 ^ 4 = 1, so the picture
    // is not flat.
    writeJp2(folder + "large.jp2", 64, 64, 3, [](int x, int y, int) { return x ^ y; });
    return readFile(folder + "large.jp2");
}

// As inclusive corners, 32 to 63 and 0 to 31 give 32 by 32 pixels, a quarter of the 64 by 64
// picture.
const Bytes soundWindow = toBytes("large.jp2 32 0 63 31\n");

Sample windowTile()
{
    return {"window-tile", [](const std::string &) { return soundWindow; },
            [](const std::string &folder, const Bytes &content) {
                // The picture is made anew in the folder of the form, since the container there
                // needs it beside the damaged window.
                writeWindowTile(folder, content, makeLargePicture(folder));
            },
            readPictureTile};
}

Sample windowPicture()
{
    // The reverse of windowTile: the window stays sound and the picture that it points to is
    // damaged.
    return {"window-picture", makeLargePicture,
            [](const std::string &folder, const Bytes &content) {
                writeWindowTile(folder, soundWindow, content);
            },
            readPictureTile};
}

// --- Tiled heights

QthfHeader heightHeader()
{
    // The box and the postfixes must match soundTileConfig and the keys in writeHeights.
    QthfHeader header;
    header.blobName = listName;
    header.tileConfigPostfix = ".cfg";
    header.tileHeightfieldPostfix = ".hf";
    header.tileNormalmapPostfix = ".nm";
    header.modelBox = header.quadtreeBox = BoundingBox3D(P3D(0, 0, 0), P3D(8192, 8192, 500));
    header.maxDepth = header.realDepth = 3;
    header.coordSystem = "csGK";
    header.zone = 3;
    header.heightFormat = header.normalFormat = "float";
    return header;
}

bool readHeightTile(const std::string &folder)
{
    CFileManager &files = *CFileManager::instance();
    const FileHandle file = files.openFile(folder + "a.qthf");
    // valid is read while the file is still open; deleteFile follows once the answer is there.
    const bool isFound = files.requestTile(file, {"3", true, true, 1}).get()->valid;
    files.deleteFile(file);
    return isFound;
}

// Begins with a grid of 2 by 2 values; the last six numbers repeat the corners of the box in
// heightHeader.
const Bytes soundTileConfig = toBytes("2 2 0.5 0 0 0 8192 8192 500");

void writeHeights(const std::string &folder, const Bytes &header, const Bytes &config,
                  const Bytes &heights)
{
    writeFile(folder + "a.qthf", header);
    // The key of the configuration has "_ascii" before the postfix, the others do not. The normals
    // take 2 * 2 points * 3 floats * 4 bytes = 48 bytes.
    writeContainer(folder, {{"3_ascii.cfg", config}, {"3.hf", heights}, {"3.nm", Bytes(48, 63)}});
}

// Gives the bytes to be damaged for a.qthf and the sound header for the two other height samples.
const auto makeHeightHeader = makeHeader(heightHeader());
// 2 * 2 floats of 4 bytes; four bytes of 63 (0x3F) make a float of about 0.747.
const Bytes soundHeights(16, 63);

// --- Pyramids

bool readPyramid(const std::string &folder)
{
    CFileManager &files = *CFileManager::instance();
    const FileHandle file = files.openFile(folder + "a.mpf");
    // A copy, so it can still be asked after the file is given up.
    const MpfDescription pyramid = files.getMpfDescription(file);
    files.deleteFile(file);
    // A tile name is asked for only if there are parts at all.
    return pyramid.partsX > 0 && !pyramid.tileFile(0, 0, 0).empty();
}

Bytes makePyramid(const std::string &folder)
{
    MpfDescription pyramid;
    pyramid.baseName = "tiles";
    pyramid.lowResPicture = "small.png";
    pyramid.resolutionX = pyramid.resolutionY = 1024;
    pyramid.sizeX = pyramid.sizeY = 1000;
    pyramid.partsX = pyramid.partsY = 2;
    pyramid.maxLevel = 4;
    pyramid.activeArea.setCArea(P2D(0.1, 0.1), P2D(0.9, 0.9));
    pyramid.save(folder + "a.mpf");
    Bytes text = readFile(folder + "a.mpf");
    // Sections added by hand behind what save() wrote, so that the reader meets them too. The
    // corner (1,0.9) makes the area something other than a rectangle.
    const Bytes area = toBytes("[D AREA]\n(0,0) (1,0) (0,1) (1,0.9)\n[D FRAME]\n(0,0) (1,1)\n");
    text.insert(text.end(), area.begin(), area.end());
    return text;
}

} // namespace

Samples tileSamples()
{
    return {
        pictureHeaderSample(),
        pictureTile("png", [] { return encodePng(redOverBlue()); }),
        pictureTile("jpg", [] { return encodeJpeg(redOverBlue(), 80); }),
        windowTile(),
        windowPicture(),
        {"a.qthf", makeHeightHeader,
         [](const std::string &folder, const Bytes &content) {
             // In the three height samples, content takes the place of another argument each time;
             // the other two stay sound.
             writeHeights(folder, content, soundTileConfig, soundHeights);
         },
         readHeightTile},
        {"height-config", [](const std::string &) { return soundTileConfig; },
         [](const std::string &folder, const Bytes &content) {
             writeHeights(folder, makeHeightHeader(folder), content, soundHeights);
         },
         readHeightTile},
        {"heights", [](const std::string &) { return soundHeights; },
         [](const std::string &folder, const Bytes &content) {
             writeHeights(folder, makeHeightHeader(folder), soundTileConfig, content);
         },
         readHeightTile},
        {"a.mpf", makePyramid, asFile("a.mpf"), readPyramid},
    };
}
