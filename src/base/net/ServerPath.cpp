#include "net/ServerPath.h"

#include <algorithm>

#include "core/FormatText.h"
#include "core/GameConfigManager.h"
#include "net/XqProtocol.h"

namespace Ostra {

namespace {

Global<std::optional<std::string>> pathAtFirstUse;

// Returns the address of the account centre. It stays the same after the first call, even if the server environment
// changes.
const std::string& firstServerPath() {
  if (!*pathAtFirstUse) *pathAtFirstUse = GameConfigManager::Instance().CurrentServerPath;
  return **pathAtFirstUse;
}

std::string replaced(std::string text, std::string_view what, std::string_view with) {
  const size_t at = text.find(what);
  return at == std::string::npos ? text : text.replace(at, what.size(), with);
}

}  // namespace

std::string WebServiceUrl::operator()() const {
  if (base_ == Base::AccountCentre) return replaced(firstServerPath(), "{0}", path_);
  if (base_ == Base::PresentAccountCentre)
    return replaced(GameConfigManager::Instance().CurrentServerPath, "{0}", path_);
  const ServerInfo* server = ServerInfo::Current();
  return server && !(server->*server_).empty() ? fmt::format("{}/{}", server->*server_, path_) : "";
}

std::string WebServiceUrl::operator()(const ValueList& parameters) const {
  ValueList encoded;
  for (const Value& parameter : parameters) encoded.emplace_back(XqProtocol::encodePercent(parameter.text()));
  return formatText((*this)(), encoded);
}

std::string WebServiceUrl::form(const ValueList& parameters) {
  std::string form;
  for (size_t i = 0; i < parameters.size(); ++i)
    form += fmt::format("{}param{}={}", i == 0 ? "" : "&", i, XqProtocol::encodePercent(parameters[i].text()));
  return form;
}

std::string WebServiceUrl::withForm(std::string_view form) const { return replaced((*this)(), "{0}", form); }

std::string ServerPath::OrderIDAddr() { return replaced(firstServerPath(), "dwr/", "servlet/MqPaySign"); }

namespace {

// For scripts: returns a service that ServerPath doesn't list. `server` is a name such as "ClanUrl", not an address, so
// scripts can't reach other hosts.
std::shared_ptr<WebServiceUrl> serviceAt(const std::string& server, const std::string& path) {
  static constexpr std::pair<const char*, std::string ServerInfo::*> kAddresses[] = {{"URL", &ServerInfo::URL},
      {"ClanUrl", &ServerInfo::ClanUrl}, {"ChatUrl", &ServerInfo::ChatUrl}, {"Url4", &ServerInfo::Url4}};
  struct WebServiceUrlWithPath {
    std::string path;
    WebServiceUrl service;
  };
  if (path.starts_with('/')) throw Error("The path '{}' of a service must not begin with a slash", path);
  const auto stored = std::make_shared<WebServiceUrlWithPath>(
      WebServiceUrlWithPath{path, {WebServiceUrl::Base::PresentAccountCentre, ""}});
  const auto chosen =
      std::ranges::find(kAddresses, server, [](const auto& each) { return std::string_view(each.first); });
  if (chosen != std::end(kAddresses))
    stored->service = {chosen->second, stored->path.c_str()};
  else if (server == "AccountCentre")
    stored->service = {WebServiceUrl::Base::PresentAccountCentre, stored->path.c_str()};
  else
    throw Error("Unknown server '{}'. Use AccountCentre, URL, ClanUrl, ChatUrl or Url4.", server);
  return {stored, &stored->service};
}

}  // namespace

// For scripts: native.WebRequests.Get(native.ServerPath.GetRank, {1}, function(answer) ... end)
const MemberTable<ServerPath> kServerPath = {
    Members<&ServerPath::GetServerVersionData, &ServerPath::UserFastReg, &ServerPath::LoginHttpAddr,
        &ServerPath::UserChangeInfo, &ServerPath::UpdateNickNameAddr, &ServerPath::UpdateAppTokenByIdAddr,
        &ServerPath::GetNotice, &ServerPath::GetMaintainNotice, &ServerPath::ChangeServer,
        &ServerPath::UpdatePrologueTrack, &ServerPath::AddLog, &ServerPath::GetGameServerPath,
        &ServerPath::GetArenaRank, &ServerPath::GetRankLevel, &ServerPath::GetRankCost, &ServerPath::GetRank,
        &ServerPath::GetFightRank, &ServerPath::GetSearchKing, &ServerPath::ActivityRank, &ServerPath::GetKingdomRank,
        &ServerPath::GetKingdomRecommend, &ServerPath::GetKingdomSearch, &ServerPath::GetKingdomSearch2,
        &ServerPath::ChatStart, &ServerPath::ChatGet, &ServerPath::ChatSend, &ServerPath::GetBattleLog,
        &ServerPath::VisitPlayer, &ServerPath::VisitPlayerHeros, &ServerPath::VisitRecord, &ServerPath::GetRankAdd,
        &ServerPath::GetRankBattleStar, &ServerPath::getRankTrainUnit>{},
    {"At", &serviceAt},  // native.ServerPath.At("ClanUrl", "jsonp/ClanDwr/getNews?param0={0}")
};

}  // namespace Ostra
