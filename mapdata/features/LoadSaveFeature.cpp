/*
 * Moves numbers and points between memory and a little-endian byte record. Access runs through
 * read() and write(), which ask allow() for room first. The error flag is never reset, so a caller
 * can go through a whole record and check once at the end.
 */
#include "mapdata/features/LoadSaveFeature.h"

#include "base/LittleEndian.h"

#include <cmath>
#include <cstring>
#include <iostream>

namespace {

constexpr double maxCoordinate = 1e9; ///< metres

} // namespace

LoadSaveFeature::LoadSaveFeature(std::vector<std::uint8_t> bytes)
    : m_bytes(std::move(bytes)), m_size(m_bytes.size())
{
}

bool LoadSaveFeature::allow(std::size_t length)
{
    // With 3 bytes left, readUInt32() fails without moving on, while a readByte() after it still
    // succeeds.
    if (m_position + length <= m_size)
        return true;
    std::cerr << "LoadSaveFeature: Access denied!\n";
    m_error = true;
    return false;
}

template <class T>
T LoadSaveFeature::read()
{
    if (!allow(sizeof(T)))
        return 0;
    const T value = loadLittleEndian<T>(&m_bytes[m_position]);
    m_position += sizeof(T);
    return value;
}

template <class T>
void LoadSaveFeature::write(T value)
{
    if (!allow(sizeof(T)))
        return;
    // Appending fits the position because a writer starts empty: both grow by the same number of
    // bytes.
    appendLittleEndian(m_bytes, value);
    m_position += sizeof(T);
}

std::uint8_t LoadSaveFeature::readByte()
{
    return read<std::uint8_t>();
}

std::uint16_t LoadSaveFeature::readUInt16()
{
    return read<std::uint16_t>();
}

std::uint32_t LoadSaveFeature::readUInt32()
{
    return read<std::uint32_t>();
}

float LoadSaveFeature::readFloat()
{
    const std::uint32_t bits = readUInt32();
    float value;
    std::memcpy(&value, &bits, sizeof value);
    return value;
}

V2D LoadSaveFeature::readPoint()
{
    // Declarators are evaluated in order, so x is read first; as two function arguments the order
    // would be open.
    const double x = readFloat(), y = readFloat();
    if (std::abs(x) < maxCoordinate && std::abs(y) < maxCoordinate) // false for "not a number"
        return {x, y};
    m_error = true;
    return {};
}

void LoadSaveFeature::writeByte(int value)
{
    // Only the low 8 bits are kept: 300 is written as 44.
    write(std::uint8_t(value));
}

void LoadSaveFeature::writeUInt16(int value)
{
    write(std::uint16_t(value));
}

void LoadSaveFeature::writeUInt32(std::uint32_t value)
{
    write(value);
}

void LoadSaveFeature::writeFloat(double value)
{
    const float single = float(value);
    std::uint32_t bits;
    std::memcpy(&bits, &single, sizeof bits);
    write(bits);
}

void LoadSaveFeature::writePoint(const V2D &point)
{
    writeFloat(point.x);
    writeFloat(point.y);
}
