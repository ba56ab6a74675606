#pragma once

#include "base/algebra/Vector.h"

#include <cstddef>
#include <cstdint>
#include <vector>

/// The bytes of one vector tile with a position that every read and write moves on. An access
/// beyond the size changes nothing but the error flag, and reads give 0 then.
class LoadSaveFeature
{
public:
    static constexpr std::size_t maxSize = 25'000'000; ///< of a tile

    /// For reading.
    explicit LoadSaveFeature(std::vector<std::uint8_t> bytes);
    /// For writing; \a size is how much fits in.
    explicit LoadSaveFeature(std::size_t size = maxSize) : m_size(size) {}

    std::uint8_t readByte();
    std::uint16_t readUInt16();
    std::uint32_t readUInt32();
    float readFloat();
    /// Two floats. What can't be a place on the grid is an error too.
    V2D readPoint();

    void writeByte(int value);
    void writeUInt16(int value);
    void writeUInt32(std::uint32_t value);
    void writeFloat(double value); ///< in single precision
    void writePoint(const V2D &point);

    bool hasError() const { return m_error; }
    std::size_t getPosition() const { return m_position; }
    const std::vector<std::uint8_t> &getBytes() const { return m_bytes; }

private:
    bool allow(std::size_t length);
    template <class T>
    T read();
    template <class T>
    void write(T value);

    std::vector<std::uint8_t> m_bytes;
    std::size_t m_size;
    std::size_t m_position = 0;
    bool m_error = false;
};
