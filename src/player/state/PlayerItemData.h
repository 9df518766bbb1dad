#pragma once

#include <memory>
#include <string>

#include "core/Singletons.h"
#include "state/DataDictionary.h"
#include "state/ItemBase.h"

namespace Ostra::GameData {

// The player's bag, by ListID. An item that was used up stays with the number 0.
class PlayerItemData : public DataDictionary<std::string, std::shared_ptr<PropItemData>>,
                       public Singleton<PlayerItemData> {
public:
  void AddNum(const std::string& listID, int32_t num);
  void RemoveNum(const std::string& listID, int32_t num);
  int32_t GetNum(const std::string& listID) const;

  // Adds the number in `value` to the number that the player has.
  DataOperateResult Add(const std::string& key, std::shared_ptr<PropItemData> value) override;
  // Items are never removed.
  DataOperateResult Remove(const std::string&) override { return DataOperateResult::Success; }
};

}  // namespace Ostra::GameData
