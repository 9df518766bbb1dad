#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "values/Value.h"
#include "world/Event.h"

namespace Ostra {

// A node of the event bus: its listeners and its child nodes.
class KvEventHandler {
public:
  using HandleFunc = Callback<const ValueList&>;

  explicit KvEventHandler(std::string_view name) : EventName(name) {}

  const std::string EventName;  // last part of the path
  Event<const ValueList&> HandleFuncList;

  void DispatchEvent(const ValueList& args) const;  // calls the handlers of this node, then those of its child nodes
  void RemoveHandler(const HandleFunc& func) { HandleFuncList.removeFirst(func); }

private:
  friend class KvEventManager;
  std::vector<KvEventHandler*> childHandler_;  // in the order of creation
};

// An event bus for components that don't know each other. Events have paths such as "BattleScene.BattleOver". A
// listener of a path receives events with that path and with its parent paths. The senders of a path's events define
// the arguments.
class KvEventManager {
public:
  static KvEventManager& Inst();

  void AddEventHandler(std::string_view eventPath, KvEventHandler::HandleFunc func);
  void RemoveEventHandler(std::string_view eventPath, const KvEventHandler::HandleFunc& func);
  // Adds a handler to each of these paths. The handlers are removed when the result is destroyed.
  Subscription Listen(const std::vector<std::pair<const char*, KvEventHandler::HandleFunc>>& handlers);
  // Exceptions aren't caught. If a handler throws, the remaining handlers aren't called, and the caller gets the
  // exception.
  void CallEvent(std::string_view eventPath, const ValueList& eventArgs = {}) const;

  // Null if there was never a listener at this path or below it.
  const KvEventHandler* FindHandler(std::string_view eventPath) const;

private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  KvEventHandler& findOrCreateHandler(std::string_view eventPath);

  std::unordered_map<std::string, KvEventHandler, Hash, std::equal_to<>> eventHandles_;  // by the full path
};

}  // namespace Ostra
