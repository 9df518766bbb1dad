#include "../FieldTest.h"
#include "core/Stopwatch.h"
#include "fighters/Health.h"
#include "fighters/Movement.h"
#include "fighters/Targeting.h"
#include "script/LispError.h"

namespace Ostra::GameBattle {

Global<std::string> told;

// A leaf for tests. When it starts, it appends `word` to the text `told`. When it ends, it appends a dot.
struct Says : BehaviorTreeTask {
  std::string word;
  int32_t answer = 1;  // 0: the leaf fails; 1: it succeeds; 2: it keeps running until `isEnough` is true
  static inline bool isEnough = false;

  void OnStart(Fighter&) const override { *told += word; }
  TaskStatus OnUpdate(Fighter&) const override {
    if (answer == 2 && !isEnough) return TaskStatus::Running;
    return answer ? TaskStatus::Success : TaskStatus::Failure;
  }
  void OnEnd(Fighter&) const override { *told += '.'; }
};
const MemberTable<Says, BehaviorTreeTask> kSays = {{"word", &Says::word}, {"answer", &Says::answer}};

Global<std::vector<const Fighter*>> asked;

struct IsCounted : BehaviorTreeTask {
  TaskStatus OnUpdate(Fighter& fighter) const override {
    asked->push_back(&fighter);
    return TaskStatus::Running;
  }
};
const MemberTable<IsCounted, BehaviorTreeTask> kIsCounted = {};

namespace {

class BehaviorTreeTest : public FieldTest {
protected:
  const Ref<Fighter> fighter = put(Camp::Self, 0);
  const Ref<FighterAI> ai = fighter->component<FighterAI>();

  void think(const std::string& tree) {
    AIManager::Instance().Read("Test", fmt::format("(BehaviorTrees 0 {})", tree));
    ai->tree = AIManager::Instance().GetAIBehavior(0);
    ai->Think();
  }
};

TEST_F(BehaviorTreeTest, WalkToTheTargetEndsInRangeOrWhenTheTargetDies) {
  const Ref<Fighter> first = put(Camp::Enemy, 12), second = put(Camp::Enemy, 12);
  for (const Ref<Fighter>& enemy : {first, second}) enemy->component<FighterAI>()->StartAI(false);
  for (const bool isStruckDown : {false, true}) {
    const Ref<Fighter> enemy = isStruckDown ? second : first;
    fighter->transform().setPosition(vec3(0));
    fighter->targets->SetTarget(enemy, true);
    told->clear();
    think("(All OutCityMove (Says :word \"a\"))");
    steps(30);
    EXPECT_EQ(*told, "") << "the fighter is still walking";
    if (isStruckDown) enemy->Kill();
    steps(isStruckDown ? 10 : 200);
    EXPECT_TRUE(told->starts_with("a.")) << isStruckDown;
    if (!isStruckDown) EXPECT_TRUE(fighter->targets->IsInAttackRange());
    enemy->Kill();
    steps(1);
  }
}

TEST_F(BehaviorTreeTest, BranchesRunFromLeftToRight) {
  const std::string a = "(Says :word \"a\")", no = "(Says :word \"n\" :answer 0)", b = "(Says :word \"b\")";
  struct Case {
    std::string tree, told;
  };
  for (const auto& [tree, expected] : {
           Case{fmt::format("(All {} {} {})", a, no, b), "a.n."},
           Case{fmt::format("(First {} {} {})", no, a, b), "n.a."},
           Case{fmt::format("(First (All {} {}) {} {})", a, no, b, a), "a.n.b."},
           Case{fmt::format("(All (First {} {}) {})", no, a, b), "n.a.b."},
           Case{fmt::format("(All ; a remark\n {} (All {} {}) {})", a, b, no, b), "a.b.n."},
       }) {
    told->clear();
    think(tree);
    EXPECT_EQ(*told, expected) << tree;
  }
}

TEST_F(BehaviorTreeTest, CallsOfALeafAreCountedByItsName) {
  think("(All (Says :word \"a\") (Says :word \"b\"))");
  const auto counters = TestFunction::TestFunctions();
  const auto says = std::ranges::find(counters, "Says", &TestFunction::FuncName);
  ASSERT_NE(says, counters.end());
  EXPECT_EQ((*says)->CallTimes, 4);  // two leaves, each of which was started and updated once
  EXPECT_FALSE((*says)->Sw.IsRunning());
}

TEST_F(BehaviorTreeTest, RunningLeafContinuesAndTheTreeRestartsAfterIt) {
  think("(All (Says :word \"a\") (Says :word \"w\" :answer 2) (Says :word \"b\"))");
  ai->Think();
  EXPECT_EQ(*told, "a.w");
  Says::isEnough = true;
  ai->Think();
  Says::isEnough = false;
  EXPECT_EQ(*told, "a.w.b.a.w.b.");
}

TEST_F(BehaviorTreeTest, WhileChecksItsConditionInEachUpdate) {
  think(
      "(First (While IsDead (Says :word \"d\")) (While IsAttackRange (Says :word \"w\" :answer 2)) (Says :word "
      "\"o\"))");
  EXPECT_EQ(*told, "o.");
  const Ref<Fighter> enemy = put(Camp::Enemy, 1);
  fighter->Target = enemy;
  ai->Think();
  ai->Think();
  EXPECT_EQ(*told, "o.w");
  enemy->transform().setPosition({50, 0, 0});
  ai->Think();
  EXPECT_TRUE(told->starts_with("o.w.o.")) << *told;
}

TEST_F(BehaviorTreeTest, DeathEndsTheRunningActionAndHappensOnce) {
  think("(First (All IsDead DieAction) (Says :word \"w\" :answer 2))");
  int fallen = 0;
  battleUnits().onDied += [&](Fighter&) { ++fallen; };
  fighter->Kill();
  steps(90);
  EXPECT_EQ(*told, "w.");
  EXPECT_EQ(fallen, 1);
}

TEST_F(BehaviorTreeTest, ErrorsNameTheFileAndTheMistake) {
  struct Case {
    const char *tree, *fault;
  };
  for (const auto& [tree, fault] : {
           Case{"(First\n  (All IsDed DieAction))", "No leaf is called IsDed"},
           Case{"(All (WaitRandomTime :length 1))", "no field 'length'"},
           Case{"(All (WaitRandomTime 1))", "only fields"},
           Case{"(First)", "needs branches"},
           Case{"(\"First\" IsDead)", "begins with"},
           Case{"(All ())", "empty list"},
           Case{"IsDead 0 IsDead", "the id 0"},
       })
    try {
      think(tree);
      ADD_FAILURE() << tree;
    } catch (const KvLisp::LispError& failure) {
      EXPECT_NE(std::string(failure.what()).find(fault), std::string::npos) << failure.what();
      EXPECT_NE(std::string(failure.what()).find("File:Test"), std::string::npos) << failure.what();
    }
}

// If fighters leave the battle, the AI of the other fighters must not be delayed.
TEST_F(FieldTest, EachStepRunsATenthOfTheAIs) {
  AIManager::Instance().Read("Test", "(BehaviorTrees 0 IsCounted)");
  std::vector<Ref<Fighter>> all;
  for (int i = 0; i < 42; ++i) {
    all.push_back(put(Camp::Self, static_cast<float>(3 * i)));
    all.back()->component<FighterAI>()->tree = AIManager::Instance().GetAIBehavior(0);
  }
  for (const size_t expected : {5u, 5u, 5u}) {
    asked->clear();
    steps(1);
    EXPECT_EQ(asked->size(), expected);
  }
  scene.RemoveUnit(all[3]);  // the AI of this fighter has already run in the current cycle
  scene.RemoveUnit(all[40]);
  asked->clear();
  steps(10);
  EXPECT_EQ(asked->size(), 40u);
  EXPECT_EQ(std::set<const Fighter*>(asked->begin(), asked->end()).size(), 40u);
}

TEST_F(BehaviorTreeTest, ExampleInTheReadmeIsValid) {
  const std::string readme = readFile("src/battle/ai/README.md").value();
  const size_t begin = readme.find("```") + 3;
  AIManager::Instance().Read(
      "README", fmt::format("(BehaviorTrees {})", readme.substr(begin, readme.find("```", begin) - begin)));
}

TEST_F(BehaviorTreeTest, UnknownAIIdUsesTheFirstTree) {
  AIManager& trees = AIManager::Instance();
  EXPECT_EQ(trees.GetAIBehavior(-1), trees.GetAIBehavior(0));
  EXPECT_EQ(trees.GetAIBehavior(4711), trees.GetAIBehavior(0));
  EXPECT_NE(trees.GetAIBehavior(kSoldier), trees.GetAIBehavior(0));
}

}  // namespace
}  // namespace Ostra::GameBattle
