#pragma once

#include "canvas/TemplateBoundEvent.h"

namespace Ostra::KvUI {

// A row of tabs with a panel for each. A tab is a GameButton. Its children "Normal" and "Active" are its two states.
class TabControl : public Component {
public:
  Ref<Object> TabBars;      // its children are the tabs
  Ref<Object> TabContents;  // its children are the panels, in the order of the tabs; null: there are no panels
  // Texts of the tabs, or the ids of these texts. Missing tabs are created as copies of the first one. Empty: the tabs
  // keep their own texts.
  std::vector<std::string> Titles;
  bool IsContentChange = true;     // true: shows only the panel of the selected tab
  bool AutoInit = false;           // true: calls Init at the start
  bool IsSwitchTabButton = false;  // true: the selected tab shows "Active", the others "Normal"
  int32_t SelectIndex = 0;

  // Receives the tab and its index. The index is -1 when Init raises the event.
  TemplateBoundEvent<Ref<Object>, int32_t> SelectItemChanged;

  TabControl() = default;
  TabControl(const TabControl&) = delete;

  void Init();  // call it once
  void SelectItem(int32_t index);
  void OnTabClick(Ref<Object> go);
  void SwitchTabButton();

  void onCreated() override { makeTabs(); }
  void onStart() override;

private:
  void makeTabs();
  void showContent(int32_t index);  // hides the other panels; -1: hides all panels
};

}  // namespace Ostra::KvUI
