#pragma once

#include <string>
#include <vector>

#include "channels/DeviceSDKs.h"
#include "core/Singletons.h"
#include "values/Callback.h"

namespace Ostra {

// Replaces the SDKs of a phone when an edition for phones runs on a computer. The player logs in with an account of the
// game, and pays without money. A confirmed order is saved on the device until the game server has delivered it. So it
// is delivered exactly once, even after a crash or a lost connection.
class SDKSimulator : public Singleton<SDKSimulator>, public CallbackReceiver {
public:
  void install();

private:
  using Orders = std::vector<std::string>;

  Value call(const std::string& sdk, const std::string& method, const SDKArguments& arguments);
  void startPayment(const std::string& sdk, const SDKArguments& arguments);
  void confirmPayment(const std::string& sdk, const std::string& order);
  void deliver(const std::string& order, const Callback<>& done);
  void handleOnLogin();

  static Orders undelivered();  // confirmed orders of the player that haven't been delivered yet
  static void saveUndelivered(const Orders& orders);
};

}  // namespace Ostra
