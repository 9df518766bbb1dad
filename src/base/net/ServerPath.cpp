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

std::string ServicePath::withForm(std::string_view form) const { return replaced((*this)(), "{0}", form); }

std::string ServerPath::OrderIDAddr() { return replaced(firstServerPath(), "dwr/", "servlet/MqPaySign"); }

}  // namespace Ostra
