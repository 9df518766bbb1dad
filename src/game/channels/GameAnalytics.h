#pragma once

#include <string>

#include "values/Value.h"

namespace Ostra {

// The analytics SDK on the player's device. All reports belong to the account that was set last.
class GameAnalytics {
public:
  virtual ~GameAnalytics() = default;
  virtual void start(const std::string& appId, const std::string& channelId) = 0;
  virtual void setAccount(const std::string& id) = 0;  // "-1": not logged in yet
  virtual void setGameServer(const std::string& server) = 0;
  virtual void setLevel(int32_t level) = 0;
  virtual void rewardCurrency(double amount, const std::string& reason) = 0;
  virtual void purchaseItem(const std::string& item, int32_t number, double price) = 0;
  virtual void customEvent(const std::string& label, const ValueMap& details) = 0;

  struct Charge {
    std::string order, product;  // order: the client's id of the order; product: the store's id of the product
    double price = 0;
    std::string currency;
    double amount = 0;  // number of gems
    std::string payment;
  };
  virtual void chargeRequest(const Charge& charge) = 0;  // call it when an order was sent to the store
  // Call it when the store has confirmed a payment; `payment` is the store's text about it.
  virtual void chargeSuccess(const std::string& payment) = 0;
};

}  // namespace Ostra
