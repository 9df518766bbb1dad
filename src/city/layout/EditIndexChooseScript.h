#pragma once

#include <vector>

#include "layout/EditIndexChooseItem.h"
#include "layout/Layouts.h"

namespace Ostra {

// The saved layouts beside each other. The player chooses one, and edits it, copies it to another, or lets his city
// stand so.
class EditIndexChooseScript : public Component {
public:
  std::vector<Ref<EditIndexChooseItem>> ItemList;
  Ref<Text> Text_CurSelectIndex;
  Ref<GameButton> Button_Edit, Button_Copy, Button_Set, Button_CanelPaste, Button_Close;

  Event<int32_t> OnButton_EditClick;  // which one

  void InitPanelInfo(int32_t index);  // with that one chosen; below 0: as it was
  void RefreshPanelInfo();

  void onCreated() override;

private:
  void OnUIEvent_ChooseItem(int32_t index);
  void OnUIEvent_PasteItem(int32_t index);
  void OnUIEvent_Button_SetClick();
  void setCopying(bool isCopying);
  static bool fits(const Layouts::Layout& layout);
  bool checkUseState();
  void use(bool isChangeSaved);

  int32_t curSelectIndex_ = 0;
};

}  // namespace Ostra
