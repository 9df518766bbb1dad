#pragma once

#include <string>
#include <vector>

#include "channels/DeviceSDKs.h"
#include "core/Singletons.h"
#include "values/Callback.h"

namespace Ostra {

// Replaces the SDKs of a phone when the client runs on a computer. The player logs in with an account of the game, and
// pays without money. A confirmed order is saved on the device until the game server has delivered it, so that it is
// delivered once, even after a crash or a lost connection.
class SDKSimulator : public Singleton<SDKSimulator>, public Bindable {
public:
  void HandIn();

private:
  using Orders = std::vector<std::string>;

  Value call(const std::string& sdk, const std::string& method, const SDKArguments& arguments);
  void sell(const std::string& sdk, const SDKArguments& arguments);
  void ask(const std::string& sdk, const std::string& order);
  void deliver(const std::string& order, const Callback<>& done);
  void handleOnLogin();

  static Orders agreed();  // orders of the player that haven't been delivered yet
  static void keep(const Orders& orders);
};

}  // namespace Ostra
