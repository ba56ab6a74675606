#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

/// Where the bytes of a large picture come from: a file, or an entry of a container.
class PictureStream
{
public:
    virtual ~PictureStream() = default;
    virtual uint64_t size() const = 0;
    /// The number of bytes read at \a position; fewer than \a length only at the end or on errors.
    virtual size_t read(uint64_t position, void *buffer, size_t length) = 0;
};

/// A window into a large wavelet-compressed picture, decoded at about the size that is asked for
/// without decoding the rest. Reads JPEG 2000 files and codestreams (".jp2", ".jpc"); other files,
/// ".ecw" among them, can't be opened. One view belongs to one thread.
class PictureView
{
public:
    /// Opens names for all views to come, plain file names included; null on failure. Without one
    /// names are files. May be set from any thread.
    using StreamOpener = std::unique_ptr<PictureStream> (*)(const std::string &name);
    static void setStreamOpener(StreamOpener opener);
    static std::unique_ptr<PictureStream> openFileStream(const std::string &name);

    /// Null on failure, with the reason in \a error.
    static std::unique_ptr<PictureView> open(const std::string &name, std::string *error = nullptr);
    ~PictureView();

    int width() const;
    int height() const;
    int bands() const; ///< 1 grey, 2 grey and alpha, 3 RGB, 4 RGBA

    /// The window in pixels of the picture, both corners inclusive, to be read as \a width x
    /// \a height pixels. False when it does not lie in the picture or can't be decoded.
    bool setWindow(int x0, int y0, int x1, int y1, int width, int height,
                   std::string *error = nullptr);

    /// The next line of the window from the top: width x bands bytes. False after the last one.
    bool readLine(uint8_t *line);

private:
    struct Data;
    explicit PictureView(std::unique_ptr<Data> data);
    std::unique_ptr<Data> m_data;
};
