#pragma once

#include "engine/PixelPicture.h"
#include "resources/files/MpfDescription.h"
#include "resources/handles/CHandle.h"

#include <functional>
#include <list>
#include <string>

class SinglePicture;

/// A pyramid (".mpf"): a grid of picture files, each with a chain of halved ones.
class MpfPicture : public PixelPicture
{
public:
    MpfPicture(FileHandle file, const BBox2D &place);
    /// A pyramid without a file that describes it: its pictures are named \a base + makeTileName()
    /// + \a ending.
    MpfPicture(const MpfDescription &grid, const std::string &base, const std::string &ending,
               const BBox2D &place);
    ~MpfPicture() override;

    std::unique_ptr<RawPicture> readTile(unsigned key) override;

protected:
    std::unique_ptr<RawPicture> readWindow(const Window &window, int halvings) override;

private:
    struct Part
    {
        std::string name;
        std::unique_ptr<RawPicture> picture; ///< null when the file can't be read
    };
    void measureParts();
    const RawPicture *readPart(int column, int row, int level);

    MpfDescription m_description;
    std::function<std::string(int column, int row, int level)> m_partFile;
    int m_partWidth = 0, m_partHeight = 0;
    std::unique_ptr<SinglePicture> m_overview; ///< for tiles that span very many parts
    std::list<Part> m_lastParts;               ///< the last one used first
};
