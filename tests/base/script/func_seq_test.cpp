#include "ScriptTest.h"
#include "script/FuncSeq.h"

namespace Ostra::KvLisp {
namespace {

// Appends its start to `story`, such as "+a". A LongStep also appends its other events: "A" updated, "-A" ended, "!A"
// stopped.
class Step : public IFuncSeqNode {
public:
  Step(std::string& story, char name) : story(story), name(name) { FuncSeqType = KvLisp::FuncSeqType::NonBlock; }
  void Exec(Context&) override { IsExec = true, tell("+"); }
  void Update(Context&) override {}
  std::shared_ptr<IFuncSeqNode> Clone() const override { return std::make_shared<Step>(story, name); }

protected:
  void tell(const char* what) { story += std::string(what) + name + " "; }
  std::string& story;
  char name;
};

class LongStep : public Step, public IFuncSeqBlockNode {
public:
  LongStep(std::string& story, char name, int updates, bool isWait) : Step(story, name), updates_(updates) {
    FuncSeqType = KvLisp::FuncSeqType::Block;
    IsWait = isWait;
  }
  void Exec(Context& context) override { done_ = 0, IsFinish = false, Step::Exec(context); }
  void Update(Context&) override { tell(""), IsFinish = ++done_ == updates_; }
  std::shared_ptr<IFuncSeqNode> Clone() const override {
    return std::make_shared<LongStep>(story, name, updates_, IsWait);
  }
  void Exit() override { IsExec = false, tell("-"); }
  void Stop() override { IsExec = false, tell("!"); }

private:
  int updates_, done_ = 0;
};

class FunctionSequence : public WorldTest {
protected:
  // Makes a sequence from a text with one letter per step. "a": the step ends at once. "B": it takes two updates, and
  // the sequence waits for it. "B:": it takes two updates, but the sequence doesn't wait.
  FuncSeq make(const char* steps) {
    FuncSeq sequence;
    for (const char* step = steps; *step; ++step) {
      if (std::islower(*step))
        sequence.AddFuncSeqNode(std::make_shared<Step>(story, *step));
      else if (*step != ':')
        sequence.AddFuncSeqNode(std::make_shared<LongStep>(story, *step, 2, step[1] != ':'));
    }
    return sequence;
  }
  // Returns the events of each update until the sequence stops. Each update ends with "." if no step is left to start,
  // else with "|".
  std::string play(FuncSeq& sequence) {
    std::string all;
    for (int i = 0; i < 20 && sequence.IsRun(); ++i) {
      story.clear();
      sequence.Update(*context);
      all += story + (sequence.IsSeqEnd() ? "." : "|");
    }
    return all;
  }

  ContextRef context = makeContext();
  std::string story;
};

TEST_F(FunctionSequence, UpdatesRunTheStepsInOrder) {
  const std::pair<const char*, const char*> kCases[] = {
      {"", "."},
      {"abc", "+a +b +c .."},
      {"aBc", "+a +B |B |B -B |+c .."},
      {"aB:c", "+a +B |B +c .B -B .."},
      {"B", "+B |B |B -B .."},
      {"B:", "+B .B .B -B .."},
      {"B:C:", "+B |B +C .B -B C .C -C .."},
  };
  for (const auto& [steps, told] : kCases) {
    FuncSeq sequence = make(steps);
    sequence.Run();
    EXPECT_EQ(play(sequence), told) << steps;
    sequence.Run();
    EXPECT_EQ(play(sequence), told) << steps << " in the second run";
  }
}

TEST_F(FunctionSequence, CallbackRunsBeforeEachStep) {
  FuncSeq sequence = make("aB");
  std::vector<size_t> told;
  sequence.OnBeforeExec = [&](IFuncSeqNode& step) {
    EXPECT_FALSE(step.IsExec);
    told.push_back(sequence.CurNodeIndex());
  };
  sequence.Run();
  play(sequence);
  EXPECT_EQ(told, (std::vector<size_t>{1, 1}))
      << "for a step that doesn't block, the index is already that of the next step";
}

TEST_F(FunctionSequence, StopEndsBlockingSteps) {
  FuncSeq sequence = make("aBC");
  sequence.Run();
  sequence.Update(*context);
  story.clear();
  sequence.Stop();
  EXPECT_EQ(story, "!B !C ");
  EXPECT_FALSE(sequence.IsRun());
  sequence.Run();
  EXPECT_TRUE(play(sequence).starts_with("+a +B |")) << "Run() starts with the first step again";
}

TEST_F(FunctionSequence, RunDuringAWaitRestartsTheSequence) {
  FuncSeq sequence = make("aB");
  sequence.Run();
  sequence.Update(*context);
  sequence.Run();
  EXPECT_TRUE(play(sequence).starts_with("B +a +B |"));
}

TEST_F(FunctionSequence, StepMayStopItsSequence) {
  FuncSeq sequence = make("abc");
  sequence.OnBeforeExec = [&](IFuncSeqNode&) {
    if (story == "+a ") sequence.Stop();
  };
  sequence.Run();
  sequence.Update(*context);
  EXPECT_EQ(story, "+a +b ");
  EXPECT_FALSE(sequence.IsRun());
}

TEST_F(FunctionSequence, NewRunReusesAFinishedCopyOfTheSequence) {
  FuncSeqConcurrent sequence(make("aB"));
  sequence.Run();
  sequence.Update(*context);
  sequence.Run();
  EXPECT_EQ(sequence.FuncSeqPool.size(), 2u);
  story.clear();
  sequence.Update(*context);
  EXPECT_EQ(story, "B +a +B ") << "both copies run independently";
  for (int i = 0; i < 5; ++i) sequence.Update(*context);
  EXPECT_EQ(&sequence.GetSeqFuncInst(), &sequence.FuncSeqPool[0]);
  sequence.Run();
  EXPECT_EQ(sequence.FuncSeqPool.size(), 2u);
}

}  // namespace
}  // namespace Ostra::KvLisp
