#pragma once

#include "base/ColorRGBA.h"

#include <vector>

struct CfgMaterial;

/// The materials of the scene, known by number. 0 is no material. GUI thread only.
class MaterialManager
{
public:
    static MaterialManager *instance();

    unsigned create(const CfgMaterial &material);

    /// False for an unknown material; \a color then stays.
    bool getAmbient(unsigned material, ColorRGBA &color) const;
    bool getDiffuse(unsigned material, ColorRGBA &color) const;
    bool getSpecular(unsigned material, ColorRGBA &color) const;
    bool getEmission(unsigned material, ColorRGBA &color) const;
    float getShininess(unsigned material) const; ///< -1 for an unknown material

private:
    struct Material
    {
        float shininess;
        ColorRGBA ambient, diffuse, specular, emission;
    };
    bool get(unsigned material, ColorRGBA Material::*member, ColorRGBA &color) const;

    std::vector<Material> m_materials;
};
