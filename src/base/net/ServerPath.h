#pragma once

#include <string>
#include <string_view>

#include "net/ServerInfo.h"
#include "values/Value.h"

namespace Ostra {

// The address of a web service.
class ServicePath {
public:
  enum class Base {
    AccountCentre,  // account centre of the first server environment; later changes of the environment have no effect
    PresentAccountCentre,  // account centre of the current server environment
    ChosenServer,
  };

  constexpr ServicePath(Base base, const char* path) : base_(base), path_(path) {}
  constexpr ServicePath(std::string ServerInfo::*server, const char* path)
      : base_(Base::ChosenServer), server_(server), path_(path) {}

  // Returns the URL with placeholders "{0}", "{1}"... If the service belongs to the chosen server, the result is empty
  // until the player has chosen one.
  std::string operator()() const;
  // Returns the URL with its parameters: numbers in decimal, texts percent-encoded.
  std::string operator()(const ValueList& parameters) const;
  // The content type of requests with a form.
  static constexpr const char* kFormType = "application/x-www-form-urlencoded;charset=utf-8";
  static std::string form(const ValueList& parameters);  // returns "param0=...&param1=..."
  // Returns the URL of a service whose only placeholder stands for a whole form, e.g. "UserFastReg?{0}". `form` must
  // already be encoded.
  std::string withForm(std::string_view form) const;

private:
  Base base_;
  std::string ServerInfo::*server_ = nullptr;
  const char* path_;
};

// All web services. Example: ServerPath::GetNotice({serverId}).
struct ServerPath {
  using enum ServicePath::Base;

  // --- The account centre: versions, accounts, notices and logs.
  static constexpr ServicePath GetServerVersionData{
      AccountCentre, "jsonp/UserBean/checkAllVersion?param0={0}&param1={1}&param2={2}"};
  static constexpr ServicePath UserFastReg{AccountCentre, "jsonp/UserBean/UserFastReg?{0}"};
  static constexpr ServicePath LoginHttpAddr{AccountCentre, "jsonp/UserBean/regUserNewJSON?{0}"};
  static constexpr ServicePath UserChangeInfo{
      AccountCentre, "jsonp/UserBean/UserChangeInfo?param0={0}&param1={1}&param2={2}&param3={3}"};
  static constexpr ServicePath UpdateNickNameAddr{AccountCentre, "jsonp/UserBean/updateNickNameById"};
  static constexpr ServicePath UpdateAppTokenByIdAddr{
      AccountCentre, "jsonp/UserBean/updateAppTokenById?param0={0}&param1={1}&param2={2}&param3={3}"};
  static constexpr ServicePath GetNotice{AccountCentre, "jsonp/UserBean/getSysNoticeByServer?param0={0}"};
  static constexpr ServicePath GetMaintainNotice{AccountCentre, "jsonp/UserBean/getSysMaintenanceNotice"};
  static constexpr ServicePath ChangeServer{
      AccountCentre, "jsonp/UserBean/changeServer?param0={0}&param1={1}&param2={2}"};
  static constexpr ServicePath UpdatePrologueTrack{
      PresentAccountCentre, "jsonp/UserBean/updateGuideStep?param0={0}&param1={1}"};
  static constexpr ServicePath AddLog{PresentAccountCentre, "jsonp/UserBean/addLog?param0={0}&param1={1}"};
  static std::string OrderIDAddr();  // URL of the payment service, with a placeholder "{0}"; not used so far

  // --- The user centre of the chosen server.
  static constexpr ServicePath GetGameServerPath{
      &ServerInfo::URL, "jsonp/XqUserCenterDwr/login?param0={0}&param1={1}&param2={2}&param3={3}"};
  static constexpr ServicePath GetArenaRank{&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankLadder?param0={0}"};
  static constexpr ServicePath GetRankLevel{&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankLevelList?param0={0}"};
  static constexpr ServicePath GetRankCost{
      &ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankActivityList?param0={0}&param1={1}"};
  static constexpr ServicePath GetRankAdd = GetRankCost, GetRankBattleStar = GetRankCost,
                               getRankTrainUnit = GetRankCost;
  static constexpr ServicePath GetRank{&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankList?param0={0}"};
  static constexpr ServicePath GetFightRank{&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankBattleList?param0={0}"};
  static constexpr ServicePath GetSearchKing{&ServerInfo::URL, "jsonp/XqUserCenterDwr/searchByName?param0={0}"};
  static constexpr ServicePath ActivityRank{
      &ServerInfo::URL, "jsonp/XqUserCenterDwr/getAtivityRank?param0={0}&param1={1}&param2={2}"};

  // --- The clans of the chosen server.
  static constexpr ServicePath GetKingdomRank{&ServerInfo::ClanUrl, "jsonp/ClanDwr/getClanRanking?param0=-1"};
  static constexpr ServicePath GetKingdomRecommend{&ServerInfo::ClanUrl, "jsonp/ClanDwr/getJoinList?param0={0}"};
  static constexpr ServicePath GetKingdomSearch{&ServerInfo::ClanUrl, "jsonp/ClanDwr/searchByName?param0={0}"};
  static constexpr ServicePath GetKingdomSearch2{&ServerInfo::ClanUrl, "jsonp/ClanDwr/searchByName"};

  // --- The chat of the chosen server.
  static constexpr ServicePath ChatStart{&ServerInfo::ChatUrl, "jsonp/DwrChat/startChat?param0={0}&param1={1}"};
  static constexpr ServicePath ChatGet{
      &ServerInfo::ChatUrl, "jsonp/DwrChat/getChat?param0={0}&param1={1}&param2={2}&param3={3}"};
  static constexpr ServicePath ChatSend{&ServerInfo::ChatUrl, "jsonp/DwrChat/sendChat"};

  // --- Visits to other players' cities, and battle logs.
  static constexpr ServicePath GetBattleLog{&ServerInfo::Url4, "jsonp/XqDwr/getBattleLog?param0={0}"};
  static constexpr ServicePath VisitPlayer{&ServerInfo::Url4, "jsonp/XqDwr/visitPlayer?param0={0}&param1={1}"};
  static constexpr ServicePath VisitPlayerHeros{
      &ServerInfo::Url4, "jsonp/XqDwr/visitPlayerHeros?param0={0}&param1={1}&param2={2}"};
  static constexpr ServicePath VisitRecord{&ServerInfo::Url4, "jsonp/XqDwr/visitRecord?param0={0}&param1={1}"};
};
}  // namespace Ostra
