// The examples of src/base/script/README.md.

#include "ScriptTest.h"
#include "script/CoreFunction.h"

namespace Ostra::KvLisp {
namespace {

class ScriptExamples : public ScriptTest {};

TEST_F(ScriptExamples, ScriptCallsAFunctionOfTheGame) {
  float health = 90;

  RT::InitRuntime();
  RT::Main().Define(
      "Heal", makeNode<FunctionNode>([&](Args args, Context& context, Unit* unit, Ability* ability) -> NodeRef {
        const auto values = CoreFunction::EvalArgs(args, context, unit, ability);
        health += RT::EvalNode_Float(values[0]);
        return {};
      }));

  const ContextRef scope = makeContext(&RT::Main());
  scope->Define("Level", makeNode<IntNode>(4));
  const ASTTree tree = RT::LoadASTTreeFromTxt("Potion", "(Heal (* Level 2.5))");
  RT::EvaluateTree(tree, *scope, nullptr, nullptr);

  EXPECT_EQ(health, 100);
}

TEST_F(ScriptExamples, OptionsAreReadWithDefaults) {
  const Value value = Helper::EvalValueFromTxt("Stun", "{:Duration 1.5 :Camp \"Enemy\"}");
  const auto options = value.as<std::shared_ptr<ScriptMap>>();
  const float duration = Helper::GetMapValue(options, ":Duration", 1.0f);

  EXPECT_EQ(duration, 1.5f);
}

}  // namespace
}  // namespace Ostra::KvLisp
