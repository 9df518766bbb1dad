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

// What the player sees while he edits a layout: the saved ones to choose from, then the tray with what has no place
// yet. What happens is Panel_EditModelCtrl's.
class Panel_EditModelScript : public KvLib::BaseWidget {
public:
  Ref<EditIndexChooseScript> EditIndexChoose;

  Ref<CanvasGroup> InitUnit;  // all but the chooser
  Ref<Object> Image_CoverBG;  // says how to come back while the rest is hidden
  Ref<Text> Text_CurIndex;
  Ref<GameButton> Button_Chat, Button_Save, Button_DelaySave, Button_Cancel;

  Ref<GameButton> Button_EditList, Button_DeleteModel, Button_RemoveAll, Button_ClipScreen;
  Ref<Object> Image_ButtonList;
  Ref<UTweenPosition> ButtonList;  // slides in and out
  Ref<Object> Image_Select;        // taps take buildings back
  Ref<Text> Text_DeleteModel;

  Ref<ScrollView> ScrollView_BuildList;
  Ref<Object> BuildingItem;  // one place of the tray, to be copied

  Event<> OnOpen;
  Callback<Ref<EditModelBuildItem>, const PointerEvent&> OnDragBuildIconItemOut, OnPointUpBuildIconItem;

  void onCreated() override;
  void Open() override { OnOpen(); }

  // What waits in the tray, by kind.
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
