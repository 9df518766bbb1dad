#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/Hook.h"
#include "values/Value.h"

namespace Ostra {

class GameAnalytics;

// The arguments of an SDK method in order, as pairs of name and value. Most names are words from Editions.cpp, such as
// "roleID". SDKSimulator finds arguments by their names.
using SDKArguments = std::vector<std::pair<std::string, Value>>;

struct Reminder {
  std::string title, text;
  int32_t seconds = 0;  // time until the reminder is shown
};

// Functions of the player's device that the engine doesn't have, such as a publisher's SDK. Native code for Android and
// iOS assigns them. If a computer simulates a phone, SDKSimulator assigns replacements. Tests assign doubles. An SDK
// answers through OperatingSystem::message, which calls a method of the object with the SDK's name.
struct DeviceSDKs {
  Hook<std::shared_ptr<GameAnalytics>()> gameAnalytics{"the game-analytics SDK"};
  Hook<Value(const std::string& sdk, const std::string& method, const SDKArguments& arguments)> call{
      "the publisher's SDK"};
  // Replaces all earlier reminders. `badge` is the number on the game's icon.
  Hook<void(const std::vector<Reminder>& reminders, int32_t badge)> remind{"reminders while the game is closed"};
};
inline DeviceSDKs& deviceSDKs() { return service<DeviceSDKs>(); }

}  // namespace Ostra
