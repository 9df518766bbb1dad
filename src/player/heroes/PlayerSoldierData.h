#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "heroes/SoldierModel.h"
#include "state/DataDictionary.h"
#include "state/HaveMarkData.h"

namespace Ostra::GameData {

// The player's soldiers by id.
class PlayerSoldierData : public DataDictionary<int64_t, std::shared_ptr<SoldierModel>>,
                          public Singleton<PlayerSoldierData> {
public:
  HaveMarkData marks;  // the kinds of soldiers that the player has ever had, by ClientName

  DataOperateResult Add(const int64_t& key, std::shared_ptr<SoldierModel> soldier) override;
  DataOperateResult Remove(const int64_t& key) override;

  bool CheckHousingNum(int32_t addNum) const;  // whether there is room for `addNum` more soldiers
  std::vector<std::shared_ptr<SoldierModel>> GetItemsByLevel(int32_t level) const;
  int32_t GetSameSoldierCount(const std::string& listID) const;
};

}  // namespace Ostra::GameData
