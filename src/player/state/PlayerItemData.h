#pragma once

#include <memory>
#include <string>

#include "core/Singletons.h"
#include "state/DataDictionary.h"
#include "state/ItemBase.h"

namespace Ostra::GameData {

// The bag, by ListID. What is used up stays, with none left.
class PlayerItemData : public DataDictionary<std::string, std::shared_ptr<PropItemData>>,
                       public Singleton<PlayerItemData> {
public:
  void AddNum(const std::string& listID, int32_t num);
  void RemoveNum(const std::string& listID, int32_t num);
  int32_t GetNum(const std::string& listID) const;

  DataOperateResult Add(const std::string& key, std::shared_ptr<PropItemData> value) override;  // to those there are
  DataOperateResult Remove(const std::string&) override { return DataOperateResult::Success; }  // removes none
};

}  // namespace Ostra::GameData
