#pragma once

#include "base/ColorRGBA.h"
#include "base/algebra/Vector.h"
#include "resources/files/CFileResource.h"

#include <vector>

/// The look of a surface, as a material block of a scene file gives it.
struct CfgMaterial
{
    enum Flag { mipmapping = 8, lowResMipmapping = 16 };

    struct DetailPicture
    {
        std::string name;
        float weight = 1; ///< 0 to 1
    };

    ColorRGBA ambient{0.2, 0.2, 0.2}, diffuse{0.8, 0.8, 0.8}, specular{0, 0, 0}, emissive{0, 0, 0};
    float shininess = 0;
    std::string texturePicture;
    std::string textureMode = "decal"; ///< or "modulate", "blend"
    std::vector<DetailPicture> detailPictures;
    int meshDisplayMode = 0;
    std::string materialName;
    int flags = 0;
};

/// What a scene file says about the 3D scene.
struct CfgScene
{
    enum Flag { background = 1, horizon = 2 };

    struct Direction
    {
        float x = 1, y = 1, z = 1, w = 1;
    };

    int flags = 0;
    std::string terrainModelFile;
    Direction north, south;
    std::string cameraListFile;
    float animationTime = 0;
    float cameraScale = 0;
    float fixedEpsilon = 0;
    int overlookMode = 0;
    int normalMode = 0;
    int sizeX = 0, sizeY = 0;
    float heightScale = 0;
    int cameraNumber = 0;
    int frontSphere = 0, frontSphereStart = 0;
    int sphere = 0, sphereStart = 0;
    int directionMode = 0; ///< 0 vertical, 1 arbitrary
    std::vector<P2D> spherePositions;
    std::vector<CfgMaterial> materials;

    /// Reads a scene file. Unknown keys and values that can't be read change nothing, so that
    /// others may keep keys of their own in the same file. False when it can't be opened.
    bool load(const std::string &file);
};

/// A scene file as a managed file.
class CCfgFileResource : public CFileResource
{
public:
    bool open(const FileOpenOptions &options) override;
    void reset() override;
    bool reload() override;
    ResourceClass getType() const override { return ResourceClass::cfgFile; }

    CfgScene scene();

private:
    std::mutex m_mutex;
    CfgScene m_scene;
};
