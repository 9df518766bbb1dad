#pragma once

#include "core/Singletons.h"
#include "net/ServerJsonPackage.h"
#include "net/messages/City.h"
#include "net/messages/ServerRecords.h"
#include "values/OrderedMap.h"
#include "world/Event.h"

namespace Ostra {

// Handles the messages that the server sends without a request.
class ServerNotifyMessageHandle : public Singleton<ServerNotifyMessageHandle>, public Bindable {
public:
  Event<> OnResponseC2S_Affair_Push;  // the list of running events was replaced

  void Init();

private:
  using MyCityStatus = GameModel::ProtocolStructure::MyCityStatus;

  void handleServerTime(const int64_t& milliseconds);
  void handlePointCount(const PointCount& points);
  void handleAffairs(const Json& events);
  void handleCityAttacked(const ServerJsonPackage& report);
  void handleRaidBrokenOff(const std::string& opponent);
  void showInCity(const std::string& title, const std::string& message);
  static void applyRaidDamage(const MyCityStatus& attack);
  static void setShieldEnd(int64_t endTime);

  // The newest unread message for each title; one dialog shows all of them.
  OrderedMap<std::string, std::string> unread_;
  Subscription nextCityScene_;  // shows the unread messages after the next change of scenes
};

}  // namespace Ostra
