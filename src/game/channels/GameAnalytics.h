#pragma once

#include <string>

#include "values/Value.h"

namespace Ostra {

// The SDK on the player's device that tells the operator how people play. What concerns an account is about the one
// that was set last.
class GameAnalytics {
public:
  virtual ~GameAnalytics() = default;
  virtual void start(const std::string& appId, const std::string& channelId) = 0;
  virtual void setAccount(const std::string& id) = 0;  // "-1": nobody yet
  virtual void setGameServer(const std::string& server) = 0;
  virtual void setLevel(int32_t level) = 0;
  virtual void rewardCurrency(double amount, const std::string& reason) = 0;
  virtual void purchaseItem(const std::string& item, int32_t number, double price) = 0;
  virtual void customEvent(const std::string& label, const ValueMap& details) = 0;

  struct Charge {
    std::string order, product;  // as the client and as the store know them
    double price = 0;
    std::string currency;
    double amount = 0;  // of gems
    std::string payment;
  };
  virtual void chargeRequest(const Charge& charge) = 0;        // it was handed to those who collect the money
  virtual void chargeSuccess(const std::string& payment) = 0;  // what they said of it
};

}  // namespace Ostra
