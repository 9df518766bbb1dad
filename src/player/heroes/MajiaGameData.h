#pragma once

#include <cstdint>
#include <string>

#include "core/Singletons.h"
#include "values/Callback.h"
#include "values/OrderedMap.h"

namespace Ostra::GameData::MajiaData {

// The other cities: which were passed, and who is lined up for them.
class MajiaGameData : public Singleton<MajiaGameData> {
public:
  OrderedMap<std::string, bool> PassCityDic;  // whether the reward was taken

  Callback<int64_t> onUpdataLineHero;
  Callback<const std::string&> OnAddPassCity;  // passed, or its reward taken

  OrderedMap<int64_t, std::string> HeroDic() const;  // the player's heroes with their rows
  OrderedMap<int64_t, int32_t> LineHero() const;     // who is lined up, and where
  int32_t DiamondCount() const;

  void AddLineHero(int64_t heroId, int32_t index);
  void RemoveLineHero(int64_t heroId);
  void leaveOutWhoRests();  // of a lineup that the service told: it has everybody
  void AddPassCity(const std::string& listID);
  void GetPassCityRewards(const std::string& listID);
};

}  // namespace Ostra::GameData::MajiaData
