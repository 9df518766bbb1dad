#pragma once

#include <cstdint>
#include <string>

#include "core/Session.h"
#include "net/ServerInfo.h"
#include "state/PlayerFeatModel.h"
#include "world/Event.h"

namespace Ostra::GameData {

// The player's profile, such as name, portrait and title. The ids of the user and of the server are stored in the
// Session, because lower libraries need them, too.
class PlayerProfile {
public:
  bool IsLogin() const { return session().isLogin(); }
  int64_t userId() const { return session().userId(); }
  int64_t UserLongId() const { return session().userLongId(); }  // the player's id on the game servers
  int64_t oUserId = 0;  // from the server's data about a city; the client doesn't use it
  const std::string& ChannelId() const { return session().channelId(); }
  const ServerInfo* CurServerInfo() const { return ServerInfo::Current(); }  // null until a server is chosen
  const std::string& name() const { return name_; }
  const std::string& Head() const { return head_; }
  const std::string& Title() const { return title_; }
  const std::string& ActivityTitle() const { return activityTitle_; }  // empty if there is none
  const PlayerHeadModel& HeadModel();
  WallTime createTime, LoginTime, lastLoginTime, lastProtectTime;
  int64_t UserTodayOnlinTime = 0, UserOnlinTime = 0;  // in milliseconds, without the current login
  int64_t unionId = 0;
  std::string legion;
  int32_t legionRanklevel = 0, levelProgress = 0, ArenaRank = 0, IsFirstLogin = 0;

  void SetUserID(int64_t id);
  void ChannelId(std::string id) { session().setChannelId(std::move(id)); }
  void CurServerInfo(ServerInfo server);
  void SetName(std::string name);
  void SetHead(const std::string& head);    // empty: the first portrait
  void SetTitle(const std::string& title);  // empty: the title of the official rank
  void SetActivityTitle(std::string title);
  void SetLegion(std::string name) { legion = std::move(name); }
  void SetLegionRanklevel(int32_t level) { legionRanklevel = level; }

  Event<> OnHeadChange, OnTitleChange, OnChangePlayerName;
  Event<int64_t> OnChangeUserID;
  Event<std::string> OnChangeServer;  // receives the name of the server

protected:
  void clear();  // keeps the user's id and name

  std::string name_;

private:
  std::string head_, title_, activityTitle_;
  PlayerHeadModel headModel_;
};

}  // namespace Ostra::GameData
