#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

// What the player wants to pay for.
struct PayParams {
  int32_t PayType = 0;  // with two ways to pay: which of them
  std::string ProductID, ProductName, ProductDesc;
  std::string IAP;  // the product, as the store knows it
  std::string CurrencyType;
  int32_t PriceMinute = 0;  // in hundredths
  float Price = 0;
  int32_t ratio = 0;  // gems for one unit of the currency
  int32_t buyNum = 1, coinNum = 0;
  int32_t serverID = 0;
  std::string serverName, userID, roleID, roleName;
  int32_t roleLevel = 0;
  std::string vip, orderID;
  std::string extension;  // JSON, by which the game server knows the order again

  double exactPrice() const;  // 0.99, which a float is not
};

// What a publisher hears of the role.
struct SubmitInfoParams {
  enum Type : int32_t { kLogin = 1, kCreatePlayer, kEnterGame, kLevelup, kExit };
  explicit SubmitInfoParams(int32_t type);  // as it is now

  int32_t dataType = 0, serverID = 0;
  std::string serverName, userID, userName, payLevel, roleID, roleName;
  int32_t roleLevel = 0;
  std::string extension;
  int64_t roleCTime = 0;  // when the city was founded
  std::string coinNum = "0", vipLevel;
  std::string changeTime;  // now: both in ms since 1970
};

}  // namespace Ostra
