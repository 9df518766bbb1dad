#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/Hook.h"
#include "values/Value.h"

namespace Ostra {

class GameAnalytics;

// What a method of an SDK is told, in its order. The names are for who reads it: see Editions.h.
using SDKArguments = std::vector<std::pair<std::string, Value>>;

struct Reminder {
  std::string title, text;
  int32_t seconds = 0;  // from now on
};

// What the player's device offers beside the engine. The device's own code puts it here, and so do tests. It answers
// with Application::message to the object that is named like the SDK.
struct DeviceSDKs {
  Hook<std::shared_ptr<GameAnalytics>()> gameAnalytics{"the game-analytics SDK"};
  Hook<Value(const std::string& sdk, const std::string& method, const SDKArguments& arguments)> call{
      "the publisher's SDK"};
  // In place of all earlier ones, with the number for the game's icon.
  Hook<void(const std::vector<Reminder>& reminders, int32_t badge)> remind{"reminders while the game is closed"};
};
inline DeviceSDKs& deviceSDKs() { return service<DeviceSDKs>(); }

}  // namespace Ostra
