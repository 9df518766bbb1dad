#include "ui/widgets/UIUtils.h"

#include <span>

#include "resources/Resources.h"
#include "tables/CareerTableItem.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "world/Log.h"

namespace Ostra::UIUtils {

namespace {

constexpr const char* kTypeSpriteNames[] = {"feng", "lin", "huo", "shan"};
constexpr const char* kCareerSpriteNames[] = {
    "jianshi", "kuangzhanshi", "dunzhan", "biaoji", "tieqi", "cike", "lieshou", "zhizhe", "guimou", "xianzhe"};
constexpr const char* kHeroTypes[] = {"风属性", "林属性", "火属性", "山属性"};
constexpr const char* kEquipmentTypes[] = {"武器", "防具", "坐骑", "书籍"};

std::string nameOf(int32_t kind, std::span<const char* const> names) {
  return kind >= 1 && kind <= static_cast<int32_t>(names.size()) ? names[static_cast<size_t>(kind) - 1] : "";
}

std::shared_ptr<Sprite> iconOf(int32_t kind, std::span<const char* const> names, const std::string& path) {
  const std::string name = nameOf(kind, names);
  return name.empty() ? nullptr : LoadAtlasSprite(path + name);
}

}  // namespace

std::shared_ptr<Sprite> LoadSprite(const std::string& path) {
  auto sprite = loadResource<Sprite>(path);
  if (!sprite) Log::error("Sprite not found: {}", path);
  return sprite;
}

std::shared_ptr<Sprite> LoadAtlasSprite(const std::string&) { return nullptr; }

std::shared_ptr<Sprite> LoadHeroTypeSprite(int32_t type) { return iconOf(type, kTypeSpriteNames, "Common/icon_"); }
std::shared_ptr<Sprite> LoadEquipmentTypeSprite(int32_t type) { return LoadHeroTypeSprite(type); }
std::shared_ptr<Sprite> LoadHeroCareerSprite(int32_t career) {
  return iconOf(career, kCareerSpriteNames, "Common/icon_zhiye_");
}

std::string GetHeroTypeText(int32_t type) { return nameOf(type, kHeroTypes); }
std::string GetEquipmentTypeText(int32_t type) { return nameOf(type, kEquipmentTypes); }

std::string GetHeroCareerText(int32_t type) {
  const CareerTableItem* career = ExcelData::GetCareerTableItem(std::to_string(type));
  return career ? LanguageManager::GetLanguageText(career->NameTextID) : "";
}

std::string GetHeroCountry(int32_t typ) { return LanguageManager::GetLanguageText(typ + 50076); }

}  // namespace Ostra::UIUtils
