/*
 * Supplies samples of the container formats for reading tests. Each sample has a name, a function
 * that makes the sound bytes of one file, one that puts given bytes in their place among sound
 * companion files, and one that reads the folder through the real classes and tells whether
 * anything was found. The bytes passed to the writer may thus be damaged while everything around
 * them is intact. The container and blob file samples share the keys and readEntries(); the
 * picture goes through CFileManager.
 */
#include "Sample.h"

#include "base/LittleEndian.h"
#include "base/blobObject.h"
#include "mapdata/blobHashTable.h"
#include "mapdata/blobVolumeList.h"
#include "mapdata/xmlDirectory.h"
#include "resources/files/CFileManager.h"
#include "resources/files/ContainerEntry.h"
#include "resources/pictures/PictureCodec.h"

namespace {

// Written and looked up alike, so a change here reaches both sides. The samples also vary their
// entries by position in this list.
const std::vector<std::string> keys = {"first", "second", "third"};

// --- Containers

void writeList(const std::string &folder)
{
    writeText(folder + "list", "tiles.blob\r\n");
}

/// A blob file's entries have no known size: they come in parts.
bool readSelected(blobVolumeList &containers)
{
    char part[16];
    // One full part of 16 bytes counts as found; a shorter read does not.
    return !readSelectedEntry(containers).empty()
           || containers.read(part, sizeof part) == sizeof part;
}

/// Every entry with both ciphers. By number, entries are there without the keys.
bool readEntries(const std::string &folder)
{
    bool isFound = false;
    // The list is loaded afresh for each cipher, so no state of the first round reaches the
    // second.
    for (const bool useStreamCipher : {false, true}) {
        blobVolumeList containers;
        containers.load((folder + "list").c_str());
        for (const std::string &key : keys) {
            // There may be no volume for a key, so the pointer has to be tested.
            if (blobVolume *volume = containers.volumeFor(key.c_str()))
                volume->useStreamCipher = useStreamCipher;
            // The |= evaluates its right side even after a hit, so each key is tried; the && reads
            // only what could be opened.
            isFound |= containers.openEntry(key.c_str()) && readSelected(containers);
        }
        // Four numbers for the three keys and the nameless entry. Results are ignored here, as a
        // hit by number doesn't show that the keys work.
        for (int number = 1; number <= 4; ++number) {
            if (containers.openEntryByNumber(number))
                readSelected(containers);
        }
    }
    return isFound;
}

Sample container(const std::string &name, int policy)
{
    const auto make = [=](const std::string &folder) {
        const std::string file = folder + "tiles.blob";
        blobVolume volume(file, blobVolume::Create, policy);
        volume.reserveEntries(4);
        const std::string text(300, 'x');
        // The two flags differ per entry: false and true for the first, true and true for the
        // second, false and false for the third.
        for (size_t i = 0; i < keys.size(); ++i)
            volume.writeEntry(keys[i].c_str(), text.data(), int(text.size()), i % 2 != 0, i < 2);
        // Without a key this entry can only be reached by its number.
        volume.writeEntry(nullptr, text.data(), 20, false, false);
        // Must come before readFile(), which reads the finished file from disk.
        volume.close();
        return readFile(file);
    };
    const auto write = [](const std::string &folder, const Bytes &content) {
        writeFile(folder + "tiles.blob", content);
        writeList(folder);
    };
    return {name, make, write, readEntries};
}

/// The old format: entries, their offsets and sizes, and a key table of one bucket.
Sample oldContainer()
{
    // Only the writer and reader are taken over; make is replaced, so the policy has no effect.
    Sample sample = container("old-container", blobVolume::NeverCompress);
    sample.make = [](const std::string &) {
        const std::string text(40, 'x');
        const int32_t start = 8;
        Bytes bytes;
        const auto append = [&](uint32_t word) { appendLittleEndian(bytes, word); };
        append(0x07A0AB73);
        // The entry table begins at 8 + 40 = 48, after two words of four bytes and the text.
        append(uint32_t(start) + uint32_t(text.size()));
        bytes.insert(bytes.end(), text.begin(), text.end());
        append(uint32_t(keys.size()));
        for (size_t i = 0; i < keys.size(); ++i) {
            append(uint32_t(start));
            // All entries point at the same 40 bytes. The second has the top bit set in its size
            // word: 0x80000028.
            append(uint32_t(text.size()) | (i == 1 ? 0x80000000 : 0));
        }
        append(1);
        for (size_t i = 0; i < keys.size(); ++i) {
            // Entry numbers begin at 1, which leaves 0 free to end the bucket below.
            append(uint32_t(i + 1));
            for (const uint32_t word : md5Words(keys[i]))
                append(word);
        }
        append(0);
        return bytes;
    };
    return sample;
}

Sample containerList()
{
    return {"container-list",
            [](const std::string &) { return toBytes("none.blob\r\ntiles.blob\r\n\r\n"); },
            [](const std::string &folder, const Bytes &content) {
                // The list is the part under test here, so the container it names is always sound.
                // Its first name, none.blob, is not written.
                const Sample sound = container("", blobVolume::CompressAlways);
                sound.write(folder, sound.make(folder));
                // Must come last, as sound.write() puts its own list in the same place.
                writeFile(folder + "list", content);
            },
            readEntries};
}

// --- Blob files

/// A blob file with its two directories, one part of it damaged.
Sample blobPair(const std::string &part)
{
    const auto writeSound = [](const std::string &folder) {
        const std::string file = folder + "tiles.blob", text(40, 'x');
        blobObject data(file);
        std::string directory = "<?xml version=\"1.0\"?>\n<directory size=\"3\">\n"
                                "<file name=\"tiles.blob\"/>\n";
        for (size_t i = 0; i < keys.size(); ++i) {
            const int index = data.append(text.data(), int(text.size()), i == 1);
            directory += "<hash index=\"" + std::to_string(int32_t(lookup2(keys[i]))) + "\" blob=\""
                         + std::to_string(index) + "\" md5=\"";
            for (const uint32_t word : md5Words(keys[i]))
                directory += std::to_string(int32_t(word)) + '#';
            // Each word was followed by "#"; the last one gives way to the closing quote, as in
            // md5="1#2#3#4".
            directory.back() = '"';
            directory += "/>\n";
        }
        writeText(file + ".xml", directory + "</directory>\n");
        writeList(folder);
    };
    const std::string name = "tiles.blob" + part;
    return {
        "blob-pair" + part,
        [=](const std::string &folder) {
            // Both functions build the sound set first, so that only the chosen part is replaced.
            // An empty part means the blob file itself.
            writeSound(folder);
            xmlDirectory(folder + "tiles.blob.xml").getInterface(); // makes the dump of the keys
            return readFile(folder + name);
        },
        [=](const std::string &folder, const Bytes &content) {
            writeSound(folder);
            writeFile(folder + name, content);
        },
        readEntries};
}

/// A picture of tiles in blob files.
Sample blobPicture()
{
    const auto write = [](const std::string &folder, const Bytes &content) {
        const Bytes png = encodePng(*RawPicture::create(4, 4, 3));
        blobObject data(folder + "tiles");
        blobHashTable directory;
        // The name of the tile for columns and rows 0 to 7, matching the region that read asks
        // for.
        const std::string key = "t_0_0_7_7.png";
        directory.insert(
            {int32_t(lookup2(key)), data.append(png.data(), int(png.size()), true), md5Words(key)});
        directory.dumpBinary(folder + "tiles.xml.hashDump");
        // The paths in the file are absolute.
        std::string text(content.begin(), content.end());
        // Damaged text may have lost the placeholder; it is then written unchanged.
        if (const size_t place = text.find("FOLDER/"); place != std::string::npos)
            text.replace(place, 7, folder);
        writeText(folder + "a.blobpne", text);
    };
    const auto read = [](const std::string &folder) {
        CFileManager &files = *CFileManager::instance();
        const FileHandle file = files.openFile(folder + "a.blobpne", true);
        ImageRegionRequest request;
        request.width = request.height = 8;
        // The last column and row are inclusive: 0 to 7 makes the 8 pixels of width and height.
        request.srcX1 = request.srcY1 = 7;
        request.priority = ImageRegionRequest::required;
        // get() waits for the result, so the file is not deleted while the request is still
        // running.
        const bool isFound = files.requestRegion(file, request).get().loaded;
        files.deleteFile(file);
        return isFound;
    };
    return {"a.blobpne",
            [](const std::string &) { return toBytes("600 400\n1\nFOLDER/tiles\r\nt\r\n"); }, write,
            read};
}

} // namespace

Samples containerSamples()
{
    // The same container is made under two policies, and blobPair() is called once for each file
    // of the set.
    return {
        container("container", blobVolume::NeverCompress),
        container("packed-container", blobVolume::CompressAlways),
        oldContainer(),
        containerList(),
        blobPair(""),
        blobPair(".blobDir"),
        blobPair(".xml"),
        blobPair(".xml.hashDump"),
        blobPicture(),
    };
}
