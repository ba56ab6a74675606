#pragma once

#include <atomic>
#include <cstdint>

/// The 32-bit number by which the rest of the program knows a texture or a file. It stops
/// resolving when its resource is released. 0 is no handle.
///
/// Bits 0 to 15: slot in the table; 16 to 23: check value of the slot, 1 to 255; 24 to 31: table.
template <class Tag>
class CHandle
{
public:
    static constexpr int indexCount = 1 << 16;

    constexpr CHandle() = default;
    constexpr explicit CHandle(uint32_t value) : m_value(value) {}

    /// A new handle; the check values of all tables of one kind come from one counter.
    static CHandle issue(int index, int type)
    {
        static std::atomic<uint32_t> issued = 0;
        const uint32_t check = issued++ % 255 + 1;
        return CHandle(uint32_t(index) | check << 16 | uint32_t(type) << 24);
    }

    constexpr int index() const { return m_value & 0xFFFF; }
    constexpr int check() const { return m_value >> 16 & 0xFF; }
    constexpr int type() const { return m_value >> 24; }
    constexpr uint32_t value() const { return m_value; }

    constexpr explicit operator bool() const { return m_value != 0; }
    constexpr bool operator==(CHandle other) const { return m_value == other.m_value; }
    constexpr bool operator!=(CHandle other) const { return m_value != other.m_value; }
    constexpr bool operator<(CHandle other) const { return m_value < other.m_value; }

private:
    uint32_t m_value = 0;
};

using TextureHandle = CHandle<struct tagTexture>;
using FileHandle = CHandle<struct tagFile>;
