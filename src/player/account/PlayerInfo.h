#pragma once

#include "core/Session.h"
#include "core/Singletons.h"
#include "state/PlayerData.h"
#include "values/Callback.h"
#include "values/Json.h"

namespace Ostra {

// The login to a game server: its steps as events, its answer, and the clock of the server.
class PlayerInfo : public Singleton<PlayerInfo>, public Bindable {
public:
  static GameData::PlayerData& Pd() { return GameData::PlayerData::Instance(); }

  void Init();  // with the client: each heartbeat corrects the clock

  void Login(const Json& reply);  // ends in OnLogin, some frames later
  void Logout();

  // The device's clock, plus how far it is from the server's.
  WallTime ServerTime() const { return session().serverNow(); }
  WallTime NewServerTime() const { return ServerTime(); }
  WallTime NeedSendServerTime() const { return ServerTime(); }
  WallTime LogingameTime() const { return logingameTime_; }  // the server's, when it was heard last

  Event<> OnLoginServerInfo;  // a server was chosen, and the way to it begins
  Event<> OnCreatePlayer;     // the new role has its name
  Event<> OnLogin;            // everything of the player is there
  Event<> OnLogout;

private:
  void loadServerTime(int64_t milliseconds);
  Routine load(Json reply);
  void initFromCityJson(const Json& city);
  static Routine initModule(Json data);
  static Routine inTime(Routine routine, std::function<bool(RoutineHandle)> isDone);

  WallTime logingameTime_;
  RoutineHandle loading_;  // a login's answer; it ends with a logout
};

}  // namespace Ostra
