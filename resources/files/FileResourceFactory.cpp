/*
 * Picks the class that handles a picture or height-tile file, by the kind its name stands for.
 * Pictures and height tiles have a function each, and either one answers null for a kind it
 * doesn't serve. The file itself isn't touched here.
 */
#include "resources/files/CHeightfieldTileFileResource.h"
#include "resources/files/CImageFileResourceBLOBPNE.h"
#include "resources/files/CImageFileResourceBMP.h"
#include "resources/files/CImageFileResourceECW.h"
#include "resources/files/CImageFileResourceJPG.h"
#include "resources/files/CImageFileResourcePNG.h"
#include "resources/files/CImageFileResourceQTF.h"
#include "resources/files/CImageFileResourceTIFF.h"

std::unique_ptr<CImageFileResource> createImageFileResource(const FileOpenOptions &options)
{
    switch (fileKindFromName(options.fileName)) {
    case FileKind::bmp:
        return std::make_unique<CImageFileResourceBMP>();
    case FileKind::png:
        return std::make_unique<CImageFileResourcePNG>();
    case FileKind::tiff:
        return std::make_unique<CImageFileResourceTIFF>();
    case FileKind::jpg:
        return std::make_unique<CImageFileResourceJPG>();
    // Names ending in "jpc" arrive as jp2 too, so three endings share this class with "ecw".
    case FileKind::jp2:
    case FileKind::ecw:
        return std::make_unique<CImageFileResourceECW>();
    case FileKind::pne:
        return std::make_unique<CImageFileResourcePNE>();
    case FileKind::blobpne:
        return std::make_unique<CImageFileResourceBLOBPNE>();
    case FileKind::qtf:
        return std::make_unique<CImageFileResourceQTF>();
    // Height tiles (qthf), epf, epc, mpf, cfg and unknown names end here, so the caller must test
    // for null.
    default:
        return nullptr;
    }
}

std::unique_ptr<CTileFileResource> createTileFileResource(const FileOpenOptions &options)
{
    if (fileKindFromName(options.fileName) == FileKind::qthf)
        return std::make_unique<CHeightfieldTileFileResource>();
    return nullptr;
}
