#pragma once

#include "core/Singletons.h"
#include "state/DataDictionary.h"
#include "state/EquipmentModel.h"
#include "state/HaveMarkData.h"

namespace Ostra::GameData {

// The player's equipment by id.
class PlayerEquipmentData : public DataDictionary<int64_t, std::shared_ptr<EquipmentModel>>,
                            public Singleton<PlayerEquipmentData> {
public:
  DataOperateResult Add(const int64_t& key, std::shared_ptr<EquipmentModel> value) override;
  DataOperateResult Remove(const int64_t& key) override;

  bool CheckHousingNum(int32_t addNum) const;  // whether there is room for `addNum` more pieces
  int32_t GetSameEquipmentCount(const std::string& listID) const;

  HaveMarkData marks;  // kinds that the player has ever had
};

}  // namespace Ostra::GameData
