#include "../assets/AssetTest.h"
#include "ScriptTest.h"
#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "script/CoreFunction.h"
#include "script/NameSpace.h"

namespace Ostra::KvLisp {
namespace {

class ScriptEvaluator : public ScriptTest {};

TEST_F(ScriptEvaluator, BuiltInFunctionsReturnTheirResults) {
  const std::pair<const char*, const char*> kCases[] = {
      {"(+ 1 2)", "3"},
      {"(+ 1 2.0)", "3.0"},
      {"(+)", "0"},
      {"(*)", "1"},
      {"(* 2 3 0.5)", "3.0"},
      {"(+ 16777216 1)", "16777216"},  // computed with 32-bit floats
      {"(* 2000000000 2)", "2147483647"},
      {"(- 7 2.5)", "4"},
      {"(- 2.5 1)", "1.5"},
      {"(- 5)", "5"},
      {"(do (def five 5) (- five 2) five)", "5"},
      {"(/ 1 2)", "0.5"},
      {"(< 1 2.5)", "true"},
      {"(< 2 2)", "false"},
      {"[(= 1 1) (= \"a\" \"a\") (= true true) (= 1.0 1.0) (= 1 1.0) (= :a :a) (= nil nil)]",
          "[true true true false false false false]"},
      {"(if true 1 2)", "none"},
      {"(do (if true (def a 1) (def a 2)) (if false (def b 1)) (if false 0 (def c 3)) [a b c])", "[1 none 3]"},
      {"(case 2 1 \"one\" 2 \"two\")", "\"two\""},
      {"(case \"b\" \"a\" 1 \"b\" 2)", "2"},
      {"(case 2.0 2.0 \"x\")", "none"},
      {"(hash-map :a (+ 1 2) :b 1 :a 4)", "{:a 4 :b 1}"},
      {"[(defn f [a] a) (repeat x) (apply x)]", "[nil none none]"},
      {"(vec3+ (vec3 1.0 2.0 3.0) vec3-zero (vec3 1.0 1.0 1.0))", "Vector3((2.0, 3.0, 4.0))"},
      {"(vec3-r (vec3 0.0 0.5 1.0) 90.0)", "Vector3((1.0, 0.5, -0.0))"},
      {"(log \"a\")", "nil"},
  };
  for (const auto& [text, value] : kCases) EXPECT_EQ(shown(text), value) << text;
}

TEST_F(ScriptEvaluator, FunctionsUseTheScopeOfTheirCaller) {
  const std::pair<const char*, const char*> kCases[] = {
      {"((fn [a] a) (+ 1 2))", "(+ 1 2)"},  // arguments are bound without evaluating them
      {"((fn [a] (+ a 1)) 2)", "3"},
      {"((fn [a b] b) 1 2 3)", "2"},
      {"(#(do [% %2 %1]) 7 8)", "[7 8 none]"},
      {"((fn [] (do (def x 5) (#(+ x %) 1))))", "6"},  // free names are looked up in the caller's scope
      {"x", "none"},
      {"(1 2)", "none"},
      {"(unknown)", "none"},
      {"{:a (+ 1 1) :b [x 3]}", "{:a 2 :b [none 3]}"},
      {"'(+ 1 2)", "'(+ 1 2)"},
      {"(do (def + 1) +)", "1"},
      // A function that redefines its own name lives until it returns.
      {"(do (def f (fn [] (def f 1) [f \"still here\"])) (f))", "[1 \"still here\"]"},
  };
  for (const auto& [text, value] : kCases) {
    EXPECT_EQ(shown(text), value) << text;
    RT::Clear();
    RT::InitRuntime();
  }
}

// Each script calls `change`. If the script is a list or a vector, this function lengthens it. Then it releases the
// script and its scope while the script still runs.
TEST_F(ScriptEvaluator, RunningCodeSurvivesTheReleaseOfItsSyntaxTree) {
  for (const char* text : {"(+ (change) 1 x)", "[(change) 1 x]", "{:a (change) :b x}", "(map #(do (change) %) [1 x 3])",
           "(do [(change) (+ x 1)] (+ 1 (change) x))", "((fn [a] (+ (change) a x)) 2)"}) {
    ASTTree tree = ASTTree::ParseString("test", text);
    ContextRef scope = makeContext(&RT::Main());
    scope->Define("x", makeNode<IntNode>(3));
    scope->Define("change", makeNode<FunctionNode>([&](Args, Context& context, Unit*, Ability*) -> NodeRef {
      for (const NodeRef& root : tree.Roots) {
        const auto lengthen = [](std::vector<NodeRef>& nodes) { nodes.resize(nodes.size() + 100, nodes.back()); };
        if (auto* list = as<ListNode>(root)) lengthen(list->nodes);
        if (auto* vector = as<VectorNode>(root)) lengthen(vector->nodes);
      }
      tree.Roots.clear();
      scope = nullptr;
      context.Clear();
      return makeNode<IntNode>(1);
    }));
    Context& held = *scope;
    const NodeRef& form = tree.Roots[0];
    try {
      RT::Evaluate(form, held);
    } catch (const LispError&) {  // some scripts use the variable x after its scope was cleared
    }
    EXPECT_FALSE(scope) << text;
  }
}

TEST_F(ScriptEvaluator, MapFunctionPassesTheUnitAndAbilityToEachCall) {
  auto* const unit = reinterpret_cast<Unit*>(16);
  auto* const ability = reinterpret_cast<Ability*>(32);
  std::string seen;
  RT::Main().Define("see", makeNode<FunctionNode>([&](Args args, Context& context, Unit* u, Ability* a) -> NodeRef {
    EXPECT_EQ(u, unit);
    EXPECT_EQ(a, ability);
    for (const NodeRef& value : CoreFunction::EvalArgs(args, context, u, a)) seen += show(value) + ";";
    return {};
  }));
  const ASTTree tree = ASTTree::ParseString("test", "(map #(see % :x) [1 (+ 1 1) 3])");
  RT::EvaluateTree(tree, unit, ability);
  EXPECT_EQ(seen, "1;:x;2;:x;3;:x;");
}

TEST_F(ScriptEvaluator, InnerScopeHidesOuterBindings) {
  const ContextRef outer = makeContext(), inner = makeContext(outer);
  const NodeRef three = makeNode<IntNode>(3);
  outer->Define("x", three);
  EXPECT_EQ(RT::Evaluate(makeNode<SymbolNode>("x"), *inner), three);
  inner->Define("x", nullptr);
  EXPECT_FALSE(inner->Find("x")) << "the inner null hides the outer value";
  EXPECT_EQ(outer->Find("x"), three);
  const ContextRef copy = inner->Copy();
  inner->Clear();
  EXPECT_EQ(inner->Find("x"), three);
  EXPECT_FALSE(copy->Find("x"));
  copy->Define("x", makeNode<IntNode>(4));
  EXPECT_EQ(inner->Find("x"), three);
}

TEST_F(ScriptEvaluator, ScopesHandleManyNames) {
  // Two outermost scopes define the same names, more than a scope can store without an allocation.
  const ContextRef first = makeContext(), second = makeContext();
  const ContextRef below[] = {makeContext(first), makeContext(second)};
  for (int i = 0; i < 40; ++i) {
    first->Define(fmt::format("n{}", i), makeNode<IntNode>(i));
    second->Define(fmt::format("n{}", i), makeNode<IntNode>(1000 + i));
    if (i % 2) below[0]->Define(fmt::format("n{}", i), makeNode<IntNode>(2000 + i));
  }
  first->Define("n0", makeNode<IntNode>(-1));
  EXPECT_EQ(show(below[0]->Find("n0")), "-1");
  EXPECT_EQ(show(below[0]->Find("n38")), "38");
  EXPECT_EQ(show(below[0]->Find("n39")), "2039");
  EXPECT_EQ(show(below[1]->Find("n39")), "1039");
  first->Clear();
  below[0]->Clear();
  EXPECT_EQ(show(below[0]->Find("n39")), "none");
  EXPECT_EQ(show(below[1]->Find("n38")), "1038");
}

TEST_F(ScriptEvaluator, ScriptErrorsContainTheirPosition) {
  const std::pair<const char*, const char*> kCases[] = {
      {"(+ 1\n  \"a\")", "类型错误!! File:test Line:2 :Col3 :Offset7"},
      {"(vec3 1 0 0)", "类型错误!! File:test Line:1 :Col7 :Offset6"},
      {"(+ 1 (- :a))", "类型错误!! File:test Line:1 :Col9"},
      // A computed value, such as (< 1 2), has no position. So the error contains the position of the call.
      {"(* 2 (< 1 2))", "类型错误!! File:test Line:1 :Col1"},
      {"(if 1 2)", "the condition of if: needs a BoolNode, not a IntNode File:test Line:1 :Col5"},
      {"(def 1 2)", "needs a SymbolNode"},
      {"(fn 1)", "needs a VectorNode"},
      {"(map 1 [2])", "needs a FunctionNode"},
      {"((fn [a b] a) 1)", "Calling a function with 2 parameters: there are 1 arguments File:test Line:1 :Col1"},
      {"(< 1)", "argument 2 is missing File:test"},
      {"(hash-map :a)", "argument 2 is missing"},
      {"(case 1 1)", "argument 3 is missing"},
      {"(do)", "argument 1 is missing"},
      {"(=)", "argument 1 is missing"},
      {"(vec3-r vec3-zero)", "argument 2 is missing"},
  };
  for (const auto& [text, failure] : kCases)
    EXPECT_THAT([&] { run(text); }, testing::ThrowsMessage<LispError>(testing::HasSubstr(failure))) << text;
  EXPECT_EQ(shown("()"), "none");
  EXPECT_TRUE(log.take("list first element must  symbolNode File:test Line:1 :Col1"));
}

TEST_F(ScriptEvaluator, UnknownNodeTypesAreReported) {
  std::string reported;
  *EventHelper::OnException = [&](const std::exception& failure) { reported = failure.what(); };
  EXPECT_FALSE(RT::Evaluate(makeNode<CommentNode>("; a"), RT::Main()));
  EXPECT_EQ(reported, "未处理的类型:CommentNode");
}

TEST_F(ScriptEvaluator, EndlessScriptsFail) {
  for (const char* text : {
           "(def f (fn [] (f))) (f)",
           "(def f #(do [{:a (f)}])) (f)",
           "(def f (fn [] (do (f) (f)))) (f)",
           "(def n [1 2 3 4 5 6 7 8 9 10])"
           "(def f (fn [x] (map g n))) (def g (fn [x] (map h n))) (def h (fn [x] (map i n)))"
           "(def i (fn [x] (map j n))) (def j (fn [x] (map k n))) (def k (fn [x] (+ x 1))) (map f n)",
       })
    EXPECT_THROW(run(text), LispError) << text;
  EXPECT_EQ(shown("(+ 1 1)"), "2") << "a failed script must not affect the next one";
}

TEST_F(ScriptEvaluator, ValueThatExpandsExponentiallyIsRefused) {
  run("(def x 1)");
  for (int i = 0; i < 40; ++i) run("(def x [x x x x])");
  EXPECT_THROW(RT::EvalNode(run("x"), RT::Main()), LispError);
}

TEST_F(ScriptEvaluator, ValueNestedAMillionDeepIsRefused) {
  const ASTTree step = ASTTree::ParseString("test", "(def x [x])");
  for (int i = 0; i < 1'000'000; ++i) RT::EvaluateTree(step);
  EXPECT_THROW(RT::EvalNode(RT::Main().Find("x"), RT::Main()), LispError);
  RT::Main().Define("x", nullptr);
}

TEST_F(ScriptEvaluator, ScriptValuesConvertToClientValues) {
  const Value value = Helper::EvalValueFromTxt("test", "{:a 1 :b \"x\" \"c\" [1.5 nil true] 1 'q 1.0 2}");
  const auto map = value.as<std::shared_ptr<ScriptMap>>();
  EXPECT_EQ(*map->find(":a"), Value(1));
  EXPECT_EQ(*map->find(":b"), Value("x"));
  EXPECT_EQ(*map->find("c"), Value(ValueList{1.5f, nullptr, true}));
  EXPECT_EQ(show(as<QuoteNode>(asNode(*map->find(ScriptMapKey(Value(1)))))->Node), "q");
  EXPECT_EQ(*map->find(ScriptMapKey(Value(1.0f))), Value(2)) << "1.0 and 1 are different keys";
  EXPECT_TRUE(RT::EvalNode(run("((fn [a] a) (+ 1))"), RT::Main()).is<std::shared_ptr<ScriptList>>());
  EXPECT_EQ(Helper::EvalValueFromAstNode(ASTTree::ParseString("inline", "(+ 1 2)").root(0)), Value(3));
}

TEST_F(ScriptEvaluator, ParameterWithTheNameOfItsArgumentHasTheCallersValue) {
  RT::Main().Define("Unit", makeNode<ObjectNode>("Guan Yu"));
  std::vector<Value> seen;
  RT::Main().Define("see", makeNode<FunctionNode>([&](Args args, Context& context, Unit*, Ability*) -> NodeRef {
    seen.push_back(RT::EvalNode(args[0], context));
    return {};
  }));
  run("((fn [Unit] (see Unit)) Unit)");
  run("((fn [Unit] ((fn [Unit] (see Unit)) Unit)) Unit)");
  run("((fn [Nobody] (see Nobody)) Nobody)");
  EXPECT_EQ(seen, (std::vector<Value>{"Guan Yu", "Guan Yu", nullptr}));
  EXPECT_THROW(run("((fn [a b] (see a)) b a)"), LispError) << "the parameters refer to each other";
  EXPECT_THROW(run("((fn [a] (see a)) [a])"), LispError);
}

TEST_F(ScriptEvaluator, TypedReadsRequireTheExactType) {
  const NodeRef one = makeNode<IntNode>(1), half = makeNode<FloatNode>(0.5f);
  EXPECT_EQ(RT::EvalNode_Int(one), 1);
  EXPECT_EQ(RT::EvalNode_IntOrFloat(one), 1.0f);
  EXPECT_EQ(RT::EvalNode_IntOrFloat(half), 0.5f);
  EXPECT_THROW(RT::EvalNode_Float(one), LispError);
  EXPECT_THROW(RT::EvalNode_Int(half), LispError);
  EXPECT_THROW(RT::EvalNode_Bool(nullptr), LispError);
  EXPECT_THROW(RT::EvalNode_Vector3(one), LispError);
}

TEST_F(ScriptEvaluator, MacroRewritesANodeBeforeItsChildren) {
  // The macro replaces (twice x) by (+ x x), also in maps and in quoted expressions.
  std::vector<std::string> seen;
  RT::DefineMacro([&](ASTNode& node, ASTNode* parent) {
    auto* list = as<ListNode>(&node);
    if (!list || list->nodes.size() != 2 || show(list->nodes[0]) != "twice") return;
    EXPECT_EQ(parent == nullptr, seen.empty());
    const NodeRef operand = list->nodes[1];
    list->nodes = {makeNode<SymbolNode>("+"), operand, operand};
    seen.push_back(show(&node));
  });
  const ASTTree tree = RT::LoadASTTreeFromTxt("test", "(twice (twice 1)) {:a (twice 2)} '[(twice 3)]");
  EXPECT_EQ(show(tree.Roots[0]), "(+ (+ 1 1) (+ 1 1))");
  EXPECT_EQ(show(tree.Roots[1]), "{:a (+ 2 2)}");
  EXPECT_EQ(show(tree.Roots[2]), "'[(+ 3 3)]");
  EXPECT_EQ(seen[0], "(+ (twice 1) (twice 1))");
  EXPECT_EQ(show(ASTTree::ParseString("test", "(twice 1)").Roots[0]), "(twice 1)") << "ParseString applies no macros";
  RT::Clear();
  EXPECT_EQ(show(RT::LoadASTTreeFromTxt("test", "(twice 1)").Roots[0]), "(twice 1)");
}

TEST_F(ScriptEvaluator, RandomArrayUsesTheRecordedRandomNumbers) {
  auto* const unit = reinterpret_cast<Unit*>(16);
  float draw = 0;
  int draws = 0;
  hooks().recordId = [](const Unit&) { return 42; };
  hooks().recordedRandom = [&](int64_t id, const std::string& tag) {
    EXPECT_EQ(id, 42);
    EXPECT_EQ(tag, "Function._random_array");
    ++draws;
    return draw;
  };
  const auto choose = [&](const char* text) {
    return show(RT::Evaluate(ASTTree::ParseString("test", text).Roots[0], RT::Main(), unit));
  };
  const std::pair<float, const char*> kCases[] = {{0, "1"}, {0.3f, "1"}, {0.5f, "2"}, {0.99f, "3"}, {1, "3"}};
  for (const auto& [drawn, chosen] : kCases) {
    draw = drawn;
    EXPECT_EQ(choose("(random-array [1 (+ 1 1) 3])"), chosen) << drawn;
  }
  EXPECT_EQ(choose("(random-array [])"), "none");
  EXPECT_EQ(draws, 6);
  hooks().recordId = [](const Unit&) { return std::nullopt; };
  EXPECT_THROW(choose("(random-array [1])"), LispError);
  EXPECT_THROW(run("(random-array [1])"), LispError);
}

// As in a battle, effects refer to scopes, and scopes refer to effects.
struct Effect {
  ContextRef scope;
  NodeRef form;
};

TEST_F(ScriptEvaluator, ClearReleasesObjectsThatReferToTheirScope) {
  std::vector<std::weak_ptr<Effect>> effects;
  RT::Main().Define("Effect", makeNode<FunctionNode>([&](Args args, Context& context, Unit*, Ability*) -> NodeRef {
    const auto effect = std::make_shared<Effect>(Effect{makeContext(&context), args[0]});
    effect->scope->Define("This", makeNode<ObjectNode>(effect));
    effects.push_back(effect);
    return makeNode<ObjectNode>(effect);
  }));
  for (int unit = 0; unit < 100; ++unit) run("(def last (Effect {:Next last :Inner (Effect [last])}))");
  EXPECT_EQ(effects.size(), 100u);
  EXPECT_FALSE(effects[0].expired());
  RT::Clear();
  for (const auto& effect : effects) EXPECT_TRUE(effect.expired());
  EXPECT_EQ(ScriptNodePool::inUse(), 0u);
  RT::InitRuntime();
  EXPECT_EQ(shown("[(+ 1 2) last]"), "[3 none]");
}

class ScriptFiles : public AssetTest {};

TEST_F(ScriptFiles, MissingScriptFileIsNamedInTheError) {
  RT::InitRuntime();
  pack("gameassets/txtdata/hero", {{"Hero.txt", "{:Speed 2.5} (unknown"}});
  const Value hero = Helper::EvalValueFromFile("Hero");
  EXPECT_TRUE(log.take("unexpected token File:Hero"));
  EXPECT_EQ(Helper::GetMapValue(hero.as<std::shared_ptr<ScriptMap>>(), ":Speed", 1.0f), 2.5f);
  EXPECT_THAT([] { Helper::EvalValueFromFile("Nobody"); }, testing::ThrowsMessage<Error>(testing::HasSubstr("Nobody")));
  EXPECT_TRUE(log.take("obody")) << "the asset cache also logs the missing file";
  EXPECT_THROW(Helper::EvalValueFromTxt("Empty", " ; nothing"), Error);
}

enum class Side { Left, Right };

TEST_F(ScriptEvaluator, OptionOfAWrongTypeIsLoggedAndTakesTheDefault) {
  const auto map = Helper::EvalValueFromTxt("test", "{:Duration 3 :Number 2 :Side 1 :Name \"a\" :None nil :On true}")
                       .as<std::shared_ptr<ScriptMap>>();
  EXPECT_EQ(Helper::GetMapValue(map, ":Duration", 1.5f), 1.5f);
  EXPECT_TRUE(log.take(":Duration"));
  EXPECT_EQ(Helper::GetMapValue(map, ":Number", 7), 2);
  EXPECT_EQ(Helper::GetMapValue(map, ":Widget", 7), 7);
  EXPECT_EQ(Helper::GetMapValue(map, ":None", 7), 7);
  EXPECT_EQ(Helper::GetMapValue(map, ":Side", Side::Left), Side::Right);
  EXPECT_EQ(Helper::GetMapValue(map, ":Name", std::string()), "a");
  EXPECT_TRUE(Helper::GetMapValue(map, ":On", false));
  EXPECT_EQ(Helper::GetMapValue<int>(nullptr, ":On", 7), 7);
}

struct Harm {
  int32_t power = 0;
};
struct NamedRecord {
  std::string name;
};
struct Burn : NamedRecord, Harm {};
const MemberTable<Harm> kHarm = Members<&Harm::power>{};
const MemberTable<Burn, Harm> kBurn = {};

TEST_F(ScriptEvaluator, OptionOfABaseClassAcceptsAnObjectOfADerivedClass) {
  const auto burn = std::make_shared<Burn>();
  burn->power = 7;
  RT::Main().Define("Burn", makeNode<ObjectNode>(burn));
  const auto map = Helper::EvalValueFromTxt("test", "{:Effect Burn}").as<std::shared_ptr<ScriptMap>>();
  const std::shared_ptr<Harm> harm = Helper::GetMapValue<std::shared_ptr<Harm>>(map, ":Effect", nullptr);
  ASSERT_TRUE(harm);
  EXPECT_EQ(harm->power, 7);
  EXPECT_EQ(Helper::GetMapValue<std::shared_ptr<Burn>>(map, ":Effect", nullptr), burn);
  EXPECT_FALSE(Helper::GetMapValue<std::shared_ptr<NamedRecord>>(map, ":Effect", nullptr));
  EXPECT_TRUE(log.take(":Effect"));
}

TEST_F(ScriptEvaluator, WrittenValuesAreReadBackUnchanged) {
  const std::pair<Value, const char*> kCases[] = {{nullptr, "nil"}, {3, "3"}, {3.0f, "3.0"}, {1.5f, "1.5"},
      {-2e10f, "-20000000000.0"}, {"abc", "\"abc\""}, {":abc", ":abc"}, {true, ""}, {ValueList{1, "a"}, "[1 \"a\" ]"}};
  for (const auto& [value, text] : kCases) EXPECT_EQ(Helper::DataToLispString(value), text);
  const Value map = Helper::EvalValueFromTxt("test", "{:a [1 2.5 \"x\"] :b {:c 0.00001 :d nil}}");
  const std::string text = Helper::DataToLispString(map);
  EXPECT_EQ(text, "{\r\n:a [1 2.5 \"x\" ] \r\n:b {\r\n:c 0.00001 \r\n:d nil \r\n}\r\n \r\n}\r\n");
  EXPECT_EQ(Helper::DataToLispString(Helper::EvalValueFromTxt("again", text)), text);
}

TEST_F(ScriptEvaluator, EngineNamespaceReadsWhetherAnObjectIsActive) {
  const NSOstraEngine engine;
  Context& scope = *engine.ostraNameSpace.NameSpaceContext;
  const Ref<Object> object = make(R"({"name": "Gate"})");
  scope.Define("gate", makeNode<ObjectNode>(Value(Handle(object))));
  EXPECT_EQ(show(run("(g-get-attr gate)", scope)), "true");
  object->setActive(false);
  EXPECT_EQ(show(run("[(g-get-attr gate) (g-set-attr gate)]", scope)), "[false none]");
  EXPECT_EQ(shown("(g-get-attr 1)"), "none") << "the main scope doesn't know the function";
}

}  // namespace
}  // namespace Ostra::KvLisp
