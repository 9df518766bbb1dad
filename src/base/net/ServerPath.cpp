#include "net/ServerPath.h"

#include "core/FormatText.h"
#include "core/GameConfigManager.h"
#include "net/XqProtocol.h"

namespace Ostra {

namespace {

Global<std::optional<std::string>> firstUsed;

// The environment of the first use.
const std::string& firstServerPath() {
  if (!*firstUsed) *firstUsed = GameConfigManager::Instance().CurrentServerPath;
  return **firstUsed;
}

std::string replaced(std::string text, std::string_view what, std::string_view with) {
  const size_t at = text.find(what);
  return at == std::string::npos ? text : text.replace(at, what.size(), with);
}

}  // namespace

std::string ServicePath::operator()() const {
  if (base_ == Base::AccountCentre) return replaced(firstServerPath(), "{0}", path_);
  if (base_ == Base::PresentAccountCentre)
    return replaced(GameConfigManager::Instance().CurrentServerPath, "{0}", path_);
  const ServerInfo* server = ServerInfo::Current();
  return server ? fmt::format("{}/{}", server->*server_, path_) : "";
}

std::string ServicePath::operator()(const ValueList& parameters) const {
  ValueList encoded;
  for (const Value& parameter : parameters) encoded.emplace_back(XqProtocol::encodePercent(parameter.text()));
  return formatText((*this)(), encoded);
}

std::string ServicePath::form(const ValueList& parameters) {
  std::string form;
  for (size_t i = 0; i < parameters.size(); ++i)
    form += fmt::format("{}param{}={}", i == 0 ? "" : "&", i, XqProtocol::encodePercent(parameters[i].text()));
  return form;
}

std::string ServicePath::withForm(std::string_view form) const { return replaced((*this)(), "{0}", form); }

std::string ServerPath::OrderIDAddr() { return replaced(firstServerPath(), "dwr/", "servlet/MqPaySign"); }

// For scripts: native.Web.Get(native.ServerPath.GetRank, {1}, function(answer) ... end)
const Described<ServerPath> kServerPath = Members<&ServerPath::GetServerVersionData, &ServerPath::UserFastReg,
    &ServerPath::LoginHttpAddr, &ServerPath::UserChangeInfo, &ServerPath::UpdateNickNameAddr,
    &ServerPath::UpdateAppTokenByIdAddr, &ServerPath::GetNotice, &ServerPath::GetMaintainNotice,
    &ServerPath::ChangeServer, &ServerPath::UpdatePrologueTrack, &ServerPath::AddLog, &ServerPath::GetGameServerPath,
    &ServerPath::GetArenaRank, &ServerPath::GetRankLevel, &ServerPath::GetRankCost, &ServerPath::GetRank,
    &ServerPath::GetFightRank, &ServerPath::GetSearchKing, &ServerPath::ActivityRank, &ServerPath::GetKingdomRank,
    &ServerPath::GetKingdomRecommend, &ServerPath::GetKingdomSearch, &ServerPath::GetKingdomSearch2,
    &ServerPath::ChatStart, &ServerPath::ChatGet, &ServerPath::ChatSend, &ServerPath::GetBattleLog,
    &ServerPath::VisitPlayer, &ServerPath::VisitPlayerHeros, &ServerPath::VisitRecord, &ServerPath::GetRankAdd,
    &ServerPath::GetRankBattleStar>{};

}  // namespace Ostra
