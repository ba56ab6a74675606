#pragma once

#include "mapdata/Future.h"
#include "resources/files/CFileResource.h"
#include "resources/files/HeightfieldData.h"
#include "resources/handles/RequestWorker.h"

/// A file of height tiles that are loaded on a worker thread of its own.
///
/// A reader derives from this class and supplies readHeader and load; its destructor calls
/// reset(), which ends the worker while the reader is still whole.
class CTileFileResource : public CFileResource
{
public:
    CTileFileResource();
    ~CTileFileResource() override;

    /// Reads the header on the calling thread; one that fails leaves a file without tiles.
    bool open(const FileOpenOptions &options) override;

    /// Answers all waiting requests empty and waits for the tile that is being loaded.
    void reset() override;

    /// Queues the request. The answer always comes and is never null.
    Future<std::shared_ptr<HeightfieldData>> storeAsync(const HeightfieldFileRequest &request);

protected:
    virtual bool readHeader() = 0;
    /// On the worker thread.
    virtual std::shared_ptr<HeightfieldData> load(const HeightfieldFileRequest &request) = 0;

private:
    RequestWorker m_worker;
};

/// The reader for the kind of options.fileName, null when there is none. Not opened yet.
std::unique_ptr<CTileFileResource> createTileFileResource(const FileOpenOptions &options);
