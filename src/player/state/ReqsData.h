#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/IconType.h"
#include "tables/TableHelper.h"

namespace Ostra {

struct FragmentTableItem;
struct reqTableItem;

// Counts the player's items, fragments and currencies. For other kinds, such as heroes, the number is always 0.
struct Holdings {
  // Returns how many the player has of an item. Example: HasNum("Ite", "Ite_hero_adv").
  static int32_t HasNum(std::string_view group, const std::string& listID);
  static int32_t HasNum(ShowItemType type, const std::string& listID);
  // Returns whether the player can pay the cost `times` times.
  static bool IsHaveCostReq(std::string_view reqListID, int32_t times);
};

// An entry in a cost or reward.
class CostModel {
public:
  CostModel() = default;
  CostModel(std::string group, std::string codeName, int32_t num)
      : CostGroup(std::move(group)), CostCodeName(std::move(codeName)), CostNum(num) {}

  std::string CostGroup, CostCodeName;
  int32_t CostNum = 0;
  bool isEnough = false;  // the last result of IsEnough

  bool IsEnough();
  int32_t SpanNum();  // how much the player lacks

  static std::vector<CostModel> GetCostModelListFormReq(const reqTableItem& row);
  static std::vector<CostModel> GetCostModelListFromFra(const FragmentTableItem& row, int32_t num);
};

struct ReqOneInfo {
  std::string sGroupType, sType;
  int32_t nNum = 0;
};

// An entry in a cost or reward, with the data for displaying it.
class ReqBaseData {
public:
  ReqBaseData() = default;
  explicit ReqBaseData(const std::string& resType);
  ReqBaseData(const std::string& groupType, const std::string& resType, int32_t num);
  ReqBaseData(std::string_view reqListID, int32_t index);
  ReqBaseData(const reqTableItem& row, int32_t index);  // throws if the row has no entry with this index

  std::string GroupType, ResType;
  int32_t Num = 0;

  std::string ListID;              // id of the item's row
  std::string NameID, InfoItexID;  // ids of texts
  std::string GetWay;              // text id of the place where the player gets the item; empty: no place is known
  Ostra::IconType IconType = {};
  std::string Icon;
  int32_t Career = 0, Quality = 0;
  int32_t NeedNum = 0;                // the number that the player needs; Refresh() sets it only for fragments
  ShowItemType ParticularsType = {};  // decides which dialog shows the details of the item

  void setData(const std::string& groupType, const std::string& resType, int32_t num);
  void setData(const reqTableItem& row, int32_t index);
  void Refresh();  // reads the tables again

  // The kind that `resType` contains, such as "Ite". For other types, such as currencies and chests, "Tok".
  static std::string getGroupType(std::string_view resType);
};

// Adds up the entries of costs and rewards. Each item has a single entry.
class ReqsData {
public:
  ReqsData() = default;
  explicit ReqsData(const reqTableItem& row) { add(row); }
  explicit ReqsData(std::string_view reqListID) { add(reqListID); }

  const std::vector<ReqBaseData>& Items() const { return items_; }
  void add(const reqTableItem& row) { change(row, 1); }
  void add(std::string_view reqListID);
  void minus(const reqTableItem& row) { change(row, -1); }
  void minus(std::string_view reqListID);
  bool checkCostReqs() const;  // whether the player can pay all entries
  int32_t getResNumByType(std::string_view resType) const;

private:
  void change(const reqTableItem& row, int32_t sign);
  std::vector<ReqBaseData> items_;
};

}  // namespace Ostra
