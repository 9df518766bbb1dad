#pragma once

#include <memory>
#include <string>

#include "core/HandOver.h"
#include "values/Value.h"
#include "world/Global.h"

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
};

// What the player's device offers beside the engine. The device's own code puts it here, and so do tests.
struct DeviceSDKs {
  HandOver<std::shared_ptr<GameAnalytics>()> gameAnalytics{"the game-analytics SDK"};
};
inline DeviceSDKs& deviceSDKs() { return service<DeviceSDKs>(); }

}  // namespace Ostra
