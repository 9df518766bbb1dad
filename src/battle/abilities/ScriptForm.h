#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "abilities/Unit.h"
#include "script/CoreFunction.h"
#include "script/RT.h"
#include "script/ScriptFailure.h"

namespace Ostra::GameLib::KvUnit {

using KvLisp::Args;
using KvLisp::Context;
using KvLisp::ContextRef;
using KvLisp::NodeRef;

// A form of script as the function that it calls gets it: what was written, where, and for whom.
struct FormCall {
  Args args;
  Context& context;
  Unit* unit = nullptr;
  Ability* ability = nullptr;

  NodeRef evaluate(const NodeRef& form) const { return KvLisp::RT::Evaluate(form, context, unit, ability); }
  NodeRef value(size_t index) const { return index < args.size() ? evaluate(args[index]) : NodeRef(); }

  // Arguments that a form can't do without: a missing one, or one of another kind, fails with its place.
  float number(size_t index) const;
  int32_t whole(size_t index) const;
  vec3 vector(size_t index) const;
  std::string text(size_t index) const;

private:
  const NodeRef& written(size_t index) const;
};

// A function that scripts call by this name. It stands at the end of the file of what it makes.
class ScriptForm {
public:
  using Function = NodeRef(const FormCall& call);

  ScriptForm(const char* name, Function* function) : ScriptForm(name) { function_ = function; }
  virtual ~ScriptForm() = default;
  ScriptForm(const ScriptForm&) = delete;

  virtual NodeRef call(const FormCall& call) const { return function_(call); }

  const char* const name;
  static void defineAll(Context& context);  // each binds its name

protected:
  explicit ScriptForm(const char* name);

private:
  Function* function_ = nullptr;
};

// What host code made, for scripts to hand on: an effect, an area, a mover.
template <class T>
NodeRef thingNode(std::shared_ptr<T> thing) {
  return KvLisp::makeNode<KvLisp::ObjectNode>(Value(std::move(thing)));
}
template <class T>
std::shared_ptr<T> thingOf(const NodeRef& node) {  // none when the node holds something else
  const auto* object = KvLisp::as<KvLisp::ObjectNode>(node);
  return object && object->Val.is<std::shared_ptr<T>>() ? object->Val.as<std::shared_ptr<T>>() : nullptr;
}
NodeRef unitNode(Ref<Unit> unit);
Ref<Unit> unitOf(const NodeRef& node);  // none when the node holds something else, or the unit is gone

// "File:hero_yunque Line:12 :Col5 :Offset340: EffectWait needs a :Time": a fault that the battle goes on with.
void scriptFault(const NodeRef& at, std::string_view what);

// What script files define by name: effects, buffs, units. The first definition of a name counts, and each use
// evaluates its form anew.
class Definitions {
public:
  explicit Definitions(const char* function) : function_(function) {}

  // Takes what a form of a file gives, which has to be a call of this table's function: (Effects "Burn" ...).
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
