#include "abilities/ScriptBuiltin.h"

#include "core/EventHelper.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

namespace {

std::vector<const ScriptBuiltin*>& builtins() {
  static std::vector<const ScriptBuiltin*> all;  // filled by the constructors, before main() starts
  return all;
}

}  // namespace

const NodeRef& BuiltinCallContext::argument(size_t index) const {
  if (index < args.size()) return args[index];
  throw LispError(fmt::format("The call has {} values, but {} are needed", args.size(), index + 1));
}

float BuiltinCallContext::number(size_t index) const {
  const NodeRef node = evaluate(argument(index));
  return need<FloatNode>(node, fmt::format("value {}", index + 1)).Value;
}
int32_t BuiltinCallContext::whole(size_t index) const {
  const NodeRef node = evaluate(argument(index));
  return need<IntNode>(node, fmt::format("value {}", index + 1)).Value;
}
vec3 BuiltinCallContext::vector(size_t index) const {
  const NodeRef node = evaluate(argument(index));
  return need<Vector3Node>(node, fmt::format("value {}", index + 1)).Value;
}
std::string BuiltinCallContext::text(size_t index) const {
  const NodeRef node = evaluate(argument(index));
  return need<StringNode>(node, fmt::format("value {}", index + 1)).Val;
}

ScriptBuiltin::ScriptBuiltin(const char* name) : name(name) { builtins().push_back(this); }

void ScriptBuiltin::defineAll(Context& context) {
  for (const ScriptBuiltin* builtin : builtins())
    context.Define(builtin->name,
        makeNode<FunctionNode>([builtin](Args args, Context& context, Unit* src_unit, Ability* src_ability) {
          return builtin->call({args, context, src_unit, src_ability});
        }));
}

NodeRef unitNode(Ref<Unit> unit) { return makeNode<ObjectNode>(Value(Handle(unit))); }

Ref<Unit> unitOf(const NodeRef& node) {
  const auto* object = as<ObjectNode>(node);
  return object && object->Val.is<Ref<Unit>>() ? object->Val.as<Ref<Unit>>() : Ref<Unit>();
}

void scriptFault(const NodeRef& at, std::string_view what) {
  const auto place = at ? at->Position() : std::nullopt;
  const auto around = place ? place : EvaluationGuard::position();
  Log::error("{}{}", around ? around->text() + ": " : "", what);
}

// --- Tables of forms by name.

namespace {

// Named definitions, as the script functions Effects, Units and others return them.
struct NamedDefinitions {
  std::string function;
  OrderedMap<std::string, NodeRef> forms;
};

class NamedDefinitionsFunction final : public ScriptBuiltin {
public:
  explicit NamedDefinitionsFunction(const char* name) : ScriptBuiltin(name) {}

  NodeRef call(const BuiltinCallContext& call) const override {
    auto table = std::make_shared<NamedDefinitions>();
    table->function = name;
    for (size_t i = 0; i < call.args.size(); i += 2) {
      const std::string& key = need<StringNode>(call.args[i], fmt::format("a name in {}", name)).Val;
      if (i + 1 == call.args.size())
        throw LispError(fmt::format("{}: \"{}\" has no form", name, key), call.args[i].get());
      need<ListNode>(call.args[i + 1], fmt::format("{} \"{}\"", name, key));
      if (!table->forms.insert(key, call.args[i + 1]))
        throw LispError(fmt::format("{}: \"{}\" is defined twice", name, key), call.args[i].get());
    }
    return thingNode(table);
  }
};

}  // namespace

void ScriptDefinitions::AppendFromRoot(const NodeRef& astNode) {
  const auto table = thingOf<NamedDefinitions>(RT::Evaluate(astNode, RT::Main()));
  if (!table || table->function != function_)
    throw LispError(
        fmt::format("({} ...) is needed here{}", function_, table ? ", not " + table->function : ""), astNode.get());
  for (const auto& [name, form] : table->forms) forms_.insert(name, form);
}

const NamedDefinitionsFunction kTables[] = {
    NamedDefinitionsFunction("Effects"),
    NamedDefinitionsFunction("Spells"),
    NamedDefinitionsFunction("Behaviors"),
    NamedDefinitionsFunction("Units"),
    NamedDefinitionsFunction("Validators"),
    NamedDefinitionsFunction("Abilities"),
};

}  // namespace Ostra::GameLib::KvUnit
