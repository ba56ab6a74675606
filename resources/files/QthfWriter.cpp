/*
 * Turns each tile into container entries: a line of text with its size, v and box, the samples of
 * its heights and, where there are some, those of its normals. open must come first, since it
 * keeps the header whose formats and keys addTile uses and lets the container fill in the blobName
 * that close stores. The header file is written last, and only after the container closed well.
 */
#include "resources/files/QthfWriter.h"

#include "base/NumberText.h"

#include <QtEndian>

namespace {

std::vector<uint8_t> describe(const HeightfieldData &tile)
{
    std::string text =
        std::to_string(tile.heights.columns()) + ' ' + std::to_string(tile.heights.rows());
    const P3D &min = tile.box.min, &max = tile.box.max;
    for (const double value : {tile.v, min.x, min.y, min.z, max.x, max.y, max.z})
        text += ' ' + formatFixed(value);
    text += '\n';
    return {text.begin(), text.end()};
}

class SampleWriter
{
public:
    explicit SampleWriter(int bytesPerSample) : m_bytesPerSample(bytesPerSample) {}

    // Stores 4-byte samples as float, others as a rounded 2-byte number: 12.6 becomes 13, -5
    // becomes 0 and 70000 becomes 65535.
    void add(double value)
    {
        m_bytes.resize(m_bytes.size() + size_t(m_bytesPerSample));
        uint8_t *end = m_bytes.data() + m_bytes.size();
        if (m_bytesPerSample == 4)
            qToLittleEndian(float(value), end - 4);
        else
            qToLittleEndian(quint16(std::clamp(std::round(value), 0.0, 65535.0)), end - 2);
    }
    const std::vector<uint8_t> &bytes() const { return m_bytes; }

private:
    const int m_bytesPerSample;
    std::vector<uint8_t> m_bytes;
};

} // namespace

bool QthfWriter::open(const std::string &file, const QthfHeader &header)
{
    m_file = file;
    m_header = header;
    return m_container.open(file, m_header.blobName);
}

bool QthfWriter::addTile(const std::string &tileName, const HeightfieldData &tile)
{
    SampleWriter heights(m_header.heightBytes());
    for (int i = 0; i < tile.heights.count(); ++i)
        heights.add(tile.heights[i]);
    // A tile without heights gives no bytes, which the container takes as a failure, so close
    // fails as well.
    if (!m_container.write(m_header.configKey(tileName), describe(tile))
        || !m_container.write(m_header.heightKey(tileName), heights.bytes()))
        return false;
    if (tile.normals.count() == 0)
        return true;

    const bool isFloat = m_header.normalBytes() == 4;
    SampleWriter normals(m_header.normalBytes());
    for (int i = 0; i < tile.normals.count(); ++i) {
        const V3D &normal = tile.normals[i];
        // The whole numbers cannot be negative, so -1 becomes 1, 0 becomes 32768 and 1 becomes
        // 65535.
        for (const double part : {normal.x, normal.y, normal.z})
            normals.add(isFloat ? part : 32768 + 32767 * part);
    }
    return m_container.write(m_header.normalKey(tileName), normals.bytes());
}

bool QthfWriter::close()
{
    return m_container.close() && m_header.write(m_file);
}
