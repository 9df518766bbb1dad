#pragma once

#include "core/Singletons.h"
#include "net/ServerJsonPackage.h"
#include "net/messages/ServerRecords.h"
#include "world/Event.h"

namespace Ostra {

// Handles the messages that the server sends without a request. Also handles the answer about action points.
class ServerNotifyMessageHandle : public Singleton<ServerNotifyMessageHandle>, public CallbackReceiver {
public:
  Event<> OnResponseC2S_Affair_Push;  // the list of running events was replaced

  void Init();

private:
  using MyCityStatus = GameModel::ProtocolStructure::MyCityStatus;

  void handleServerTime(const int64_t& milliseconds);
  void handlePointCount(const Json& points);
  void handleAffairs(const Json& events);
  void handleCityAttacked(const ServerJsonPackage& report);
  void handleRaidBrokenOff(const std::string& opponent);
  static void applyRaidDamage(const MyCityStatus& attack);
  static void setShieldEnd(int64_t endTime);
};

}  // namespace Ostra
