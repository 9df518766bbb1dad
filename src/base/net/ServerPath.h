#pragma once

#include <string>
#include <string_view>

#include "net/ServerInfo.h"
#include "values/Value.h"

namespace Ostra {

// The address of a web service.
class WebServiceUrl {
public:
  enum class Base {
    AccountCentre,  // account centre of the first server environment; later changes of the environment have no effect
    PresentAccountCentre,  // account centre of the current server environment
    ChosenServer,
  };

  constexpr WebServiceUrl(Base base, const char* path) : base_(base), path_(path) {}
  constexpr WebServiceUrl(std::string ServerInfo::* server, const char* path)
      : base_(Base::ChosenServer), server_(server), path_(path) {}

  // Returns the URL with placeholders "{0}", "{1}"... If the service belongs to the chosen server, the result is empty
  // while no server is chosen or the server has no address for the service.
  std::string operator()() const;
  // Returns the URL with its parameters: numbers in decimal, texts percent-encoded.
  std::string operator()(const ValueList& parameters) const;
  // The content type of requests with a form.
  static constexpr const char* kFormType = "application/x-www-form-urlencoded;charset=utf-8";
  static std::string form(const ValueList& parameters);  // returns "param0=...&param1=..."
  // Returns the URL of a service with a single placeholder for a whole form, e.g. "UserFastReg?{0}". `form` must
  // already be encoded.
  std::string withForm(std::string_view form) const;

private:
  Base base_;
  std::string ServerInfo::*server_ = nullptr;
  const char* path_;
};

// The addresses of the web services. Example: ServerPath::GetNotice({serverId}).
struct ServerPath {
  using enum WebServiceUrl::Base;

  // --- The account centre: versions, accounts, notices and logs.
  static constexpr WebServiceUrl GetServerVersionData{
      AccountCentre, "jsonp/UserBean/checkAllVersion?param0={0}&param1={1}&param2={2}"};
  static constexpr WebServiceUrl UserFastReg{AccountCentre, "jsonp/UserBean/UserFastReg?{0}"};
  static constexpr WebServiceUrl LoginHttpAddr{AccountCentre, "jsonp/UserBean/regUserNewJSON?{0}"};
  static constexpr WebServiceUrl UserChangeInfo{
      AccountCentre, "jsonp/UserBean/UserChangeInfo?param0={0}&param1={1}&param2={2}&param3={3}"};
  static constexpr WebServiceUrl UpdateNickNameAddr{AccountCentre, "jsonp/UserBean/updateNickNameById"};
  static constexpr WebServiceUrl UpdateAppTokenByIdAddr{
      AccountCentre, "jsonp/UserBean/updateAppTokenById?param0={0}&param1={1}&param2={2}&param3={3}"};
  static constexpr WebServiceUrl GetNotice{AccountCentre, "jsonp/UserBean/getSysNoticeByServer?param0={0}"};
  static constexpr WebServiceUrl GetMaintainNotice{AccountCentre, "jsonp/UserBean/getSysMaintenanceNotice"};
  static constexpr WebServiceUrl ChangeServer{
      AccountCentre, "jsonp/UserBean/changeServer?param0={0}&param1={1}&param2={2}"};
  static constexpr WebServiceUrl UpdatePrologueTrack{
      PresentAccountCentre, "jsonp/UserBean/updateGuideStep?param0={0}&param1={1}"};
  static constexpr WebServiceUrl AddLog{PresentAccountCentre, "jsonp/UserBean/addLog?param0={0}&param1={1}"};
  static std::string OrderIDAddr();  // URL of the payment service, with a placeholder "{0}"; not used so far

  // --- The user centre of the chosen server.
  static constexpr WebServiceUrl GetGameServerPath{
      &ServerInfo::URL, "jsonp/XqUserCenterDwr/login?param0={0}&param1={1}&param2={2}&param3={3}"};
  static constexpr WebServiceUrl GetArenaRank{&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankLadder?param0={0}"};
  static constexpr WebServiceUrl GetRankLevel{&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankLevelList?param0={0}"};
  static constexpr WebServiceUrl GetRankCost{
      &ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankActivityList?param0={0}&param1={1}"};
  static constexpr WebServiceUrl GetRankAdd = GetRankCost, GetRankBattleStar = GetRankCost,
                                 getRankTrainUnit = GetRankCost;
  static constexpr WebServiceUrl GetRank{&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankList?param0={0}"};
  static constexpr WebServiceUrl GetFightRank{&ServerInfo::URL, "jsonp/XqUserCenterDwr/getRankBattleList?param0={0}"};
  static constexpr WebServiceUrl GetSearchKing{&ServerInfo::URL, "jsonp/XqUserCenterDwr/searchByName?param0={0}"};
  static constexpr WebServiceUrl ActivityRank{
      &ServerInfo::URL, "jsonp/XqUserCenterDwr/getAtivityRank?param0={0}&param1={1}&param2={2}"};

  // --- The clans of the chosen server.
  static constexpr WebServiceUrl GetKingdomRank{&ServerInfo::ClanUrl, "jsonp/ClanDwr/getClanRanking?param0=-1"};
  static constexpr WebServiceUrl GetKingdomRecommend{&ServerInfo::ClanUrl, "jsonp/ClanDwr/getJoinList?param0={0}"};
  static constexpr WebServiceUrl GetKingdomSearch{&ServerInfo::ClanUrl, "jsonp/ClanDwr/searchByName?param0={0}"};
  static constexpr WebServiceUrl GetKingdomSearch2{&ServerInfo::ClanUrl, "jsonp/ClanDwr/searchByName"};

  // --- The chat of the chosen server.
  static constexpr WebServiceUrl ChatStart{&ServerInfo::ChatUrl, "jsonp/DwrChat/startChat?param0={0}&param1={1}"};
  static constexpr WebServiceUrl ChatGet{
      &ServerInfo::ChatUrl, "jsonp/DwrChat/getChat?param0={0}&param1={1}&param2={2}&param3={3}"};
  static constexpr WebServiceUrl ChatSend{&ServerInfo::ChatUrl, "jsonp/DwrChat/sendChat"};

  // --- Visits to other players' cities, and battle logs.
  static constexpr WebServiceUrl GetBattleLog{&ServerInfo::Url4, "jsonp/XqDwr/getBattleLog?param0={0}"};
  static constexpr WebServiceUrl VisitPlayer{&ServerInfo::Url4, "jsonp/XqDwr/visitPlayer?param0={0}&param1={1}"};
  static constexpr WebServiceUrl VisitPlayerHeros{
      &ServerInfo::Url4, "jsonp/XqDwr/visitPlayerHeros?param0={0}&param1={1}&param2={2}"};
  static constexpr WebServiceUrl VisitRecord{&ServerInfo::Url4, "jsonp/XqDwr/visitRecord?param0={0}&param1={1}"};
};
}  // namespace Ostra
