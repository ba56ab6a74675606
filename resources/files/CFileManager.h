#pragma once

#include "base/shapes/BBox2D.h"
#include "mapdata/Future.h"
#include "resources/files/FileOpenOptions.h"
#include "resources/files/HeightfieldData.h"
#include "resources/files/MpfDescription.h"
#include "resources/handles/CHandleManager.h"
#include "resources/pictures/ImageRegion.h"

#include <map>

class CCfgFileResource;
class CFileResource;
class CHeightfieldTileFileResource;
class CImageFileResource;
class CImageFileResourceQTF;
class CMpfFileResource;
class CTileFileResource;

/// Owner of all files of the resource layer: pictures, pyramid descriptions, scene files, height
/// tiles. A file has one handle, however its name is spelled.
///
/// Any thread. A handle that no longer resolves, or belongs to another kind of file, gives 0,
/// false, an empty box or an empty answer; nobody waits for a file that was released.
class CFileManager : public CBaseObject
{
public:
    static CFileManager *instance(); ///< never destroyed

    /// 0 when the file can't be opened (see getLastError), and from then on for the same name.
    FileHandle openFile(const std::string &name, bool waitForHeader = false, int threadCount = 1,
                        int threadPriority = FileOpenOptions::defaultPriority);
    FileHandle openWithOptions(const FileOpenOptions &options);

    void lockFile(FileHandle file);
    unsigned unlockFile(FileHandle file); ///< how many locks are left
    /// A locked file stays until it is deleted again after its last unlock.
    void deleteFile(FileHandle file);

    std::string getFileName(FileHandle file);
    void setMaxMemory(uint32_t bytes);
    bool isEcwFile(FileHandle file);
    bool isQthfFile(FileHandle file);

    // Pictures
    int getImageWidth(FileHandle file);
    int getImageHeight(FileHandle file);
    bool isImageRGB(FileHandle file);
    bool isImageRGBA(FileHandle file);
    bool isImageGrey(FileHandle file);
    /// The answer always comes, if only an empty one.
    Future<ImageRegionResult> requestRegion(FileHandle file, const ImageRegionRequest &request);
    /// For a caller that would wait for the answer anyway: reads at once, on his own thread.
    ImageRegionResult readRegion(FileHandle file, const ImageRegionRequest &request);

    // Tiled pictures (QTF)
    int getQtfTileWidth(FileHandle file);
    int getQtfTileHeight(FileHandle file);
    int getQtfMaxDepth(FileHandle file);
    BBox2D getQtfModelBox(FileHandle file);
    BBox2D getQtfQuadtreeBox(FileHandle file);
    void reopenQtfContainers(FileHandle file); ///< before the next read

    // Height tiles (QTHF)
    /// The answer always comes and is never null.
    Future<std::shared_ptr<HeightfieldData>> requestTile(FileHandle file,
                                                         const HeightfieldFileRequest &request);
    BoundingBox3D getQthfModelBox(FileHandle file);
    BoundingBox3D getQthfQuadtreeBox(FileHandle file);
    double getQthfNoHeightValue(FileHandle file);
    int getQthfMaxDepth(FileHandle file);
    int getQthfRealDepth(FileHandle file);

    // Pyramids (MPF)
    MpfDescription getMpfDescription(FileHandle file); ///< an empty one for other files
    std::string getMpfBaseName(FileHandle file);       ///< of the tile files, with their folder
    /// Where the pyramid's files lie, with the last separator, when not beside the description.
    void setMpfDirectory(FileHandle file, const std::string &directory);

private:
    template <class R>
    using Table = CHandleManager<R, FileHandle, const FileOpenOptions>;

    CFileManager();

    bool create(FileHandle &file, const FileOpenOptions &options);
    template <class R>
    bool createIn(Table<R> &table, FileHandle &file, const FileOpenOptions &options);
    template <class Use>
    void useTable(FileHandle file, Use use);
    std::shared_ptr<CFileResource> access(FileHandle file);
    std::shared_ptr<CImageFileResourceQTF> accessQtf(FileHandle file);
    std::shared_ptr<CHeightfieldTileFileResource> accessQthf(FileHandle file);

    Table<CImageFileResource> m_images;
    Table<CMpfFileResource> m_pyramids;
    Table<CCfgFileResource> m_scenes;
    Table<CTileFileResource> m_tiles;

    std::mutex m_openMutex; ///< held while a file opens, so that nobody opens it twice
    std::map<std::string, FileHandle> m_names; ///< as on disk; 0: could not be opened
};
