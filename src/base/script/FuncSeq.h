#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "script/Context.h"
#include "values/Callback.h"

namespace Ostra::KvLisp {

enum class FuncSeqType {
  Block,    // may take several updates and delay the next step; the node is also an IFuncSeqBlockNode
  NonBlock  // complete when Exec returns
};

// A step in a sequence, such as an effect of a skill.
class IFuncSeqNode {
public:
  virtual ~IFuncSeqNode() = default;

  virtual void Exec(Context& context) = 0;  // starts the step; an override must set IsExec
  virtual void Update(Context& context) = 0;
  virtual std::shared_ptr<IFuncSeqNode> Clone() const = 0;  // returns a copy that hasn't been started

  bool IsExec = false;  // for steps that block; true: the step has been started and hasn't ended
  KvLisp::FuncSeqType FuncSeqType = KvLisp::FuncSeqType::Block;
};

// A second base class for steps that last for some time, such as a long effect of a skill.
class IFuncSeqBlockNode {
public:
  virtual ~IFuncSeqBlockNode() = default;

  virtual void Exit() = 0;  // called after IsFinish was set; an override must reset IsExec
  virtual void Stop() = 0;

  bool IsFinish = false;
  bool IsWait = false;  // true: the next step waits for this one
};

// Runs steps one after another over several updates. Consecutive steps that don't block start together.
class FuncSeq {
public:
  FuncSeq() = default;
  FuncSeq(FuncSeq&&) = default;
  FuncSeq& operator=(FuncSeq&&) = default;

  void AddFuncSeqNode(std::shared_ptr<IFuncSeqNode> step);

  void Run();
  void Update(Context& context);  // once per battle step
  void ReSet();  // stops the sequence and returns to the first step, but doesn't stop steps that have been started
  void Stop();
  FuncSeq Clone() const;  // copies the steps; the copy isn't running and has no OnBeforeExec

  bool IsRun() const { return isRun_; }
  bool IsSeqEnd() const { return isSeqEnd_; }  // the last update left no step to start; started steps may still run
  size_t CurNodeIndex() const { return index_; }
  std::vector<std::shared_ptr<IFuncSeqNode>> FuncNodes() const;

  Callback<IFuncSeqNode&> OnBeforeExec;

private:
  struct Step {
    std::shared_ptr<IFuncSeqNode> node;
    IFuncSeqBlockNode* block = nullptr;  // `node` as a blocking step; null if it can't block
  };

  bool updateStarted(Context& context);
  void startNext(Context& context);
  void start(IFuncSeqNode& node, Context& context);

  std::vector<Step> steps_;
  bool isRun_ = false;
  bool isSeqEnd_ = false;
  bool isBlockNode_ = false;  // the step at index_ is a blocking one and has been started
  size_t index_ = 0;          // index of the next step to start, or of the step that blocks
};

// Runs the same sequence several times at once. Copies that have ended are reused.
class FuncSeqConcurrent {
public:
  explicit FuncSeqConcurrent(FuncSeq funcSeq) : RawFuncSeq(std::move(funcSeq)) {}

  void Run();
  void Update(Context& context);
  FuncSeq& GetSeqFuncInst();  // returns a copy that isn't running

  FuncSeq RawFuncSeq;  // the original of the copies in FuncSeqPool; it never runs itself
  std::deque<FuncSeq> FuncSeqPool;
};

}  // namespace Ostra::KvLisp
