/*
 * Gives maps of different formats one way to be read. open() chooses a source by the kind of file,
 * and everything else is passed on to that source, with an empty answer while there is none. Reads
 * take turns on one mutex; opening and closing don't take it.
 */
#include "engine/MapPicture.h"

#include "engine/AreaSampler.h"
#include "engine/MpfPicture.h"
#include "engine/QtfPicture.h"
#include "engine/SinglePicture.h"
#include "engine/WindowPicture.h"
#include "resources/files/FileKind.h"
#include "resources/pictures/RawPicture.h"

MapPicture::MapPicture() = default;
MapPicture::~MapPicture() = default;

bool MapPicture::open(const QString &file, const BBox2D &place)
{
    close();
    const std::string name = file.toStdString();
    const FileKind kind = fileKindFromName(name);
    // These four kinds are read through the file manager, and one it can't open ends here. For
    // others m_file stays 0, which sends them to SinglePicture at the end of the chain below.
    if (kind == FileKind::qtf || kind == FileKind::mpf || kind == FileKind::jp2
        || kind == FileKind::ecw) {
        m_file = ManagedFile(name);
        if (!m_file.get())
            return false;
    }
    if (kind == FileKind::qtf)
        m_source = std::make_unique<QtfPicture>(m_file.get());
    else if (kind == FileKind::mpf)
        m_source = std::make_unique<MpfPicture>(m_file.get(), place);
    else if (m_file.get())
        m_source = std::make_unique<WindowPicture>(m_file.get(), place);
    else
        m_source = std::make_unique<SinglePicture>(name, place);

    // A source that could not make sense of its file shows it by a box without area.
    const BBox2D box = m_source->getBox();
    if (box.width() > 0 && box.height() > 0)
        return true;
    close();
    return false;
}

void MapPicture::open(std::unique_ptr<PictureSource> source)
{
    m_source = std::move(source);
}

void MapPicture::close()
{
    m_source.reset();
    m_file = ManagedFile();
}

BBox2D MapPicture::getBox() const
{
    return m_source ? m_source->getBox() : BBox2D();
}

BBox2D MapPicture::getModelBox() const
{
    return m_source ? m_source->getModelBox() : BBox2D();
}

int MapPicture::getMaxLevel() const
{
    return m_source ? m_source->getMaxLevel() : -1;
}

std::unique_ptr<RawPicture> MapPicture::readTile(unsigned key)
{
    // Sources may change while they read, as MpfPicture does with the parts it keeps.
    const std::lock_guard lock(m_mutex);
    return m_source ? m_source->readTile(key) : nullptr;
}

std::unique_ptr<RawPicture> MapPicture::readArea(const BBox2D &area, int width, int height,
                                                 const ColorRGBA &background)
{
    const std::lock_guard lock(m_mutex);
    // The source is passed itself: calling readTile() of this class from here would lock the mutex
    // a second time.
    return m_source ? sampleArea(*m_source, area, width, height, background) : nullptr;
}
