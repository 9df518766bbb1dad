#include "state/ItemHelpers.h"

#include <algorithm>
#include <cmath>

#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/UserPreciousStoneTableItem.h"
#include "tables/exp_levelsTableItem.h"
#include "values/Value.h"
#include "world/Log.h"

namespace Ostra {

int32_t ExpToLevelHelper::ExpToLevel(int32_t experience) {
  constexpr int32_t kHighest = 100;
  int64_t left = experience;
  for (const exp_levelsTableItem& row : ExcelData::Getexp_levelsDic())
    if ((left -= row.ExpPoints) < 0) return row.ListID.number().value_or(kHighest);
  return kHighest;
}

int32_t UserEquipmentHelper::GetScepterAssemblyGemCount(const ScepterGems& gems) {
  std::ptrdiff_t count = 0;
  for (const auto& [group, slots] : gems)
    count += std::ranges::count_if(slots, [](const std::string& gem) { return !gem.empty(); });
  return static_cast<int32_t>(count);
}

int32_t UserEquipmentHelper::GetGemResonanceLevel(const ScepterGems& gems) {
  if (GetScepterAssemblyGemCount(gems) < MaxNum) return 0;
  int32_t lowest = 0;
  for (const auto& [group, slots] : gems)
    for (const std::string& gem : slots)
      if (const auto row = gem.empty() ? nullptr : ExcelData::GetUserPreciousStoneTableItem(gem))
        lowest = lowest == 0 ? row->Level : std::min(lowest, row->Level);
  return lowest;
}

float ScepterGemHelper::GetAttr(const std::string& listID) {
  const auto row = ExcelData::GetUserPreciousStoneTableItem(listID);
  return row ? GetAttr(*row) : -1;
}

float ScepterGemHelper::GetAttr(const UserPreciousStoneTableItem& gem) {
  switch (gem.Type) {
    case 1: return static_cast<float>(gem.MaxHP);
    case 2: return static_cast<float>(gem.SecondAttack);
    case 3: return static_cast<float>(gem.SecondCityAttack);
    case 4: return static_cast<float>(gem.Technique);
    case 5: return static_cast<float>(gem.Defence);
    case 6: return static_cast<float>(gem.AttackPlus);
    case 7: return static_cast<float>(gem.AttackDerate);
    default: Log::error("类型错误：{}", gem.Type); return -1;
  }
}

std::string ScepterGemHelper::GetAttrText(int32_t type, float value, bool showName) {
  const bool isRate = type == 6 || type == 7;
  const std::string number = isRate ? numberText(value * 100) + "%" : numberText(value);
  const std::string name = showName ? LanguageManager::GetLanguageText(fmt::format("Scepter_Attr_0{}", type)) : "";
  return name + "+" + number;
}
std::string ScepterGemHelper::GetAttrSmallIcon(int32_t type) { return fmt::format("Gem_AttrIcon_0{}", type); }
std::string ScepterGemHelper::GetScepterIcon(int32_t type) { return fmt::format("Scepter_Icon_0{}", type); }

const MemberTable<ExpToLevelHelper> kExpToLevelHelper = Members<&ExpToLevelHelper::ExpToLevel>{};

const MemberTable<UserEquipmentHelper> kUserEquipmentHelper = Members<&UserEquipmentHelper::MaxNum,
    &UserEquipmentHelper::GetScepterAssemblyGemCount, &UserEquipmentHelper::GetGemResonanceLevel>{};

const MemberTable<ScepterGemHelper> kScepterGemHelper = Members<taking<const std::string&>(&ScepterGemHelper::GetAttr),
    &ScepterGemHelper::GetAttrText, &ScepterGemHelper::GetAttrSmallIcon, &ScepterGemHelper::GetScepterIcon>{};

}  // namespace Ostra
