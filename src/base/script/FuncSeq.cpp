#include "script/FuncSeq.h"

#include "values/Error.h"

namespace Ostra::KvLisp {

void FuncSeq::AddFuncSeqNode(std::shared_ptr<IFuncSeqNode> step) {
  auto* block = dynamic_cast<IFuncSeqBlockNode*>(step.get());
  if (!block && step->FuncSeqType == FuncSeqType::Block)
    throw Error("A blocking step of a sequence must be an IFuncSeqBlockNode");
  steps_.push_back({std::move(step), block});
}

std::vector<std::shared_ptr<IFuncSeqNode>> FuncSeq::FuncNodes() const {
  std::vector<std::shared_ptr<IFuncSeqNode>> nodes;
  for (const Step& step : steps_) nodes.push_back(step.node);
  return nodes;
}

void FuncSeq::Run() {
  index_ = 0;
  isRun_ = true;
  isSeqEnd_ = false;
}

void FuncSeq::Update(Context& context) {
  if (!isRun_ || steps_.empty()) {
    isRun_ = false;
    isSeqEnd_ = true;
    return;
  }
  const bool isAnyAtWork = updateStarted(context);
  if (!isSeqEnd_)
    startNext(context);
  else if (!isAnyAtWork)
    isRun_ = false;
}

bool FuncSeq::updateStarted(Context& context) {
  bool isAnyAtWork = false;
  for (size_t i = 0; i < steps_.size(); ++i) {
    if (const auto& node = steps_[i].node; node->FuncSeqType != FuncSeqType::Block || !node->IsExec) continue;
    const auto [node, block] = steps_[i];  // copied, in case the step changes its own sequence
    node->Update(context);
    isAnyAtWork = true;
    if (block->IsFinish) block->Exit();
  }
  return isAnyAtWork;
}

void FuncSeq::startNext(Context& context) {
  while (isRun_ && index_ < steps_.size()) {  // a step may stop the sequence
    const auto [node, block] = steps_[index_];
    if (node->FuncSeqType == FuncSeqType::NonBlock) {
      ++index_;
      isBlockNode_ = false;  // may still be set if the sequence was restarted during a wait
      start(*node, context);
      isSeqEnd_ = isRun_ && index_ >= steps_.size();
      continue;
    }
    if (!std::exchange(isBlockNode_, true)) start(*node, context);
    // After a blocking step, the next one starts with the next update at the earliest.
    if (!isRun_ || (block->IsWait && !block->IsFinish)) return;
    isBlockNode_ = false;
    isSeqEnd_ = ++index_ >= steps_.size();
    return;
  }
}

void FuncSeq::start(IFuncSeqNode& node, Context& context) {
  OnBeforeExec(node);
  node.Exec(context);
}

void FuncSeq::ReSet() {
  isBlockNode_ = isRun_ = isSeqEnd_ = false;
  index_ = 0;
  for (const Step& step : steps_)
    if (step.block) step.block->IsFinish = false;
}

void FuncSeq::Stop() {
  ReSet();
  for (const Step& step : steps_)
    if (step.block) step.block->Stop();
}

FuncSeq FuncSeq::Clone() const {
  FuncSeq copy;
  for (const Step& step : steps_) copy.AddFuncSeqNode(step.node->Clone());
  return copy;
}

FuncSeq& FuncSeqConcurrent::GetSeqFuncInst() {
  for (FuncSeq& copy : FuncSeqPool)
    if (!copy.IsRun()) return copy;
  return FuncSeqPool.emplace_back(RawFuncSeq.Clone());
}

void FuncSeqConcurrent::Run() { GetSeqFuncInst().Run(); }

void FuncSeqConcurrent::Update(Context& context) {
  // A step may start the sequence again. A copy that is added for this starts with the next update.
  for (size_t i = 0, count = FuncSeqPool.size(); i < count; ++i)
    if (FuncSeqPool[i].IsRun()) FuncSeqPool[i].Update(context);
}

}  // namespace Ostra::KvLisp
