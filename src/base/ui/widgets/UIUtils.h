#pragma once

#include <memory>
#include <string>

#include "drawing/Texture.h"

// Sprites, and names for types of heroes and equipment. Types count from 1. The functions that load an icon for a type
// always return null, because there is no atlas.
namespace Ostra::UIUtils {

std::shared_ptr<Sprite> LoadSprite(const std::string& path);       // loads a resource; if it is missing, that is logged
std::shared_ptr<Sprite> LoadAtlasSprite(const std::string& path);  // always null, because there is no atlas
std::shared_ptr<Sprite> LoadHeroTypeSprite(int32_t type);
std::shared_ptr<Sprite> LoadEquipmentTypeSprite(int32_t type);
std::shared_ptr<Sprite> LoadHeroCareerSprite(int32_t career);

std::string GetHeroTypeText(int32_t type);
std::string GetEquipmentTypeText(int32_t type);
std::string GetHeroCareerText(int32_t type);
std::string GetHeroCountry(int32_t typ);

}  // namespace Ostra::UIUtils
