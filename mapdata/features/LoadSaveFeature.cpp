#include "mapdata/features/LoadSaveFeature.h"

#include "base/LittleEndian.h"

#include <cmath>
#include <cstring>
#include <iostream>

namespace {

constexpr float maxCoordinate = 1e9f; ///< metres; also tells "no number" apart

} // namespace

LoadSaveFeature::LoadSaveFeature(std::vector<std::uint8_t> bytes)
    : m_bytes(std::move(bytes)), m_size(m_bytes.size())
{
}

bool LoadSaveFeature::allow(std::size_t length)
{
    if (length <= remaining())
        return true;
    if (!m_error)
        std::cerr << "LoadSaveFeature: Access denied!\n";
    m_error = true;
    return false;
}

template <class T>
T LoadSaveFeature::readInteger()
{
    if (!allow(sizeof(T)))
        return 0;
    const T value = loadLittleEndian<T>(&m_bytes[m_position]);
    m_position += sizeof(T);
    return value;
}

template <class T>
void LoadSaveFeature::writeInteger(T value)
{
    if (!allow(sizeof(T)))
        return;
    appendLittleEndian(m_bytes, value);
    m_position += sizeof(T);
}

std::uint8_t LoadSaveFeature::readByte()
{
    return readInteger<std::uint8_t>();
}

std::uint16_t LoadSaveFeature::readUInt16()
{
    return readInteger<std::uint16_t>();
}

std::uint32_t LoadSaveFeature::readUInt32()
{
    return readInteger<std::uint32_t>();
}

float LoadSaveFeature::readFloat()
{
    const std::uint32_t bits = readUInt32();
    float value;
    std::memcpy(&value, &bits, sizeof value);
    if (std::abs(value) < maxCoordinate)
        return value;
    m_error = true;
    return 0;
}

void LoadSaveFeature::writeByte(std::uint8_t value)
{
    writeInteger(value);
}

void LoadSaveFeature::writeUInt16(std::uint16_t value)
{
    writeInteger(value);
}

void LoadSaveFeature::writeUInt32(std::uint32_t value)
{
    writeInteger(value);
}

void LoadSaveFeature::writeFloat(double value)
{
    const float single = float(value);
    std::uint32_t bits;
    std::memcpy(&bits, &single, sizeof bits);
    writeUInt32(bits);
}
