/*
 * Reads a scene file in two passes: CfgScene takes the terrain, materials and background colours,
 * then readFog() goes through the lines again for the fog keys. When load() fails, the struct is
 * left as it was.
 */
#include "views/SceneFile.h"

#include "base/NumberText.h"
#include "platform/Paths.h"

#include <QStringList>

namespace {

ColorRGBA toColor(const CfgScene::Direction &color)
{
    return {color.x, color.y, color.z};
}

float number(const QStringList &words, int index)
{
    // For a missing word value() gives an empty string, where operator[] would reach past the end
    // of the list.
    return float(parseDouble(words.value(index).toStdString()));
}

/// The fog keys, which the reader of the other keys leaves to us.
void readFog(const QString &fileName, SceneFile &scene)
{
    FILE *file = openFile(fileName.toStdString(), "r");
    if (!file)
        return;
    std::string line;
    while (readTextLine(file, line)) {
        // Splitting an empty line still gives one empty word, so words[0] exists. Keys match in
        // upper or lower case, and a key that is absent leaves its field unchanged.
        const QStringList words = QString::fromStdString(line).simplified().split(' ');
        const QString key = words[0].toUpper();
        if (key == "FOG")
            scene.fogEnabled = number(words, 1) != 0;
        else if (key == "FOGMODE")
            scene.fog.mode = int(number(words, 1));
        else if (key == "FOGDENSITY")
            scene.fog.density = number(words, 1);
        else if (key == "FOGSTART")
            scene.fog.start = number(words, 1);
        else if (key == "FOGEND")
            scene.fog.end = number(words, 1);
        else if (key == "FOGCOLOR")
            scene.fog.color = {number(words, 1), number(words, 2), number(words, 3)};
    }
    fclose(file);
}

} // namespace

bool SceneFile::load(const QString &fileName, const QString &dataPath)
{
    CfgScene file;
    if (!file.load(fileName.toStdString()) || file.terrainModelFile.empty())
        return false;

    const auto inDataPath = [&](const std::string &name) {
        return name.empty() ? QString() : dataPath + QString::fromStdString(name);
    };
    // Without any material the member keeps its present value, and the picture's name is taken
    // from that.
    if (!file.materials.empty())
        material = file.materials.front();
    heights = inDataPath(file.terrainModelFile);
    pictures = inDataPath(material.texturePicture);
    north = toColor(file.north);
    south = toColor(file.south);
    readFog(fileName, *this);
    return true;
}
