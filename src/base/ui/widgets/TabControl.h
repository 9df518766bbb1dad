#pragma once

#include "canvas/BoundEvent.h"

namespace Ostra::KvUI {

// A row of tabs with a panel for each. A tab is a GameButton. Its children "Normal" and "Active" are its two states.
class TabControl : public Component {
public:
  Ref<Object> TabBars;      // its children are the tabs
  Ref<Object> TabContents;  // its children are the panels, in the same order; null: listeners show the content
  // Texts or their ids. A copy of the first tab is created for each. Empty: the tabs already exist.
  std::vector<std::string> Titles;
  bool IsContentChange = true;     // shows the panel of the selected tab
  bool AutoInit = false;           // true: calls Init at the start
  bool IsSwitchTabButton = false;  // true: shows the selected tab in another state
  int32_t SelectIndex = 0;

  BoundEvent<Ref<Object>, int32_t> SelectItemChanged;  // the tab and its index; the index is -1 when Init raises it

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
  void showContents();
};

}  // namespace Ostra::KvUI
