#include "net/ServerPath.h"

#include "core/GameConfigManager.h"
#include "net/XqProtocol.h"

namespace Ostra {

namespace {

// The environment of the first use.
const std::string& firstServerPath() {
  static const Global<std::optional<std::string>>& first = *new Global<std::optional<std::string>>;
  if (!*first) *first = GameConfigManager::Instance().CurrentServerPath;
  return **first;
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
  const std::string pattern = (*this)();
  std::string address;
  // In one pass: a parameter may hold what looks like a place for another.
  for (size_t at = 0; at < pattern.size();) {
    const size_t place = pattern.find('{', at);
    address += pattern.substr(at, place - at);
    if (place == std::string::npos) break;
    const size_t end = pattern.find('}', place);
    address += XqProtocol::encodePercent(parameters.at(std::stoul(pattern.substr(place + 1))).text());
    at = end + 1;
  }
  return address;
}

std::string ServicePath::withForm(std::string_view form) const { return replaced((*this)(), "{0}", form); }

std::string ServerPath::OrderIDAddr() { return replaced(firstServerPath(), "dwr/", "servlet/MqPaySign"); }

}  // namespace Ostra
