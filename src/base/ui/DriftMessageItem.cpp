#include "ui/DriftMessageItem.h"

namespace Ostra {

void DriftMessageItem::InitInfo(const std::string& info) {
  Image_BG->object().setActive(true);
  lineNum_ = 0;
  Text_MessageInfo->text = info;
  startPos_ = transform().localPosition();
}

void DriftMessageItem::MoveToNextLine() {
  Image_BG->object().setActive(false);
  ++lineNum_;
  move(1 - 0.25f * static_cast<float>(lineNum_));
}

void DriftMessageItem::MoveToEnd() {
  ++lineNum_;
  Position->onFinished += {this, &DriftMessageItem::OnFinish};
  move(0);
}

void DriftMessageItem::move(float endAlpha) {
  const auto line = static_cast<float>(lineNum_);
  Position->m_local = true;
  Position->from = transform().localPosition();
  Position->to = startPos_ + vec3(0, space, 0) * line;
  Position->m_duration = durationTime;
  Position->Play();
  Alpha->from = 1.25f - 0.25f * line;
  Alpha->to = endAlpha;
  Alpha->m_duration = durationTime;
  Alpha->Play();
}

const MemberTable<DriftMessageItem> kDriftMessageItem = Members<&DriftMessageItem::Image_BG,
    &DriftMessageItem::Text_MessageInfo, &DriftMessageItem::Alpha, &DriftMessageItem::Position,
    &DriftMessageItem::space, &DriftMessageItem::durationTime, &DriftMessageItem::InitInfo,
    &DriftMessageItem::MoveToNextLine, &DriftMessageItem::MoveToEnd, &DriftMessageItem::OnFinish>{};

}  // namespace Ostra
