#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

/// The bytes of one vector tile with a position that every read and write moves on. An access
/// beyond the size changes nothing but the error flag, and reads give 0 then.
/// Its floating-point numbers are coordinates: any that can't be one is an error as well.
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

    void writeByte(std::uint8_t value);
    void writeUInt16(std::uint16_t value);
    void writeUInt32(std::uint32_t value);
    void writeFloat(double value); ///< in single precision

    bool hasError() const { return m_error; }
    std::size_t position() const { return m_position; }
    std::size_t remaining() const { return m_size - m_position; }
    const std::vector<std::uint8_t> &bytes() const { return m_bytes; }

private:
    bool allow(std::size_t length);
    template <class T>
    T readInteger();
    template <class T>
    void writeInteger(T value);

    std::vector<std::uint8_t> m_bytes;
    std::size_t m_size;
    std::size_t m_position = 0;
    bool m_error = false;
};
