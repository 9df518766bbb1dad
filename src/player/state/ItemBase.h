#pragma once

#include <cstdint>
#include <string>

#include "core/IconType.h"

namespace Ostra {

struct FragmentTableItem;
struct ItemTableItem;

enum class BaseType : int32_t { Item, Fragment };

// An item in the player's bag, with the amount that the player has.
class ItemBase {
public:
  virtual ~ItemBase() = default;

  Ostra::BaseType BaseType = {};
  std::string GUID, ListID;  // both have the same value
  std::string NameTextID, InfoTextID;
  std::string IconPath;
  Ostra::IconType IconType = {};
  std::string Icon;
  int32_t Order = 0, Quality = 0, Flag = 0;
  std::string GetWay;

  int32_t Num() const { return num_; }
  bool NewChange() const { return newChange_; }  // the number has grown since the player last saw the item
  bool SelectState() const { return selectState_; }

  void SetNum(int32_t num);
  virtual void AddNum(int32_t num);
  void DeleteNum(int32_t num);                   // the number never falls below 0
  void SetNewChange(bool isNew);                 // also adds or removes the item's "new" badge
  void clearNewChange() { newChange_ = false; }  // unlike SetNewChange(false), keeps the item's "new" badge
  void SetSelectState(bool state);               // if `state` is true, also marks the item as seen

protected:
  explicit ItemBase(int32_t num) : num_(num), newChange_(true) {}

private:
  int32_t num_;
  bool newChange_, selectState_ = false;
};

class PropItemData : public ItemBase {
public:
  PropItemData(const std::string& listID, int32_t num);
  const ItemTableItem* StaticTable = nullptr;
};

class BlueprintFragmentData : public ItemBase {  // a fragment that is shown among the items of the bag
public:
  BlueprintFragmentData(const std::string& listID, int32_t num);
  const FragmentTableItem* StaticTable = nullptr;
};

}  // namespace Ostra
