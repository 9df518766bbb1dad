#pragma once

#include <cstdint>
#include <string>

#include "core/Session.h"
#include "net/ServerInfo.h"
#include "state/PlayerFeatModel.h"
#include "values/Event.h"

namespace Ostra::GameData {

// Who the player is. On which server, and at what time there, the libraries below know as well: it stands in the
// Session.
class PlayerProfile {
public:
  bool IsLogin() const { return session().isLogin(); }
  int64_t userId() const { return session().userId(); }
  int64_t UserLongId() const { return session().userLongId(); }  // as the game servers know the player
  int64_t oUserId = 0;                                           // the account's other id
  const std::string& ChannelId() const { return session().channelId(); }
  const ServerInfo* CurServerInfo() const { return ServerInfo::Current(); }  // none until one was chosen
  const std::string& name() const { return name_; }
  const std::string& Head() const { return head_; }
  const std::string& Title() const { return title_; }
  const std::string& ActivityTitle() const { return activityTitle_; }  // empty: none
  const PlayerHeadModel& HeadModel();
  WallTime createTime, LoginTime, lastLoginTime, lastProtectTime;
  int64_t UserTodayOnlinTime = 0, UserOnlinTime = 0;  // milliseconds before this login
  int64_t unionId = 0;
  std::string legion;
  int32_t legionRanklevel = 0, levelProgress = 0, ArenaRank = 0, IsFirstLogin = 0;

  void SetUserID(int64_t id);
  void ChannelId(std::string id) { session().setChannelId(std::move(id)); }
  void CurServerInfo(ServerInfo server);
  void SetName(std::string name);
  void SetHead(const std::string& head);    // empty: the first one
  void SetTitle(const std::string& title);  // empty: that of the feat level
  void SetActivityTitle(std::string title);
  void SetLegion(std::string name) { legion = std::move(name); }
  void SetLegionRanklevel(int32_t level) { legionRanklevel = level; }

  Event<> OnHeadChange, OnTitleChange, OnChangePlayerName;
  Event<int64_t> OnChangeUserID;
  Event<std::string> OnChangeServer;  // its name

protected:
  void clear();  // who that is stays

  std::string name_;

private:
  std::string head_, title_, activityTitle_;
  PlayerHeadModel headModel_;
};

}  // namespace Ostra::GameData
