#pragma once

#include <cstdint>
#include <string>

#include "core/Singletons.h"
#include "values/Callback.h"
#include "values/OrderedMap.h"

namespace Ostra::GameData::MajiaData {

// The cities that the player attacks in the edition for reviewers of app stores, and the lineup for them.
class MajiaGameData : public Singleton<MajiaGameData> {
public:
  // Ids of the cities that the player has defeated; false: the player hasn't seen the reward yet.
  OrderedMap<std::string, bool> PassCityDic;

  Callback<int64_t> onUpdataLineHero;
  Callback<const std::string&> OnAddPassCity;  // a city was defeated, or its reward was shown

  OrderedMap<int64_t, std::string> HeroDic() const;  // ListIDs of all heroes by hero id
  OrderedMap<int64_t, int32_t> LineHero() const;     // positions in the lineup by hero id
  int32_t DiamondCount() const;

  void AddLineHero(int64_t heroId, int32_t index);
  void RemoveLineHero(int64_t heroId);
  void AddPassCity(const std::string& listID);
  void GetPassCityRewards(const std::string& listID);  // marks the reward as shown
};

}  // namespace Ostra::GameData::MajiaData
