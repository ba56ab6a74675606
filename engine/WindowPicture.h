#pragma once

#include "engine/PixelPicture.h"
#include "resources/handles/CHandle.h"

/// A large picture file (".jp2", ".ecw") of which each tile reads only its window.
class WindowPicture : public PixelPicture
{
public:
    WindowPicture(FileHandle file, const BBox2D &place);

protected:
    std::unique_ptr<RawPicture> readWindow(const Window &window, int halvings) override;

private:
    FileHandle m_file;
};
