#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

// An order for a product.
struct PayParams {
  int32_t PayType = 0;  // index of the payment method in Edition::paymentMethods
  std::string ProductID, ProductName, ProductDesc;
  std::string IAP;  // id of the product in the store
  std::string CurrencyType;
  int32_t PriceMinute = 0;  // price in hundredths of the currency, such as cents
  float Price = 0;
  int32_t ratio = 0;                // gems per unit of the currency
  int32_t buyNum = 1, coinNum = 0;  // buyNum: number of products; coinNum: number of gems
  int32_t serverID = 0;
  std::string serverName, userID, roleID, roleName;
  int32_t roleLevel = 0;
  std::string vip, orderID;
  std::string extension;  // JSON that tells the server which player gets which product

  double exactPrice() const;  // the price without the rounding error of a float, such as 0.99
};

// The data about the player that the client reports to the publisher, such as name, level and server.
struct SubmitInfoParams {
  enum Type : int32_t { kLogin = 1, kCreatePlayer, kEnterGame, kLevelup, kExit };
  explicit SubmitInfoParams(int32_t type);  // reads the current data of the player

  int32_t dataType = 0, serverID = 0;
  std::string serverName, userID, userName, payLevel, roleID, roleName;
  int32_t roleLevel = 0;
  std::string extension;
  int64_t roleCTime = 0;  // when the city was founded, in ms since 1970; 0: not known yet
  std::string coinNum = "0", vipLevel;
  std::string changeTime;  // time of this report, in ms since 1970
};

}  // namespace Ostra
