#pragma once

#include <cstdint>
#include <string>

#include "core/Session.h"
#include "core/Singletons.h"
#include "net/ServerInfo.h"
#include "values/Value.h"

namespace Ostra::GameData {

// The player. Who that is, on which server and at what time there, the stories below know as well: it stands in the
// Session.
class PlayerData : public Singleton<PlayerData> {
public:
  bool IsLogin() const { return session().isLogin(); }
  int64_t userId() const { return session().userId(); }
  int64_t UserLongId() const { return session().userLongId(); }  // as the game servers know the player
  const std::string& ChannelId() const { return session().channelId(); }
  int level() const { return session().level(); }
  const std::string& name() const { return name_; }
  const ServerInfo* CurServerInfo() const { return ServerInfo::Current(); }  // none until one was chosen

  void SetUserID(int64_t id);
  void ChannelId(std::string id) { session().setChannelId(std::move(id)); }
  void SetLevel(int level) { session().setLevel(level); }
  void SetName(std::string name);
  void CurServerInfo(ServerInfo server);
  // A logout forgets who was there.
  void SetLoginStatus(bool isLogin);

  Event<int64_t> OnChangeUserID;
  Event<std::string> OnChangeServer;  // its name
  Event<> OnChangePlayerName;
  Event<> OnLevelup;
  Event<std::string, double> OnGemReceived;          // from where, how many
  Event<std::string, int32_t, double> OnGemConsume;  // for what, its group, how many
  // For the analysis of how people play: a label, and what belongs to it.
  Event<std::string, ValueMap> OnCustomizeEvent;

private:
  std::string name_;
};

}  // namespace Ostra::GameData
