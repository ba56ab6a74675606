#pragma once

#include "mapdata/Future.h"
#include "resources/files/CFileResource.h"
#include "resources/handles/RequestWorker.h"
#include "resources/pictures/ImageRegion.h"

#include <condition_variable>

/// A picture file that is read region by region on a worker thread of its own.
///
/// A reader for one format derives from this class and supplies readHeader and readRegion. It
/// keeps no thread or lock for them; data that it holds between two reads it guards itself when
/// unload or sizeInBytes touch them. Its destructor calls reset(), which ends the worker while
/// the reader is still whole.
class CImageFileResource : public CFileResource
{
public:
    CImageFileResource();
    ~CImageFileResource() override;

    /// Reads the header on the calling thread. A picture whose header can't be read stays open
    /// with the size 0.
    bool open(const FileOpenOptions &options) override;

    /// Answers all waiting requests empty and waits for the read that is going on. From then on
    /// every request is answered empty.
    void reset() override;

    ResourceClass getType() const override { return ResourceClass::imageFile; }

    int getWidth() { return header().width; }
    int getHeight() { return header().height; }
    bool isRGB() { return header().hasLayout(3); }
    bool isRGBA() { return header().hasLayout(4); }
    bool isGrey() { return header().hasLayout(1); }
    int getSamplesPerPixel() { return header().samplesPerPixel; }

    /// Queues the request. The answer always comes, at the latest when the file is released.
    Future<ImageRegionResult> storeAsync(const ImageRegionRequest &request);

    /// Reads at once, on the calling thread.
    ImageRegionResult executeRegionRead(const ImageRegionRequest &request);

protected:
    struct Header
    {
        int bitsPerSample = 0, samplesPerPixel = 0, width = 0, height = 0;

        bool hasLayout(int samples) const
        {
            return bitsPerSample == 8 && samplesPerPixel == samples;
        }
    };

    /// Fills \a header from the file getFileName(). False with an error text when that fails.
    virtual bool readHeader(Header &header) = 0;

    /// Does it for a format that always gives RGB and is read from the bytes of its file.
    using SizeReader = bool (*)(const uint8_t *bytes, size_t size, int &width, int &height);
    bool readRgbHeader(Header &header, SizeReader readSize);

    /// Fills \a pixels with request.width x request.height pixels of request.format, rows from top
    /// to bottom. One region at a time for each picture.
    virtual bool readRegion(const ImageRegionRequest &request,
                            std::vector<unsigned char> &pixels) = 0;

    /// Reads the header and hands it to all who wait for it; for reload.
    bool loadHeader();
    Header header(); ///< waits for the first header when the file was opened so
    void setHeader(const Header &header);

private:
    std::mutex m_headerMutex;
    std::condition_variable m_headerKnown;
    Header m_header;
    bool m_isHeaderDone = false;
    bool m_waitForHeader = false;

    std::mutex m_regionMutex; ///< held for the whole read of a region
    RequestWorker m_worker;
};

/// The reader for the kind of options.fileName, null when there is none. Not opened yet.
std::unique_ptr<CImageFileResource> createImageFileResource(const FileOpenOptions &options);
