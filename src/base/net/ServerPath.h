#pragma once

#include <string>
#include <string_view>

#include "net/ServerInfo.h"
#include "values/Value.h"

namespace Ostra {

// The address of one web service.
class ServicePath {
public:
  enum class Base {
    AccountCentre,         // of the environment in use when the first of these was asked for
    PresentAccountCentre,  // of the environment in use now
    ChosenServer,
  };

  constexpr ServicePath(Base base, const char* path) : base_(base), path_(path) {}
  constexpr ServicePath(std::string ServerInfo::*server, const char* path)
      : base_(Base::ChosenServer), server_(server), path_(path) {}

  // With "{0}", "{1}"... for the parameters. Empty while no server is chosen, for services of the chosen one.
  std::string operator()() const;
  // With the parameters in their places: numbers in decimal, texts percent-encoded.
  std::string operator()(const ValueList& parameters) const;
  // For those that take a whole form: it is written already.
  std::string withForm(std::string_view form) const;

private:
  Base base_;
  std::string ServerInfo::*server_ = nullptr;
  const char* path_;
};

// All web services: ServerPath::GetNotice({serverId}).
namespace ServerPath {

using enum ServicePath::Base;

// The account centre.
inline constexpr ServicePath GetServerVersionData(
    AccountCentre, "jsonp/UserBean/checkAllVersion?param0={0}&param1={1}&param2={2}");
inline constexpr ServicePath UserFastReg(AccountCentre, "jsonp/UserBean/UserFastReg?{0}");
inline constexpr ServicePath LoginHttpAddr(AccountCentre, "jsonp/UserBean/regUserNewJSON?{0}");
inline constexpr ServicePath UserChangeInfo(
    AccountCentre, "jsonp/UserBean/UserChangeInfo?param0={0}&param1={1}&param2={2}&param3={3}");
inline constexpr ServicePath UpdateNickNameAddr(AccountCentre, "jsonp/UserBean/updateNickNameById");
inline constexpr ServicePath UpdateAppTokenByIdAddr(
    AccountCentre, "jsonp/UserBean/updateAppTokenById?param0={0}&param1={1}&param2={2}&param3={3}");
inline constexpr ServicePath GetNotice(AccountCentre, "jsonp/UserBean/getSysNoticeByServer?param0={0}");
inline constexpr ServicePath GetMaintainNotice(AccountCentre, "jsonp/UserBean/getSysMaintenanceNotice");
inline constexpr ServicePath ChangeServer(
    AccountCentre, "jsonp/UserBean/changeServer?param0={0}&param1={1}&param2={2}");
inline constexpr ServicePath UpdatePrologueTrack(
    PresentAccountCentre, "jsonp/UserBean/updateGuideStep?param0={0}&param1={1}");
inline constexpr ServicePath AddLog(PresentAccountCentre, "jsonp/UserBean/addLog?param0={0}&param1={1}");
std::string OrderIDAddr();  // payment: its {0} is the payment code's to fill

// The chosen server: its user centre.
inline constexpr ServicePath GetGameServerPath(
    &ServerInfo::URL, "jsonp/XqUserCenterDwr/login?param0={0}&param1={1}&param2={2}&param3={3}");
inline constexpr ServicePath GetArenaRank(&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankLadder?param0={0}");
inline constexpr ServicePath GetRankLevel(&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankLevelList?param0={0}");
inline constexpr ServicePath GetRankCost(
    &ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankActivityList?param0={0}&param1={1}");
inline constexpr ServicePath GetRankAdd = GetRankCost, GetRankBattleStar = GetRankCost, getRankTrainUnit = GetRankCost;
inline constexpr ServicePath GetRank(&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankList?param0={0}");
inline constexpr ServicePath GetFightRank(&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankBattleList?param0={0}");
inline constexpr ServicePath GetSearchKing(&ServerInfo::URL, "jsonp/XqUserCenterDwr/searchByName?param0={0}");
inline constexpr ServicePath ActivityRank(
    &ServerInfo::URL, "jsonp/XqUserCenterDwr/getAtivityRank?param0={0}&param1={1}&param2={2}");

// Its clans.
inline constexpr ServicePath GetKingdomRank(&ServerInfo::ClanUrl, "jsonp/ClanDwr/getClanRanking?param0=-1");
inline constexpr ServicePath GetKingdomRecommend(&ServerInfo::ClanUrl, "jsonp/ClanDwr/getJoinList?param0={0}");
inline constexpr ServicePath GetKingdomSearch(&ServerInfo::ClanUrl, "jsonp/ClanDwr/searchByName?param0={0}");
inline constexpr ServicePath GetKingdomSearch2(&ServerInfo::ClanUrl, "jsonp/ClanDwr/searchByName");

// Its chat.
inline constexpr ServicePath ChatStart(&ServerInfo::ChatUrl, "jsonp/DwrChat/startChat?param0={0}&param1={1}");
inline constexpr ServicePath ChatGet(
    &ServerInfo::ChatUrl, "jsonp/DwrChat/getChat?param0={0}&param1={1}&param2={2}&param3={3}");
inline constexpr ServicePath ChatSend(&ServerInfo::ChatUrl, "jsonp/DwrChat/sendChat");

// Visits to other players' cities, and battle logs.
inline constexpr ServicePath GetBattleLog(&ServerInfo::Url4, "jsonp/XqDwr/getBattleLog?param0={0}");
inline constexpr ServicePath VisitPlayer(&ServerInfo::Url4, "jsonp/XqDwr/visitPlayer?param0={0}&param1={1}");
inline constexpr ServicePath VisitPlayerHeros(
    &ServerInfo::Url4, "jsonp/XqDwr/visitPlayerHeros?param0={0}&param1={1}&param2={2}");
inline constexpr ServicePath VisitRecord(&ServerInfo::Url4, "jsonp/XqDwr/visitRecord?param0={0}&param1={1}");

}  // namespace ServerPath
}  // namespace Ostra
