#pragma once

#include "core/Singletons.h"
#include "net/ServerJsonPackage.h"
#include "net/messages/City.h"
#include "net/messages/ServerRecords.h"
#include "values/Event.h"
#include "values/OrderedMap.h"

namespace Ostra {

// Handles the messages that the server sends without a request.
class ServerNotifyMessageHandle : public Singleton<ServerNotifyMessageHandle>, public Bindable {
public:
  Event<> OnResponseC2S_Affair_Push;  // other events are running now

  void Init();

private:
  using MyCityStatus = GameModel::ProtocolStructure::MyCityStatus;

  void handleServerTime(const int64_t& milliseconds);
  void handlePointCount(const PointCount& points);
  void handleAffairs(const Json& events);
  void handleCityAttacked(const ServerJsonPackage& report);
  void handleRaidBrokenOff(const std::string& opponent);
  void tellAtHome(const std::string& title, const std::string& news);
  static void repairAfter(const MyCityStatus& attack);
  static void shieldUntil(int64_t endTime);

  OrderedMap<std::string, std::string> unread_;  // the last unread message of each title; one dialog shows them all
  Subscription arriving_;                        // shows the unread messages after the next change of scenes
};

}  // namespace Ostra
