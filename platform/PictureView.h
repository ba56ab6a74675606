#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// Where the bytes of a large picture come from: a file, or an entry of a container.
class PictureStream
{
public:
    virtual ~PictureStream() = default;
    virtual uint64_t size() const = 0;
    /// The number of bytes read at \a position; fewer than \a length only at the end or on errors.
    virtual size_t read(uint64_t position, void *buffer, size_t length) = 0;
};

/// A window into a large wavelet-compressed picture, read without decoding the rest. Knows JPEG
/// 2000 files and codestreams (".jp2", ".jpc"); others, ".ecw" among them, can't be opened.
///
/// One view belongs to one thread.
class PictureView
{
public:
    /// Opens the names of all views, those of plain files included; null on failure. Until one is
    /// set, names are files.
    using StreamOpener = std::unique_ptr<PictureStream> (*)(const std::string &name);
    static void setStreamOpener(StreamOpener opener);
    static std::unique_ptr<PictureStream> openFileStream(const std::string &name);

    /// Null on failure, with the reason in \a error.
    static std::unique_ptr<PictureView> open(const std::string &name, std::string &error);

    int width() const { return m_width; }
    int height() const { return m_height; }
    int bands() const { return m_bands; } ///< 1 grey, 2 grey and alpha, 3 RGB, 4 RGBA

    struct Pixels
    {
        int bands = 0, width = 0, height = 0;
        std::vector<uint8_t> bytes; ///< rows from the top, without gaps
    };

    /// The window from (x0, y0) to (x1, y1), both included. It comes at the smallest stored
    /// resolution that has at least \a width x \a height pixels, else at the full one: the caller
    /// scales it. Nothing when the window leaves the picture or can't be decoded.
    std::optional<Pixels> read(int x0, int y0, int x1, int y1, int width, int height,
                               std::string &error);

private:
    explicit PictureView(std::unique_ptr<PictureStream> stream) : m_stream(std::move(stream)) {}
    bool readLayout();

    std::unique_ptr<PictureStream> m_stream;
    bool m_isWrapped = false;  ///< a file of boxes around the codestream
    int m_left = 0, m_top = 0; ///< of the picture in its own grid
    int m_width = 0, m_height = 0, m_bands = 0;
};
