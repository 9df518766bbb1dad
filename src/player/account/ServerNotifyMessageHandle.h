#pragma once

#include "core/Singletons.h"
#include "net/ServerJsonPackage.h"
#include "net/messages/City.h"
#include "net/messages/ServerRecords.h"
#include "values/Event.h"
#include "values/OrderedMap.h"

namespace Ostra {

// What the server tells by itself, and what follows from it.
class ServerNotifyMessageHandle : public Singleton<ServerNotifyMessageHandle>, public Bindable {
public:
  Event<> OnResponseC2S_Affair_Push;  // other events run now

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

  OrderedMap<std::string, std::string> unread_;  // one dialog tells all news: the last of each title
  Subscription arriving_;                        // somebody who has news to read
};

}  // namespace Ostra
