#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "abilities/Unit.h"
#include "script/CoreFunction.h"
#include "script/LispError.h"
#include "script/RT.h"

namespace Ostra::GameLib::KvUnit {

using KvLisp::Args;
using KvLisp::Context;
using KvLisp::ContextRef;
using KvLisp::NodeRef;

// A call of a script function, with its arguments, its scope, and the unit and ability that it runs for.
struct BuiltinCallContext {
  Args args;
  Context& context;
  Unit* unit = nullptr;
  Ability* ability = nullptr;

  NodeRef evaluate(const NodeRef& form) const { return KvLisp::RT::Evaluate(form, context, unit, ability); }
  NodeRef value(size_t index) const { return index < args.size() ? evaluate(args[index]) : NodeRef(); }

  // Required arguments. If one is missing or has the wrong type, these functions throw an error with its position.
  float number(size_t index) const;
  int32_t whole(size_t index) const;
  vec3 vector(size_t index) const;
  std::string text(size_t index) const;

private:
  const NodeRef& argument(size_t index) const;
};

// A function that scripts call by its name. Declare it at the end of the file that implements it.
class ScriptBuiltin {
public:
  using Function = NodeRef(const BuiltinCallContext& call);

  ScriptBuiltin(const char* name, Function* function) : ScriptBuiltin(name) { function_ = function; }
  virtual ~ScriptBuiltin() = default;
  ScriptBuiltin(const ScriptBuiltin&) = delete;

  virtual NodeRef call(const BuiltinCallContext& call) const { return function_(call); }

  const char* const name;
  static void defineAll(Context& context);  // defines all script functions in this scope

protected:
  explicit ScriptBuiltin(const char* name);

private:
  Function* function_ = nullptr;
};

// Wraps a C++ object, such as an effect, an area or a mover, so that scripts can pass it on.
template <class T>
NodeRef thingNode(std::shared_ptr<T> thing) {
  return KvLisp::makeNode<KvLisp::ObjectNode>(Value(std::move(thing)));
}
template <class T>
std::shared_ptr<T> thingOf(const NodeRef& node) {  // null if the node holds something else
  const auto* object = KvLisp::as<KvLisp::ObjectNode>(node);
  return object && object->Val.is<std::shared_ptr<T>>() ? object->Val.as<std::shared_ptr<T>>() : nullptr;
}
NodeRef unitNode(Ref<Unit> unit);
Ref<Unit> unitOf(const NodeRef& node);  // null if the node holds something else, or if the unit is gone

// Logs a fault of a script that doesn't stop the battle, with its position. Example: "File:hero_yunque Line:12 :Col5
// :Offset340: EffectWait needs a :Time".
void scriptFault(const NodeRef& at, std::string_view what);

// Definitions of script files by name, such as effects, buffs and units. If several files define a name, the first
// definition counts. A definition is stored as a script expression, which each use evaluates again.
class ScriptDefinitions {
public:
  explicit ScriptDefinitions(const char* function) : function_(function) {}

  // Adds all definitions that a script expression returns, such as (Effects "Burn" ...). They must come from the script
  // function that was passed to the constructor.
  void AppendFromRoot(const NodeRef& astNode);
  const NodeRef* find(std::string_view name) const { return forms_.find(name); }
  void clear() { forms_.clear(); }
  auto begin() const { return forms_.begin(); }
  auto end() const { return forms_.end(); }

private:
  const char* function_;
  OrderedMap<std::string, NodeRef> forms_;
};

}  // namespace Ostra::GameLib::KvUnit
