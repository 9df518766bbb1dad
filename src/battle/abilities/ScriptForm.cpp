#include "abilities/ScriptForm.h"

#include "core/EventHelper.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

namespace {

std::vector<const ScriptForm*>& forms() {
  static std::vector<const ScriptForm*> all;  // complete before main() starts
  return all;
}

}  // namespace

const NodeRef& FormCall::written(size_t index) const {
  if (index < args.size()) return args[index];
  throw ScriptFailure(fmt::format("There are {} values, but {} are needed", args.size(), index + 1));
}

float FormCall::number(size_t index) const {
  const NodeRef node = evaluate(written(index));
  return need<FloatNode>(node, fmt::format("value {}", index + 1)).Value;
}
int32_t FormCall::whole(size_t index) const {
  const NodeRef node = evaluate(written(index));
  return need<IntNode>(node, fmt::format("value {}", index + 1)).Value;
}
vec3 FormCall::vector(size_t index) const {
  const NodeRef node = evaluate(written(index));
  return need<Vector3Node>(node, fmt::format("value {}", index + 1)).Value;
}
std::string FormCall::text(size_t index) const {
  const NodeRef node = evaluate(written(index));
  return need<StringNode>(node, fmt::format("value {}", index + 1)).Val;
}

ScriptForm::ScriptForm(const char* name) : name(name) { forms().push_back(this); }

void ScriptForm::defineAll(Context& context) {
  for (const ScriptForm* form : forms())
    context.Define(
        form->name, makeNode<FunctionNode>([form](Args args, Context& context, Unit* src_unit, Ability* src_ability) {
          return form->call({args, context, src_unit, src_ability});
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

// The result of a table function such as "Effects".
struct NamedForms {
  std::string function;
  OrderedMap<std::string, NodeRef> forms;
};

class NamedFormsFunction final : public ScriptForm {
public:
  explicit NamedFormsFunction(const char* name) : ScriptForm(name) {}

  NodeRef call(const FormCall& call) const override {
    auto table = std::make_shared<NamedForms>();
    table->function = name;
    for (size_t i = 0; i < call.args.size(); i += 2) {
      const std::string& key = need<StringNode>(call.args[i], fmt::format("a name in {}", name)).Val;
      if (i + 1 == call.args.size())
        throw ScriptFailure(fmt::format("{}: \"{}\" has no form", name, key), call.args[i].get());
      need<ListNode>(call.args[i + 1], fmt::format("{} \"{}\"", name, key));
      if (!table->forms.insert(key, call.args[i + 1]))
        throw ScriptFailure(fmt::format("{}: \"{}\" is defined twice", name, key), call.args[i].get());
    }
    return thingNode(table);
  }
};

}  // namespace

void Definitions::AppendFromRoot(const NodeRef& astNode) {
  const auto table = thingOf<NamedForms>(RT::Evaluate(astNode, RT::Main()));
  if (!table || table->function != function_)
    throw ScriptFailure(
        fmt::format("({} ...) is needed here{}", function_, table ? ", not " + table->function : ""), astNode.get());
  for (const auto& [name, form] : table->forms) forms_.insert(name, form);
}

const NamedFormsFunction kTables[] = {
    NamedFormsFunction("Effects"),
    NamedFormsFunction("Spells"),
    NamedFormsFunction("Behaviors"),
    NamedFormsFunction("Units"),
    NamedFormsFunction("Validators"),
    NamedFormsFunction("Abilities"),
};

}  // namespace Ostra::GameLib::KvUnit
