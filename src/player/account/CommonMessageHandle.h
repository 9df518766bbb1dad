#pragma once

#include <map>
#include <string>

#include "core/Singletons.h"
#include "net/ServerJsonPackage.h"
#include "scenes/GameSceneManager.h"
#include "values/Callback.h"
#include "values/Event.h"

namespace Ostra {

// Ways to other players' cities, and home again.
class CommonMessageHandle : public Singleton<CommonMessageHandle>, public Bindable {
public:
  Event<> OnC2S_Return_Home;  // the own city is there again

  void SendOnC2S_Return_Home();
  void SendOnC2S_Get_Point_Count();  // of action points; the answer counts as any push

  // `isCityBattle`: the way home leads to the world map, to that mission.
  void RequestVisitPlayer(int64_t userLongId, bool isCityBattle, const std::string& missionListId);
  const std::string& selectMissonListId() const { return selectMissonListId_; }  // of the last visit
  bool IsExpeditionVisit = false;  // the way home leads to the expedition
  std::string ComeBackTo;          // the screen from which he left: it opens when he is home. Empty: none

  struct Exploits {  // how a record of battles is shown
    int32_t type = 0, rank = 0;
    std::string playerName;
    int32_t vipLevel = 0, num = 0;
    std::string title, head;
  };
  void RequestVisitRecord(int64_t userLongId, const Exploits& shown);

private:
  void handleReturnHome(const ServerJsonPackage& reply);
  void goHome();
  void handleOnLoadFinished(KvLib::GameSceneType);

  bool isCityBattle_ = false;
  std::string selectMissonListId_;
  Callback<> inTheCity_;  // what opens when its scene is there
};

}  // namespace Ostra
