#pragma once

#include <cstdint>
#include <string>

#include "assets/IconType.h"

namespace Ostra {

struct FragmentTableItem;
struct ItemTableItem;

enum class BaseType : int32_t { Item, Fragment };

// What lies in the bag: so many of one kind.
class ItemBase {
public:
  virtual ~ItemBase() = default;

  Ostra::BaseType BaseType = {};
  std::string GUID, ListID;  // the same
  std::string NameTextID, InfoTextID;
  std::string IconPath;
  Ostra::IconType IconType = {};
  std::string Icon;
  int32_t Order = 0, Quality = 0, Flag = 0;
  std::string GetWay;

  int32_t Num() const { return num_; }
  bool NewChange() const { return newChange_; }  // it has changed since the player looked
  bool SelectState() const { return selectState_; }

  void SetNum(int32_t num);
  virtual void AddNum(int32_t num);
  void DeleteNum(int32_t num);                   // down to 0 at most
  void SetNewChange(bool isNew);                 // with its badge
  void clearNewChange() { newChange_ = false; }  // without
  void SetSelectState(bool state);               // what is selected was seen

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

class BlueprintFragmentData : public ItemBase {  // shown among the items
public:
  BlueprintFragmentData(const std::string& listID, int32_t num);
  const FragmentTableItem* StaticTable = nullptr;
};

}  // namespace Ostra
