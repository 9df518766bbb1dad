#include "ui/UICanvasScript.h"

#include "ui/AutoLink.h"

namespace Ostra {

void UICanvasScript::playMask(float from, float to, float playTime) {
  UTweenAlpha->m_style = AutoRun::Style::Once;
  UTweenAlpha->m_ignoreTimeScale = true;
  UTweenAlpha->m_delay = 0;
  UTweenAlpha->m_duration = playTime;
  UTweenAlpha->from = from;
  UTweenAlpha->to = to;
  UTweenAlpha->Play();
}

void UICanvasScript::setMask(float alpha) {
  UTweenAlpha->to = alpha;
  UTweenAlpha->ResetToEnd();
}

void UICanvasScript::SetButtonAction(Callback<> action) {
  if (ua_) return;
  ua_ = std::move(action);
  Button_BlackMask->onClick += ua_;
}

const MemberTable<UICanvasScript> kUICanvasScript = Members<&UICanvasScript::Canvas, &UICanvasScript::BlackMask,
    &UICanvasScript::UTweenAlpha, &UICanvasScript::CanvasScaler, &UICanvasScript::Button_BlackMask>{};

const WidgetFieldLinks<UICanvasScript> kUICanvasScriptLinks = {
    {"Button_BlackMask", AutoLinkHierarchyObjectAttribute{"BlackMask"}},
};

}  // namespace Ostra
