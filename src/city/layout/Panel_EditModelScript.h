#pragma once

#include <memory>
#include <string>
#include <vector>

#include "canvas/CanvasGroup.h"
#include "layout/EditIndexChooseScript.h"
#include "layout/EditModelBuildItem.h"
#include "ui/BaseWidget.h"
#include "ui/UTweener.h"

namespace Ostra {

// The screen of the layout editor. It shows the list of layouts, then the tray with unplaced buildings.
// Panel_EditModelCtrl handles the input.
class Panel_EditModelScript : public KvLib::BaseWidget {
public:
  Ref<EditIndexChooseScript> EditIndexChoose;

  Ref<CanvasGroup> InitUnit;  // everything except the list of layouts and Image_CoverBG
  Ref<Object> Image_CoverBG;  // tells the player how to show the hidden editor again
  Ref<Text> Text_CurIndex;
  Ref<GameButton> Button_Chat, Button_Save, Button_DelaySave, Button_Cancel;

  Ref<GameButton> Button_EditList, Button_DeleteModel, Button_RemoveAll, Button_ClipScreen;
  Ref<Object> Image_ButtonList;
  Ref<UTweenPosition> ButtonList;  // the list of buttons, which slides in and out
  Ref<Object> Image_Select;        // visible while the mode for removing buildings from the layout is on
  Ref<Text> Text_DeleteModel;

  Ref<ScrollView> ScrollView_BuildList;
  Ref<Object> BuildingItem;  // template of the slots for unplaced buildings

  Event<> OnOpen;
  Callback<Ref<EditModelBuildItem>, const PointerEvent&> OnDragBuildIconItemOut, OnPointUpBuildIconItem;

  void onCreated() override;
  void Open() override { OnOpen(); }

  // The unplaced buildings, by kind.
  using Tray = OrderedMap<std::string, std::vector<std::shared_ptr<BuildingData>>>;
  void InitBuildList(const Tray& tray);
  void SetSaveState(bool couldSave, bool couldDelay);
  void SetDeleteModelState(bool state) { Image_Select->setActive(state); }
  void SetPanelAlpha(float alpha);
  void ChangeButtonListState();

private:
  Ref<EditModelBuildItem> getIconItemByIndex(size_t index);
};

}  // namespace Ostra
