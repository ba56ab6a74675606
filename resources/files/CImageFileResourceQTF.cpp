/*
 * Serves a picture whose tiles are container entries. readHeader reads the description and opens
 * the containers; each region read then finds one entry by the key made from the tile name,
 * decodes it and has fillRegion scale it. An entry is a JPEG or PNG picture or, for the ECW kind,
 * a text that names a window of a large picture.
 */
#include "resources/files/CImageFileResourceQTF.h"

#include "platform/Paths.h"
#include "resources/files/ContainerEntry.h"
#include "resources/pictures/PictureCodec.h"

#include <sstream>

bool CImageFileResourceQTF::readHeader(Header &header)
{
    if (!isFileReadable())
        return failMissing();
    m_qtf.read(getFileName());
    header = {8, 3, m_qtf.width, m_qtf.height};
    loadContainers(); // without them every tile is missing, until a data medium brings them
    return true;
}

void CImageFileResourceQTF::loadContainers()
{
    const std::string folder = folderOf(getFileName());
    m_tiles = std::make_unique<blobVolumeList>();
    // Cleared first, so that null keeps its meaning when the containers are opened again.
    m_ecwData.reset();
    m_tiles->load((folder + m_qtf.blobName).c_str());
    if (m_qtf.tileKind() != FileKind::ecw || m_qtf.dataBlobName.empty())
        return;
    m_ecwData = std::make_unique<EcwContainers>();
    m_ecwData->load(folder + m_qtf.dataBlobName);
}

bool CImageFileResourceQTF::readRegion(const ImageRegionRequest &request,
                                       std::vector<unsigned char> &pixels)
{
    // The exchange takes and clears the flag in one step, before loading: a request that comes in
    // meanwhile is kept for the next read.
    if (m_reopenContainers.exchange(false))
        loadContainers();
    const auto picture = readTile(request);
    return picture && fillRegion(request, std::move(*picture), pixels);
}

std::unique_ptr<RawPicture> CImageFileResourceQTF::readTile(const ImageRegionRequest &request)
{
    const std::vector<uint8_t> entry =
        readContainerEntry(*m_tiles, m_qtf.tileKey(request.tileName));
    if (entry.empty())
        return nullptr;
    switch (m_qtf.tileKind()) {
    case FileKind::jpg:
        return decodeJpegMemory(entry.data(), entry.size(), true);
    case FileKind::png:
        return decodePngMemory(entry.data(), entry.size());
    case FileKind::ecw:
        // The size leaves out the border on both sides: a width of 260 with a border of 2 asks for
        // 256.
        return readWindowTile(std::string(entry.begin(), entry.end()),
                              request.width - 2 * request.borderX,
                              request.height - 2 * request.borderY);
    default:
        return nullptr;
    }
}

/// \a window: "NAME LEFT TOP RIGHT BOTTOM", the corners inclusive.
std::unique_ptr<RawPicture> CImageFileResourceQTF::readWindowTile(const std::string &window,
                                                                  int width, int height)
{
    std::istringstream text(window);
    // Keeps the global locale's digit grouping out of the numbers.
    text.imbue(std::locale::classic());
    std::string name;
    int x0, y0, x1, y1;
    // The name ends at the first white space, so it can't contain any.
    if (!(text >> name >> x0 >> y0 >> x1 >> y1))
        return nullptr;
    // With containers the name is a key in them, otherwise a file beside the ".qtf" file.
    name = m_ecwData ? m_ecwData->viewName(name) : folderOf(getFileName()) + name;
    return readEcwView(name, x0, y0, x1, y1, width, height);
}
