#pragma once

#include "canvas/BoundEvent.h"

namespace Ostra::KvUI {

// A row of tabs, each a GameButton, with a panel for each. A tab's children "Normal" and "Active" are its two looks.
class TabControl : public Component {
public:
  Ref<Object> TabBars;              // its children are the tabs
  Ref<Object> TabContents;          // and the panels, in the same order; none: whoever listens shows something
  std::vector<std::string> Titles;  // texts or their ids: makes a tab for each, like the first; none: they are there
  bool IsContentChange = true;      // shows the panel of the selected tab
  bool AutoInit = false;            // when it starts; else somebody calls Init
  bool IsSwitchTabButton = false;   // shows which tab is selected
  int32_t SelectIndex = 0;

  BoundEvent<Ref<Object>, int32_t> SelectItemChanged;  // the tab and its index; that is -1 from Init

  TabControl() = default;
  TabControl(const TabControl&) = delete;

  void Init();  // once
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
