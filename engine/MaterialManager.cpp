/*
 * Stores the scene's materials in a list that only grows, so a number once given out stays valid.
 * create() returns the number, and the colour getters share get(), which checks it and reads the
 * field they name.
 */
#include "engine/MaterialManager.h"

#include "resources/files/CCfgFileResource.h"

MaterialManager *MaterialManager::instance()
{
    static MaterialManager manager;
    return &manager;
}

unsigned MaterialManager::create(const CfgMaterial &material)
{
    // The values stand in the order of Material's fields.
    m_materials.push_back({material.shininess, material.ambient, material.diffuse,
                           material.specular, material.emissive});
    // The size after adding is the index plus 1: the first material gets number 1 and 0 stays free
    // for none.
    return unsigned(m_materials.size());
}

bool MaterialManager::get(unsigned material, ColorRGBA Material::*member, ColorRGBA &color) const
{
    // Number 3 of 3 is the last valid one and lies at index 2.
    if (material == 0 || material > m_materials.size())
        return false;
    color = m_materials[material - 1].*member;
    return true;
}

bool MaterialManager::getAmbient(unsigned material, ColorRGBA &color) const
{
    return get(material, &Material::ambient, color);
}

bool MaterialManager::getDiffuse(unsigned material, ColorRGBA &color) const
{
    return get(material, &Material::diffuse, color);
}

bool MaterialManager::getSpecular(unsigned material, ColorRGBA &color) const
{
    return get(material, &Material::specular, color);
}

bool MaterialManager::getEmission(unsigned material, ColorRGBA &color) const
{
    return get(material, &Material::emission, color);
}

float MaterialManager::getShininess(unsigned material) const
{
    return material == 0 || material > m_materials.size() ? -1
                                                          : m_materials[material - 1].shininess;
}
