#include "script/Helper.h"

#include "script/RT.h"

namespace Ostra::KvLisp {

namespace {

Context& orMain(Context* context) { return context ? *context : RT::Main(); }

Value evaluateFirstForm(const ASTTree& tree, Context& context, Unit* src_unit, Ability* src_ability) {
  return RT::EvalNode(RT::Evaluate(tree.root(0), context, src_unit, src_ability), context);
}

std::string withDecimalPoint(std::string number) {
  return number.find_first_not_of("-0123456789") == std::string::npos ? number + ".0" : number;
}

}  // namespace

Value Helper::EvalValueFromFile(const std::string& cljPath, Context* context, Unit* src_unit, Ability* src_ability) {
  return evaluateFirstForm(RT::LoadASTTree(cljPath), orMain(context), src_unit, src_ability);
}

Value Helper::EvalValueFromTxt(
    const std::string& fileName, std::string_view txt, Context* context, Unit* src_unit, Ability* src_ability) {
  return evaluateFirstForm(RT::LoadASTTreeFromTxt(fileName, txt), orMain(context), src_unit, src_ability);
}

Value Helper::EvalValueFromAstNode(const NodeRef& astNode) {
  return RT::EvalNode(RT::Evaluate(astNode, RT::Main()), RT::Main());
}

NodeRef Helper::EvalFormString(std::string_view scriptText, Context* context, Unit* src_unit, Ability* src_ability) {
  return RT::Evaluate(ASTTree::ParseString("inline", scriptText).root(0), orMain(context), src_unit, src_ability);
}

std::string Helper::DataToLispString(const Value& data) {
  std::string text;
  switch (data.kind()) {
    case Value::Kind::None: return "nil";
    case Value::Kind::Int32: return data.text();
    case Value::Kind::Float: return withDecimalPoint(floatText(data.as<float>()));
    case Value::Kind::Text: text = data.as<std::string>(); return text.starts_with(':') ? text : '"' + text + '"';
    case Value::Kind::List:
      for (const Value& element : data.as<ValueList>()) text += DataToLispString(element) + ' ';
      return '[' + text + ']';
    default: break;
  }
  if (!data.is<std::shared_ptr<ScriptMap>>()) return {};
  for (const auto& [key, value] : data.held<ScriptMap>())
    text += DataToLispString(key.value()) + ' ' + DataToLispString(value) + " \r\n";
  return "{\r\n" + text + "}\r\n";
}

}  // namespace Ostra::KvLisp
