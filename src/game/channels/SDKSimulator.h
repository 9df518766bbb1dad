#pragma once

#include <string>
#include <vector>

#include "channels/DeviceSDKs.h"
#include "core/Singletons.h"
#include "values/Callback.h"

namespace Ostra {

// In place of a phone's SDKs, where there is no phone. One logs in with the game's own accounts, and pays without
// money. What the player agreed to is kept on the device until the game server has confirmed it, so it comes once,
// whatever happens on the way.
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

  static Orders agreed();  // of the player who is logged in
  static void keep(const Orders& orders);
};

}  // namespace Ostra
