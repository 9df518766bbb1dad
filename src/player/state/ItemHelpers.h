#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "values/OrderedMap.h"

namespace Ostra {

struct UserPreciousStoneTableItem;

struct ExpToLevelHelper {
  static int32_t ExpToLevel(int32_t experience);  // the level for the total experience
};

// The gems of a sceptre by group of slots. An empty text means a free slot.
using ScepterGems = OrderedMap<std::string, std::vector<std::string>>;

struct UserEquipmentHelper {
  static constexpr int32_t MaxNum = 21;
  static int32_t GetScepterAssemblyGemCount(const ScepterGems& gems);
  // Returns the level of the lowest gem. If a slot is free, returns 0.
  static int32_t GetGemResonanceLevel(const ScepterGems& gems);
};

struct ScepterGemHelper {
  static float GetAttr(const std::string& listID);
  static float GetAttr(const UserPreciousStoneTableItem& gem);  // the amount that the gem adds to its stat
  static std::string GetAttrText(int32_t type, float value, bool showName);
  static std::string GetAttrSmallIcon(int32_t type);
  static std::string GetScepterIcon(int32_t type);
};

}  // namespace Ostra
