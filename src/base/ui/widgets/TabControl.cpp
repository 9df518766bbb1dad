#include "ui/widgets/TabControl.h"

#include <algorithm>

#include "canvas/Text.h"
#include "ui/Screens.h"
#include "ui/widgets/GameButton.h"

namespace Ostra::KvUI {

void TabControl::onStart() {
  if (AutoInit) Init();
}

void TabControl::makeTabs() {
  for (size_t i = 0; i < Titles.size(); ++i) {
    const Ref<Object> tab = i < TabBars->childCount() ? TabBars->child(i) : instantiate(*TabBars->child(0), TabBars);
    tab->componentBelow<Text>(Search::All)->text = textOf(Titles[i]);
  }
}

void TabControl::Init() {
  if (TabBars->childCount() > 0) SelectIndex = 0;
  for (const Ref<Object>& tab : TabBars->children())
    tab->component<GameButton>()->onEnableClick += [self = Ref<TabControl>(this), tab] {
      if (self) self->OnTabClick(tab);
    };
  showContent(SelectIndex);
  SelectItemChanged(TabBars->child(static_cast<size_t>(SelectIndex)), -1);
}

void TabControl::SelectItem(int32_t index) { OnTabClick(TabBars->child(static_cast<size_t>(index))); }

void TabControl::OnTabClick(Ref<Object> go) {
  const std::vector<Ref<Object>> tabs = TabBars->children();
  const auto clicked = std::ranges::find(tabs, go);
  const bool isTab = clicked != tabs.end();
  if (isTab) SelectIndex = static_cast<int32_t>(clicked - tabs.begin());
  showContent(isTab ? SelectIndex : -1);
  if (isTab) SelectItemChanged(go, SelectIndex);
  if (IsSwitchTabButton) SwitchTabButton();
}

void TabControl::showContent(int32_t index) {
  if (!IsContentChange || !TabContents) return;
  int32_t next = 0;
  for (const Ref<Object>& panel : TabContents->children()) panel->setActive(next++ == index);
}

void TabControl::SwitchTabButton() {
  int32_t index = 0;
  for (const Ref<Object>& tab : TabBars->children()) {
    const bool isSelected = index++ == SelectIndex;
    if (const Ref<Object> normal = tab->child("Normal")) normal->setActive(!isSelected);
    if (const Ref<Object> active = tab->child("Active")) active->setActive(isSelected);
  }
}

const MemberTable<TabControl> kTabControl =
    Members<&TabControl::TabBars, &TabControl::TabContents, &TabControl::Titles, &TabControl::IsContentChange,
        &TabControl::AutoInit, &TabControl::IsSwitchTabButton, &TabControl::SelectIndex, &TabControl::SelectItemChanged,
        &TabControl::Init, &TabControl::SelectItem, &TabControl::OnTabClick, &TabControl::SwitchTabButton>{};

}  // namespace Ostra::KvUI
