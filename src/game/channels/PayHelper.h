#pragma once

#include <memory>
#include <string>
#include <vector>

#include "channels/PayParams.h"
#include "drawing/Texture.h"

namespace Ostra {

struct payTableItem;

// The products that the player can buy for money. They are rows of the table pay.
struct PayHelper {
  using Row = std::shared_ptr<payTableItem>;

  // These functions return the products in a section of the shop. `actionType`: a value of PayActionType. `channel`: id
  // of an edition; without it, they use the edition of this client. GetPayTableItemByAction returns only the first
  // product; null: there is none.
  static std::vector<Row> GetPayTableItemsByAction(const std::string& actionType, const std::string& channel);
  static std::vector<Row> GetPayTableItemsByAction(const std::string& actionType);
  static Row GetPayTableItemByAction(const std::string& actionType, const std::string& channel);
  static Row GetPayTableItemByAction(const std::string& actionType);
  static std::shared_ptr<Sprite> GetMoneySprite(const std::string& costType);

  static bool CanPay();  // true: this edition sells gems, and the client runs on the edition's platform
  // Orders a product. `payListID`: its id in the table pay. If an activity offers the product, `activityId` and
  // `itemid` are the ids of the activity and of its item; else they are empty. `languagetext` is ignored.
  static void Pay(const std::string& payListID, const std::string& languagetext, const std::string& activityId,
      const std::string& itemid);
  static PayParams orderOf(const payTableItem& row, const std::string& activityId, const std::string& itemid);
};

// The sections of the shop, as in the column Action of the table pay.
struct PayActionType {
  // Empty: packs of gems. Haojiao: the horn. Tequan: privileges.
  static constexpr const char *Empty = "", *Haojiao = "Haojiao", *Tequan = "Tequan", *MonthCard = "MonthCard",
                              *MonthCard2 = "MonthCard2", *Growth = "Growth", *Growth2 = "Growth2",
                              *RmbShop = "RmbShop", *Gift = "Gift";
};

// The currencies of prices, as in the column CostType of the table pay. GetMoneySprite accepts them.
struct PayCostType {
  static constexpr const char *Rmb = "Rmb", *USD = "USD";
};

}  // namespace Ostra
