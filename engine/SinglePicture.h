#pragma once

#include "engine/PixelPicture.h"

#include <string>
#include <vector>

/// A picture file that is decoded once and kept in memory.
class SinglePicture : public PixelPicture
{
public:
    SinglePicture(const std::string &file, const BBox2D &place);
    ~SinglePicture() override;

protected:
    std::unique_ptr<RawPicture> readWindow(const Window &window, int halvings) override;

private:
    std::vector<std::unique_ptr<RawPicture>> m_levels; ///< each half the size of the one before
};
