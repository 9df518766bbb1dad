#pragma once

#include "objects/Component.h"
#include "values/Event.h"

namespace Ostra::KvUI {

// A row of tabs, each a GameButton, with a panel for each. A tab's children "Normal" and "Active" are its two looks.
class TabControl : public Component {
public:
  Ref<Object> TabBars;             // its children are the tabs
  Ref<Object> TabContents;         // and the panels, in the same order; none: whoever listens shows something
  bool IsContentChange = true;     // shows the panel of the selected tab
  bool AutoInit = false;           // when it starts; else somebody calls Init
  bool IsSwitchTabButton = false;  // shows which tab is selected
  int32_t SelectIndex = 0;

  Event<Ref<Object>, int32_t> SelectItemChanged;  // the tab and its index; that is -1 from Init

  TabControl() = default;
  TabControl(const TabControl&) = delete;

  void Init();  // once
  void SelectItem(int32_t index);
  void OnTabClick(Ref<Object> go);
  void SwitchTabButton();

  void onStart() override;

private:
  void showContents();
};

}  // namespace Ostra::KvUI
