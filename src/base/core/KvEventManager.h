#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "values/Event.h"
#include "values/Value.h"

namespace Ostra {

// One point of the bus: who listens here, and what lies below.
class KvEventHandler {
public:
  using HandleFunc = Callback<const ValueList&>;

  explicit KvEventHandler(std::string_view name) : EventName(name) {}

  const std::string EventName;  // the last part of the path
  Event<const ValueList&> HandleFuncList;

  void DispatchEvent(const ValueList& args) const;  // to the handlers here, then to each point below in its turn
  void RemoveHandler(const HandleFunc& func) { HandleFuncList.removeFirst(func); }

private:
  friend class KvEventManager;
  std::vector<KvEventHandler*> childHandler_;  // in the order of their making
};

// News between parts that don't know each other, by paths such as "BattleScene.BattleOver". Who listens at a path hears
// what is raised there and above it. What the arguments mean is agreed upon for each path.
class KvEventManager {
public:
  static KvEventManager& Inst();

  void AddEventHandler(std::string_view eventPath, KvEventHandler::HandleFunc func);
  void RemoveEventHandler(std::string_view eventPath, const KvEventHandler::HandleFunc& func);
  // At all these paths, for as long as the result is kept.
  Subscription Listen(const std::vector<std::pair<const char*, KvEventHandler::HandleFunc>>& handlers);
  // Nothing is caught here: a fault of a handler ends the event and reaches the caller.
  void CallEvent(std::string_view eventPath, const ValueList& eventArgs = {}) const;

  const KvEventHandler* FindHandler(std::string_view eventPath) const;  // none when nobody ever listened there or below

private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  KvEventHandler& handler(std::string_view eventPath);

  std::unordered_map<std::string, KvEventHandler, Hash, std::equal_to<>> eventHandles_;  // by whole path
};

}  // namespace Ostra
