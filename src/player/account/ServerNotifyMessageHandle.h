#pragma once

#include "core/Singletons.h"
#include "net/ServerJsonPackage.h"
#include "net/messages/City.h"
#include "net/messages/ServerRecords.h"
#include "values/Event.h"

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
  static void repairAfter(const MyCityStatus& attack);
  static void shieldUntil(int64_t endTime);

  Subscription arriving_;  // somebody who has news to read
};

}  // namespace Ostra
