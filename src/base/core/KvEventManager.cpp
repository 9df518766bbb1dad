#include "core/KvEventManager.h"

#include "world/Global.h"

namespace Ostra {

void KvEventHandler::DispatchEvent(const ValueList& args) const {
  HandleFuncList(args);
  // Iterates by index, because handlers may add child nodes.
  for (size_t i = 0; i < childHandler_.size(); ++i) childHandler_[i]->DispatchEvent(args);
}

KvEventManager& KvEventManager::Inst() { return service<KvEventManager>(); }

void KvEventManager::AddEventHandler(std::string_view eventPath, KvEventHandler::HandleFunc func) {
  findOrCreateHandler(eventPath).HandleFuncList += std::move(func);
}

void KvEventManager::RemoveEventHandler(std::string_view eventPath, const KvEventHandler::HandleFunc& func) {
  if (const auto found = eventHandles_.find(eventPath); found != eventHandles_.end()) found->second.RemoveHandler(func);
}

Subscription KvEventManager::Listen(const std::vector<std::pair<const char*, KvEventHandler::HandleFunc>>& handlers) {
  const auto all = std::make_shared<std::vector<Subscription>>();
  for (const auto& [path, func] : handlers) all->push_back(findOrCreateHandler(path).HandleFuncList.add(func));
  return Subscription([all] { all->clear(); });
}

void KvEventManager::CallEvent(std::string_view eventPath, const ValueList& eventArgs) const {
  if (const KvEventHandler* found = FindHandler(eventPath)) found->DispatchEvent(eventArgs);
}

const KvEventHandler* KvEventManager::FindHandler(std::string_view eventPath) const {
  const auto found = eventHandles_.find(eventPath);
  return found == eventHandles_.end() ? nullptr : &found->second;
}

KvEventHandler& KvEventManager::findOrCreateHandler(std::string_view eventPath) {
  if (const auto found = eventHandles_.find(eventPath); found != eventHandles_.end()) return found->second;
  const size_t dot = eventPath.rfind('.');
  KvEventHandler* above = dot == std::string_view::npos ? nullptr : &findOrCreateHandler(eventPath.substr(0, dot));
  KvEventHandler& created = eventHandles_.try_emplace(std::string(eventPath), eventPath.substr(dot + 1)).first->second;
  if (above) above->childHandler_.push_back(&created);
  return created;
}

}  // namespace Ostra
