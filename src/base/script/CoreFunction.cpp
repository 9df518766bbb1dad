#include "script/CoreFunction.h"

#include "core/Hooks.h"
#include "core/LogConsole.h"
#include "script/LispError.h"
#include "script/RT.h"

namespace Ostra::KvLisp {

namespace {

struct Number {
  explicit Number(ASTNode* node) {
    if (node && node->NodeType == ASTNodeType::FloatNode)
      isFloat = true, value = static_cast<FloatNode*>(node)->Value;
    else if (node && node->NodeType == ASTNodeType::IntNode)
      value = static_cast<float>(static_cast<IntNode*>(node)->Value);
    else
      throwWrongType(node);
  }
  bool isFloat = false;
  float value;
};

[[noreturn]] void throwMissing(size_t index) {
  throw LispError(fmt::format("Calling a function: argument {} is missing", index + 1));
}

// A call of a built-in function. Arguments are only evaluated when the function asks for them.
struct Call {
  const NodeRef& form(size_t index) const {
    if (index >= args.size()) throwMissing(index);
    return args[index];
  }
  NodeRef value(size_t index) const { return RT::Evaluate(form(index), context, src_unit, src_ability); }
  // Returns an argument as a number. For speed, it reads literals and variables without a reference to their nodes.
  Number number(size_t index) const {
    const NodeRef& written = form(index);
    if (as<ListNode>(written)) return Number(value(index).get());
    const auto* name = as<SymbolNode>(written);
    if (!name) return Number(written.get());
    const Context::ValueWithScope found = context.findWithScope(name->Val);
    if (!found.scope) throw LispError(fmt::format("类型错误!! There is no {}", name->Val.text()), name);
    return Number(found.node);
  }
  CoreFunction::Values values() const { return CoreFunction::EvalArgs(args, context, src_unit, src_ability); }

  Args args;
  Context& context;
  Unit* src_unit;
  Ability* src_ability;
};

NodeRef Log(const Call& call) {
  const NodeRef value = call.value(0);
  if (const auto* text = as<StringNode>(value))
    EditorLog::Log(text->Val.text());
  else if (const auto* truth = as<BoolNode>(value))
    EditorLog::Log(truth->Val);
  else if (const auto* whole = as<IntNode>(value))
    EditorLog::Log(whole->Value);
  else if (const auto* number = as<FloatNode>(value))
    EditorLog::Log(number->Value);
  return makeNode<NilNode>();
}

// Adds or multiplies numbers as 32-bit floats. The result is a float if one of the arguments is a float, else an
// integer.
template <class Step>
NodeRef combineNumbers(const Call& call, float result, Step step) {
  bool isFloat = false;
  for (size_t i = 0; i < call.args.size(); ++i) {
    const Number number = call.number(i);
    isFloat |= number.isFloat;
    result = step(result, number.value);
  }
  return isFloat ? NodeRef(makeNode<FloatNode>(result)) : makeNode<IntNode>(toInt(result));
}

NodeRef Add(const Call& call) { return combineNumbers(call, 0, std::plus<float>()); }
NodeRef Multiply(const Call& call) { return combineNumbers(call, 1, std::multiplies<float>()); }

// Subtracts all other arguments from the first one. The result is an integer or a float, like the first argument.
NodeRef Subtract(const Call& call) {
  const NodeRef first = call.value(0);
  const auto [isFloat, value] = Number(first.get());
  if (call.args.size() == 1) return first->CopyNode();
  float rest = value;
  for (size_t i = 1; i < call.args.size(); ++i) rest -= call.number(i).value;
  return isFloat ? NodeRef(makeNode<FloatNode>(rest)) : makeNode<IntNode>(toInt(rest));
}

NodeRef Divide(const Call& call) {
  const float dividend = call.number(0).value;
  return makeNode<FloatNode>(dividend / call.number(1).value);
}

NodeRef Less(const Call& call) {
  const float smaller = call.number(0).value;
  return makeNode<BoolNode>(smaller < call.number(1).value);
}

NodeRef Do(const Call& call) {
  const size_t last = std::max<size_t>(call.args.size(), 1) - 1;
  for (size_t i = 0; i < last; ++i) RT::Run(call.args[i], call.context, call.src_unit, call.src_ability);
  return call.value(last);
}

// Evaluates one of two branches, but doesn't return its value.
NodeRef If(const Call& call) {
  if (need<BoolNode>(call.value(0), "the condition of if").Val)
    call.value(1);
  else if (call.args.size() == 3)
    call.value(2);
  return {};
}

// Only integers, booleans, texts and objects can be equal. Any other value, such as a float or a keyword, isn't even
// equal to itself.
NodeRef Equal(const Call& call) {
  const auto values = call.values();
  const NodeRef &a = values.size() > 0 ? values[0] : call.form(0), &b = values.size() > 1 ? values[1] : call.form(1);
  const auto same = [&]<class N>(
                        auto N::*value) { return as<N>(a) && as<N>(b) && as<N>(a)->*value == as<N>(b)->*value; };
  return makeNode<BoolNode>(
      same(&IntNode::Value) || same(&ObjectNode::Val) || same(&BoolNode::Val) || same(&StringNode::Val));
}

NodeRef Def(const Call& call) {
  const Name name = need<SymbolNode>(call.form(0), "the name for def").Val;
  call.context.Define(name, call.value(1));
  return {};
}

NodeRef HasNoEffect(const Call&) { return {}; }  // for functions that scripts may call, but that have no effect
NodeRef ReturnNil(const Call&) { return makeNode<NilNode>(); }

// Implements (fn [a b] ...). The vector of parameters stays in the function's body, where it has no effect.
NodeRef Fn(const Call& call) {
  need<VectorNode>(call.form(0), "the parameters of fn");
  std::vector<NodeRef> body{makeNode<SymbolNode>("do")};
  body.insert(body.end(), call.args.begin(), call.args.end());
  return makeNode<FunctionNode>(makeNode<ListNode>(std::move(body)), as<VectorNode>(call.form(0)));
}

NodeRef HashMap(const Call& call) {
  auto map = makeNode<MapNode>();
  for (size_t i = 0; i < call.args.size(); i += 2) map->Values[call.form(i)] = call.form(i + 1);
  return map;
}

NodeRef Map(const Call& call) {
  const NodeRef function = call.value(0), elements = call.value(1);
  for (size_t i = 2; i < call.args.size(); ++i) call.value(i);
  auto& each = need<FunctionNode>(function, "the function of map");
  // A copy, because the function may change the vector.
  const std::vector<NodeRef> nodes = need<VectorNode>(elements, "the elements of map").nodes;
  for (const NodeRef& element : nodes) each.Exec({&element, 1}, call.context, call.src_unit, call.src_ability);
  return {};
}

bool isCase(const NodeRef& subject, const NodeRef& key) {
  if (const auto* a = as<StringNode>(subject), *b = as<StringNode>(key); a && b) return a->Val == b->Val;
  const auto *a = as<IntNode>(subject), *b = as<IntNode>(key);
  return a && b && static_cast<float>(a->Value) == static_cast<float>(b->Value);
}

NodeRef Case(const Call& call) {
  const NodeRef subject = call.value(0);
  for (size_t i = 1; i < call.args.size(); i += 2)
    if (isCase(subject, call.value(i))) return call.value(i + 1);
  return {};
}

NodeRef Vec3(const Call& call) {
  const auto values = call.values();
  call.form(2);
  return makeNode<Vector3Node>(
      vec3(RT::EvalNode_Float(values[0]), RT::EvalNode_Float(values[1]), RT::EvalNode_Float(values[2])));
}

NodeRef Vec3Add(const Call& call) {
  vec3 sum(0);
  for (const NodeRef& value : call.values()) sum += RT::EvalNode_Vector3(value);
  return makeNode<Vector3Node>(sum);
}

// Rotates about the vertical axis. A positive angle rotates +z towards +x.
NodeRef Vec3Rotate(const Call& call) {
  const auto values = call.values();
  call.form(1);
  const vec3 v = RT::EvalNode_Vector3(values[0]);
  const float angle = glm::radians(RT::EvalNode_Float(values[1]));
  const float sine = std::sin(angle), cosine = std::cos(angle);
  return makeNode<Vector3Node>(vec3(v.x * cosine + v.z * sine, v.y, v.z * cosine - v.x * sine));
}

// Uses one recorded random number per call, so that a replay makes the same choice.
NodeRef RandomArray(const Call& call) {
  const auto values = call.values();
  call.form(0);
  const auto& choices = need<VectorNode>(values[0], "the choices of random-array").nodes;
  const auto recordId = call.src_unit ? hooks().recordId(*call.src_unit) : std::nullopt;
  if (!recordId) throw LispError("random-array: the acting unit isn't a battle object");
  const double draw = hooks().recordedRandom(*recordId, "Function._random_array");
  if (choices.empty()) return {};
  const auto count = static_cast<int>(choices.size());
  return choices[static_cast<size_t>(std::clamp(toInt(draw * count), 0, count - 1))];
}

template <NodeRef (*Function)(const Call&)>
NodeRef native(Args args, Context& context, Unit* src_unit, Ability* src_ability) {
  return Function({args, context, src_unit, src_ability});
}

struct BuiltInFunction {
  const char* name;
  FunctionNode::Plain* function;
};

constexpr BuiltInFunction kBuiltIns[] = {
    {"log", native<Log>},
    {"+", native<Add>},
    {"-", native<Subtract>},
    {"*", native<Multiply>},
    {"/", native<Divide>},
    {"<", native<Less>},
    {"do", native<Do>},
    {"if", native<If>},
    {"=", native<Equal>},
    {"def", native<Def>},
    {"repeat", native<HasNoEffect>},
    {"fn", native<Fn>},
    {"defn", native<ReturnNil>},
    {"hash-map", native<HashMap>},
    {"map", native<Map>},
    {"apply", native<HasNoEffect>},
    {"case", native<Case>},
    {"vec3", native<Vec3>},
    {"vec3+", native<Vec3Add>},
    {"vec3-r", native<Vec3Rotate>},
    {"random-array", native<RandomArray>},
};

}  // namespace

void CoreFunction::SetCoreFunction(Context& context) {
  for (const auto& [name, function] : kBuiltIns) context.Define(name, makeNode<FunctionNode>(function));
  context.Define("vec3-zero", makeNode<Vector3Node>());
}

CoreFunction::Values CoreFunction::EvalArgs(Args args, Context& context, Unit* src_unit, Ability* src_ability) {
  Values values;
  values.reserve(args.size());
  for (const NodeRef& form : args) values.push_back(RT::Evaluate(form, context, src_unit, src_ability));
  return values;
}

}  // namespace Ostra::KvLisp
