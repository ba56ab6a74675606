/*
 * Reads a scene description, in which each line begins with a keyword in any letter case, into a
 * CfgScene. load() looks the keyword up in two tables of reader functions: one kind writes to the
 * scene, the other to the material block in progress, which ENDMATERIAL appends to the scene's
 * materials. Keywords in neither table are skipped. CCfgFileResource keeps the scene behind a
 * mutex and hands out copies.
 */
#include "resources/files/CCfgFileResource.h"

#include "base/C_Str.h"
#include "base/FileReading.h"
#include "base/NumberText.h"
#include "platform/Paths.h"

#include <algorithm>
#include <string_view>

namespace {

/// Reads up to \a count numbers that stand one after another, and tells how many there were.
template <class Number>
int readNumbers(std::string_view text, Number *values, int count)
{
    for (int i = 0; i < count; ++i) {
        size_t length = 0;
        const double value = parseDouble(text, &length);
        // No characters used means no number; the values from here on stay untouched. "1 2 x" with
        // a count of 3 fills two values and returns 2.
        if (length == 0)
            return i;
        values[i] = Number(value);
        text.remove_prefix(length);
    }
    return count;
}

std::string firstWord(const std::string &text)
{
    const char *blanks = " \t\r\n";
    // Blank text gives npos, which min() turns into the size, since substr() throws for a start
    // past the end. In " a.png 0.5" the word begins at 1 and the next blank is at 6, so 5
    // characters are taken.
    const size_t begin = std::min(text.find_first_not_of(blanks), text.size());
    return text.substr(begin, text.find_first_of(blanks, begin) - begin);
}

CfgScene::Direction readDirection(const std::string &text)
{
    float v[3];
    // Fewer than three numbers count as none: the direction is then 0, 0, 0, and the fourth
    // component is 1 either way.
    return readNumbers(text, v, 3) == 3 ? CfgScene::Direction{v[0], v[1], v[2], 1}
                                        : CfgScene::Direction{0, 0, 0, 1};
}

// Ties a keyword to its reader. The reader is a plain function pointer, so the lambdas in the
// tables can't capture anything.
template <class Record>
struct Key
{
    std::string_view name;
    void (*read)(Record &record, C_Str &rest);
};

// With the field as a template argument, each instance is a function that fits Key::read. The
// field keeps its value when no number follows.
template <float CfgScene::*Field>
void readNumber(CfgScene &scene, C_Str &rest)
{
    readNumbers(rest.str(), &(scene.*Field), 1);
}

template <int CfgScene::*Field>
void readInteger(CfgScene &scene, C_Str &rest)
{
    // The length tells a missing number from a 0 in the file.
    size_t length = 0;
    const int value = parseInt(rest.str(), &length);
    if (length > 0)
        scene.*Field = value;
}

template <std::string CfgScene::*Field>
void readFileName(CfgScene &scene, C_Str &rest)
{
    scene.*Field = rest.extractFilename().str();
}

const Key<CfgScene> sceneKeys[] = {
    {"PARAMMRMODEL", readFileName<&CfgScene::terrainModelFile>},
    {"BACKGROUND", [](CfgScene &scene, C_Str &) { scene.flags |= CfgScene::background; }},
    {"NORTH", [](CfgScene &scene, C_Str &rest) { scene.north = readDirection(rest.str()); }},
    {"SOUTH", [](CfgScene &scene, C_Str &rest) { scene.south = readDirection(rest.str()); }},
    {"HORIZON",
     [](CfgScene &scene, C_Str &rest) {
         // The number itself isn't used: with one the flag stays as it was, without one it is
         // cleared.
         float value;
         if (readNumbers(rest.str(), &value, 1) == 0)
             scene.flags &= ~CfgScene::horizon;
     }},
    {"VERTICAL", [](CfgScene &scene, C_Str &) { scene.directionMode = 0; }},
    {"ARBITRARY_DIRECTION", [](CfgScene &scene, C_Str &) { scene.directionMode = 1; }},
    {"CAMERAS", readFileName<&CfgScene::cameraListFile>},
    {"ANIM_TIME", readNumber<&CfgScene::animationTime>},
    {"CAMERA_SCALE", readNumber<&CfgScene::cameraScale>},
    {"OVERLOOKMODE", readInteger<&CfgScene::overlookMode>},
    {"NORMALMODE", readInteger<&CfgScene::normalMode>},
    {"SIZEX", readInteger<&CfgScene::sizeX>},
    {"SIZEY", readInteger<&CfgScene::sizeY>},
    {"SCALEZ", readNumber<&CfgScene::heightScale>},
    {"CAMERANUMBER", readInteger<&CfgScene::cameraNumber>},
    {"FRONTSPHERE", readInteger<&CfgScene::frontSphere>},
    {"FS_START", readInteger<&CfgScene::frontSphereStart>},
    {"SPHERE", readInteger<&CfgScene::sphere>},
    {"SPHEREPOS",
     [](CfgScene &scene, C_Str &rest) {
         double v[2];
         // Each line with two numbers adds a position, so the keyword may be repeated; a line with
         // fewer adds nothing.
         if (readNumbers(rest.str(), v, 2) == 2)
             scene.spherePositions.emplace_back(v[0], v[1]);
     }},
    {"SPHERESTART", readInteger<&CfgScene::sphereStart>},
    {"FIXED_EPS", readNumber<&CfgScene::fixedEpsilon>},
};

template <ColorRGBA CfgMaterial::*Field>
void readColour(CfgMaterial &material, C_Str &rest)
{
    double v[4];
    // Fewer than four numbers bring back the default colour, even after a complete line earlier in
    // the block.
    material.*Field = readNumbers(rest.str(), v, 4) == 4 ? ColorRGBA(v[0], v[1], v[2], v[3])
                                                         : CfgMaterial().*Field;
}

template <CfgMaterial::Flag Flag>
void readFlag(CfgMaterial &material, C_Str &rest)
{
    size_t length = 0;
    const int value = parseInt(rest.str(), &length);
    // 0 clears the flag, another number sets it, and no number leaves it alone.
    if (length > 0)
        material.flags = value ? material.flags | Flag : material.flags & ~Flag;
}

const Key<CfgMaterial> materialKeys[] = {
    {"AMBIENT", readColour<&CfgMaterial::ambient>},
    {"DIFFUSE", readColour<&CfgMaterial::diffuse>},
    {"SPECULAR", readColour<&CfgMaterial::specular>},
    {"EMISSIVE", readColour<&CfgMaterial::emissive>},
    {"SHININESS", [](CfgMaterial &material,
                     C_Str &rest) { material.shininess = float(parseDouble(rest.str())); }},
    {"MATERIALNAME",
     [](CfgMaterial &material, C_Str &rest) {
         rest.rmLeadingBlank();
         // The name is the whole rest of the line, so the line end has to be taken off or it would
         // become part of it.
         rest.rmAll('\n');
         rest.rmAll('\r');
         material.materialName = rest.str();
     }},
    {"TEXTUREPIC", [](CfgMaterial &material,
                      C_Str &rest) { material.texturePicture = rest.extractFilename().str(); }},
    {"DETAILPIC",
     [](CfgMaterial &material, C_Str &rest) {
         const std::string name = firstWord(rest.str());
         if (name.empty())
             return;
         float weight = 1;
         // Only blanks stand before the name, so find() meets it at its true place and the weight
         // is read from behind it. "sand.png 0.4" gives 0.4, "sand.png 1.7" is clamped to 1, and
         // "sand.png" alone keeps the 1 from above.
         readNumbers(rest.str().substr(rest.str().find(name) + name.size()), &weight, 1);
         material.detailPictures.push_back({name, std::clamp(weight, 0.0f, 1.0f)});
     }},
    {"TEXTUREMODE",
     [](CfgMaterial &material, C_Str &rest) {
         const C_Str mode = rest.getWord();
         // load() turns only the keyword into upper case, not this word. Another word, or none,
         // means "decal".
         material.textureMode = mode == "MODULATE" ? "modulate"
                                : mode == "BLEND"  ? "blend"
                                                   : "decal";
     }},
    {"MESHDISPLAYMODE",
     [](CfgMaterial &material, C_Str &rest) {
         size_t length = 0;
         const int mode = parseInt(rest.str(), &length);
         // An empty rest leaves the mode as it is, while a word that is no number sets -1.
         if (!firstWord(rest.str()).empty())
             material.meshDisplayMode = length > 0 ? mode : -1;
     }},
    {"MIPMAPPING_FOR_THIS_TEXTURE", readFlag<CfgMaterial::mipmapping>},
    {"LOWRES_MIPMAPPING", readFlag<CfgMaterial::lowResMipmapping>},
};

// rest is taken by value because readers cut pieces off it, and load() passes the same line to
// both tables.
template <class Record, size_t Count>
void readKey(const Key<Record> (&keys)[Count], const C_Str &keyword, C_Str rest, Record &record)
{
    for (const Key<Record> &key : keys) {
        if (keyword.str() == key.name)
            return key.read(record, rest);
    }
}

} // namespace

bool CfgScene::load(const std::string &fileName)
{
    const std::unique_ptr<FILE, int (*)(FILE *)> file(openFile(fileName, "r"), std::fclose);
    if (!file)
        return false;

    *this = CfgScene();
    // It outlives the single line, and only ENDMATERIAL stores it: material lines after the last
    // one never reach the scene.
    CfgMaterial material; // the block that is being read
    C_Str line;
    while (readNextLine(file.get(), line)) {
        // This takes the keyword off line, which leaves the values for the readers.
        C_Str keyword = line.extractWord();
        keyword.toUpper();
        readKey(sceneKeys, keyword, line, *this);
        readKey(materialKeys, keyword, line, material);
        if (keyword == "ENDMATERIAL") {
            materials.push_back(std::move(material));
            // A moved-from material has no defined content, and the next block must start from the
            // defaults.
            material = CfgMaterial();
        }
    }
    return true;
}

bool CCfgFileResource::open(const FileOpenOptions &options)
{
    setFileName(options.fileName);
    return reload();
}

bool CCfgFileResource::reload()
{
    // The file is read without the lock, so scene() doesn't wait for the disk, and a failure
    // leaves the scene from before in place.
    CfgScene read;
    if (!read.load(getFileName())) {
        setError("Can't open file");
        return false;
    }
    const std::lock_guard lock(m_mutex);
    m_scene = std::move(read);
    return true;
}

void CCfgFileResource::reset()
{
    const std::lock_guard lock(m_mutex);
    m_scene = CfgScene();
}

CfgScene CCfgFileResource::scene()
{
    const std::lock_guard lock(m_mutex);
    // The copy is made before the guard releases the mutex, so reload() can't change the scene
    // halfway through it.
    return m_scene;
}
