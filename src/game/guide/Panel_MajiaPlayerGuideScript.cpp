#include "guide/Panel_MajiaPlayerGuideScript.h"

#include "ui/Screens.h"

namespace Ostra {

void Panel_MajiaPlayerGuideScript::Open() {
  Image->sprite = iconOf(IconType::ReviewRes, "icon_Guide");
  ShowGuideHand(args.at(0).whole(), args.at(1).whole());
}

void Panel_MajiaPlayerGuideScript::ShowGuideHand(int32_t x, int32_t y) {
  ShowGuideHandObj->transform.setLocalPosition({x, y, 0});
  ShowGuideHandObj->setActive(true);
  ButtonOnClick->onEnableClick = Callback<>(this, &Panel_MajiaPlayerGuideScript::OnClickButton);
}

void Panel_MajiaPlayerGuideScript::OnClickButton() {
  ShowGuideHandObj->setActive(false);
  CloseThis();
}

using Majia = Panel_MajiaPlayerGuideScript;
const MemberTable<Majia, KvLib::BaseWidget> kPanel_MajiaPlayerGuideScript =
    Members<&Majia::ShowGuideHandObj, &Majia::ButtonOnClick, &Majia::Image, &Majia::ShowGuideHand>{};

}  // namespace Ostra
