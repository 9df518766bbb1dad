#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "script/Context.h"
#include "values/Callback.h"

namespace Ostra::KvLisp {

enum class FuncSeqType {
  Block,    // may run over several updates and hold the sequence; is an IFuncSeqBlockNode too
  NonBlock  // complete when Exec returns
};

// One step of a sequence.
class IFuncSeqNode {
public:
  virtual ~IFuncSeqNode() = default;

  virtual void Exec(Context& context) = 0;  // from then on IsExec
  virtual void Update(Context& context) = 0;
  virtual std::shared_ptr<IFuncSeqNode> Clone() const = 0;  // the same definition, not started

  bool IsExec = false;
  KvLisp::FuncSeqType FuncSeqType = KvLisp::FuncSeqType::Block;
};

class IFuncSeqBlockNode {
public:
  virtual ~IFuncSeqBlockNode() = default;

  virtual void Exit() = 0;  // it has finished; no longer IsExec
  virtual void Stop() = 0;

  bool IsFinish = false;
  bool IsWait = false;  // the next step waits for this one
};

// Steps that run one after another, over as many updates as they need. Steps that don't block start together.
class FuncSeq {
public:
  FuncSeq() = default;
  FuncSeq(FuncSeq&&) = default;
  FuncSeq& operator=(FuncSeq&&) = default;

  void AddFuncSeqNode(std::shared_ptr<IFuncSeqNode> step);

  void Run();
  void Update(Context& context);  // once a battle step
  void ReSet();
  void Stop();
  FuncSeq Clone() const;  // with steps of its own, not running and without OnBeforeExec

  bool IsRun() const { return isRun_; }
  bool IsSeqEnd() const { return isSeqEnd_; }  // every step has been started; some may still run
  size_t CurNodeIndex() const { return index_; }
  std::vector<std::shared_ptr<IFuncSeqNode>> FuncNodes() const;

  Callback<IFuncSeqNode&> OnBeforeExec;

private:
  struct Step {
    std::shared_ptr<IFuncSeqNode> node;
    IFuncSeqBlockNode* block = nullptr;  // the same step; none when it can't block
  };

  bool updateStarted(Context& context);
  void startNext(Context& context);
  void start(IFuncSeqNode& node, Context& context);

  std::vector<Step> steps_;
  bool isRun_ = false;
  bool isSeqEnd_ = false;
  bool isBlockNode_ = false;  // the step at the index is a blocking one that has been started
  size_t index_ = 0;          // of the next step to start, or of the one that holds the sequence
};

// The same sequence any number of times at once. Copies that have stopped are used again.
class FuncSeqConcurrent {
public:
  explicit FuncSeqConcurrent(FuncSeq funcSeq) : RawFuncSeq(std::move(funcSeq)) {}

  void Run();
  void Update(Context& context);
  FuncSeq& GetSeqFuncInst();  // one that isn't running

  FuncSeq RawFuncSeq;  // never run itself
  std::deque<FuncSeq> FuncSeqPool;
};

}  // namespace Ostra::KvLisp
