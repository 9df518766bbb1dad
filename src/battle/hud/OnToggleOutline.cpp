#include "hud/OnToggleOutline.h"

#include "core/WEFTHelper.h"
#include "world/Global.h"

namespace Ostra {

namespace {

const Global<std::vector<Ref<Object>>> theToggled;

}  // namespace

const std::vector<Ref<Object>>& OnToggleOutline::toggled() { return *theToggled; }

void OnToggleOutline::toggle(int32_t layer) {
  const bool isOn = object().layer == 0;
  WEFTHelper::SetLayer(object(), isOn ? layer : 0);
  if (isOn)
    theToggled->push_back(&object());
  else
    std::erase(*theToggled, Ref<Object>(&object()));
}

void OnToggleOutline::onDestroyed() { std::erase(*theToggled, Ref<Object>(&object())); }

const MemberTable<OnToggleOutline> kOnToggleOutline =
    Members<&OnToggleOutline::OnToggleUnit, &OnToggleOutline::OnToggleEnemyUnit>{};

}  // namespace Ostra
