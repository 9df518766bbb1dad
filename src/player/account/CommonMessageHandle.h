#pragma once

#include <map>
#include <string>

#include "core/Singletons.h"
#include "net/ServerJsonPackage.h"
#include "scenes/GameSceneManager.h"
#include "values/Callback.h"
#include "world/Event.h"

namespace Ostra {

// Visits the cities of other players and returns to the player's own city.
class CommonMessageHandle : public Singleton<CommonMessageHandle>, public CallbackReceiver {
public:
  CommonMessageHandle();

  // Raised when the player returns to their own city, e.g. after a visit or a battle. Not raised if the world map opens
  // there, see RequestVisitPlayer.
  Event<> OnC2S_Return_Home;

  void SendOnC2S_Return_Home();
  // Requests the current action points. ServerNotifyMessageHandle handles the answer.
  void SendOnC2S_Get_Point_Count();

  // Visits another player's city. If `isCityBattle` is true, the world map opens after the return home and shows the
  // mission `missionListId`.
  void RequestVisitPlayer(int64_t userLongId, bool isCityBattle, const std::string& missionListId);
  // Returns the mission that was passed to the last RequestVisitPlayer.
  const std::string& selectMissonListId() const { return selectMissonListId_; }
  bool IsExpeditionVisit = false;  // true: the expedition's screen opens after the return home
  std::string ComeBackTo;          // id of the screen that opens after the return home; empty: none
  // True: Panel_Shop or Dialog_ExplorerUI opens each time the city opens. The screens clear the flags.
  bool IsOpenShop = false, IsOpenExplorer = false;

  // Parameters of Dialog_PlayerMilitaryExploits, in addition to the player's battle record.
  struct PlayerSummary {
    int32_t type = 0, rank = 0;
    std::string playerName;
    int32_t vipLevel = 0, num = 0;
    std::string title, head;
  };
  void RequestVisitRecord(int64_t userLongId, const PlayerSummary& shown);

  using OnText = Callback<const std::string&>;
  // Asks a web service for something that the player wants to see, such as a city or a replay. An answer that arrives
  // after a logout is ignored. If an address is asked again before its first answer, only that answer is handled.
  void GetHttp(const std::string& address, const OnText& answered);
  // Sets the function that gets the next answer of this address, unless the address already has one.
  void AddGetHttpHandleFunc(const std::string& address, const OnText& answered) {
    answered_.emplace(address, answered);
  }
  void RemoveGetHttpHandleFunc(const std::string& address) { answered_.erase(address); }

private:
  void handleReturnHome(const ServerJsonPackage& reply);
  void goHome();
  void handleOnLogout();
  void handleOnLoadFinished(KvLib::GameSceneType);

  std::map<std::string, OnText> answered_;  // functions for the answers that haven't arrived yet, by address
  bool isCityBattle_ = false;
  std::string selectMissonListId_;
  Callback<> onCityLoaded_;  // opens a screen when the city's scene is loaded; null: no screen opens
};

}  // namespace Ostra
