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

  const std::string EventName;  // the last part of the event's path: "BattleOver" for "BattleScene.BattleOver"
  Event<const ValueList&> HandleFuncList;

  void DispatchEvent(const ValueList& args) const;  // calls the handlers of this node, then those of its child nodes
  void RemoveHandler(const HandleFunc& func) { HandleFuncList.removeFirst(func); }

private:
  friend class KvEventManager;
  std::vector<KvEventHandler*> childHandler_;  // in the order of creation
};

// An event bus for components that don't know each other. Events have paths such as "BattleScene.BattleOver". An event
// also reaches the listeners of all paths below its own: the event "BattleScene" reaches listeners of
// "BattleScene.BattleOver", but not the other way round. The senders of an event define its arguments.
class KvEventManager {
public:
  static KvEventManager& Inst();

  void AddEventHandler(std::string_view eventPath, KvEventHandler::HandleFunc func);
  void RemoveEventHandler(std::string_view eventPath, const KvEventHandler::HandleFunc& func);
  // Adds several handlers, each with the path of its event. The handlers are removed when the returned Subscription is
  // destroyed.
  Subscription Listen(const std::vector<std::pair<const char*, KvEventHandler::HandleFunc>>& handlers);
  // Exceptions aren't caught. If a handler throws, the remaining handlers aren't called, and the caller gets the
  // exception.
  void CallEvent(std::string_view eventPath, const ValueList& eventArgs = {}) const;

  // Returns the listeners of an event. May return null if the event never had a listener.
  const KvEventHandler* FindHandler(std::string_view eventPath) const;

private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  KvEventHandler& findOrCreateHandler(std::string_view eventPath);

  // The listeners of each event, by the full path of the event.
  std::unordered_map<std::string, KvEventHandler, Hash, std::equal_to<>> eventHandles_;
};

}  // namespace Ostra
