#pragma once

#include <vector>

#include "layout/EditIndexChooseItem.h"
#include "layout/Layouts.h"

namespace Ostra {

// The list of saved layouts. The player selects a layout. They can then edit it, copy it over another layout, or apply
// it to the city.
class EditIndexChooseScript : public Component {
public:
  std::vector<Ref<EditIndexChooseItem>> ItemList;
  Ref<Text> Text_CurSelectIndex;
  Ref<GameButton> Button_Edit, Button_Copy, Button_Set, Button_CanelPaste, Button_Close;

  Event<int32_t> OnButton_EditClick;  // raised with the index of the layout that the player wants to edit

  void InitPanelInfo(int32_t index);  // selects the layout with this index; below 0: keeps the selection
  void RefreshPanelInfo();

  void onCreated() override;

private:
  void OnUIEvent_ChooseItem(int32_t index);
  void OnUIEvent_PasteItem(int32_t index);
  void OnUIEvent_Button_SetClick();
  void setCopying(bool isCopying);
  bool checkUseState();
  void use();

  int32_t curSelectIndex_ = 0;
};

}  // namespace Ostra
