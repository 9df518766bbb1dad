#pragma once

#include <memory>
#include <string>
#include <vector>

#include "channels/PayParams.h"
#include "drawing/Texture.h"

namespace Ostra {

struct payTableItem;

// What is sold for money: rows of the table pay.
struct PayHelper {
  using Row = std::shared_ptr<payTableItem>;

  // Of a section of the shop (PayActionType), in this edition or another one.
  static std::vector<Row> GetPayTableItemsByAction(const std::string& actionType, const std::string& channel);
  static std::vector<Row> GetPayTableItemsByAction(const std::string& actionType);
  static Row GetPayTableItemByAction(const std::string& actionType, const std::string& channel);
  static Row GetPayTableItemByAction(const std::string& actionType);
  static std::shared_ptr<Sprite> GetMoneySprite(const std::string& costType);

  static bool CanPay();  // here and now: there is something to buy, and somebody who takes money for it
  static void Pay(const std::string& payListID, const std::string& languagetext, const std::string& activityId,
      const std::string& itemid);
  static PayParams orderOf(const payTableItem& row, const std::string& activityId, const std::string& itemid);
};

// The sections.
struct PayActionType {
  static constexpr const char *Empty = "", *Haojiao = "Haojiao", *Tequan = "Tequan", *MonthCard = "MonthCard",
                              *MonthCard2 = "MonthCard2", *Growth = "Growth", *Growth2 = "Growth2",
                              *RmbShop = "RmbShop", *Gift = "Gift";
};

// What is paid with: the CostType of a row, whose sign GetMoneySprite has.
struct PayCostType {
  static constexpr const char *Rmb = "Rmb", *USD = "USD";
};

}  // namespace Ostra
