#include "layout/Panel_EditModelScript.h"

#include "core/WEFTHelper.h"

namespace Ostra {

void Panel_EditModelScript::InitBuildList(const Tray& tray) {
  constexpr size_t kPlaces = 10;  // minimum number of slots in the list of unplaced buildings
  size_t place = 0;
  for (const auto& [kind, buildings] : tray)
    getIconItemByIndex(place++)->InitInfo(kind, *buildings.front(), buildings.size());
  for (; place < kPlaces; ++place) getIconItemByIndex(place)->initEmpyInfo();
  WEFTHelper::SetChildActive(&ScrollView_BuildList->content->object(), place, false);
}

Ref<EditModelBuildItem> Panel_EditModelScript::getIconItemByIndex(size_t index) {
  const Ref<EditModelBuildItem> item = WEFTHelper::GetChildComponentAndAddChild<EditModelBuildItem>(
      &ScrollView_BuildList->content->object(), BuildingItem, index);
  item->ParentScrollView = ScrollView_BuildList;
  item->OnTouch_ItemDragOut = OnDragBuildIconItemOut;
  item->OnButton_ItemClickUp = OnPointUpBuildIconItem;
  return item;
}

void Panel_EditModelScript::SetSaveState(bool couldSave, bool couldDelay) {
  Button_Save->object().setActive(couldSave);
  Button_DelaySave->object().setActive(!couldSave);
  Button_DelaySave->SetButtonEnable(couldDelay);
}

void Panel_EditModelScript::SetPanelAlpha(float alpha) {
  InitUnit->alpha = alpha;
  InitUnit->blocksRaycasts = alpha > 0;
  Image_CoverBG->setActive(alpha <= 0);
}

void Panel_EditModelScript::onCreated() {
  ButtonList->onFinished += [this] { Image_ButtonList->setActive(!ButtonList->m_reverse); };
}

void Panel_EditModelScript::ChangeButtonListState() {
  const bool isOut = Image_ButtonList->active() && !ButtonList->m_reverse;
  Image_ButtonList->setActive(true);
  ButtonList->SetReverse(isOut);
  ButtonList->Play();
}

const MemberTable<Panel_EditModelScript, KvLib::BaseWidget> kPanel_EditModelScript =
    Members<&Panel_EditModelScript::EditIndexChoose, &Panel_EditModelScript::InitUnit,
        &Panel_EditModelScript::Image_CoverBG, &Panel_EditModelScript::Text_CurIndex,
        &Panel_EditModelScript::Button_Chat, &Panel_EditModelScript::Button_Save,
        &Panel_EditModelScript::Button_DelaySave, &Panel_EditModelScript::Button_Cancel,
        &Panel_EditModelScript::Button_EditList, &Panel_EditModelScript::Button_DeleteModel,
        &Panel_EditModelScript::Button_RemoveAll, &Panel_EditModelScript::Button_ClipScreen,
        &Panel_EditModelScript::Image_ButtonList, &Panel_EditModelScript::ButtonList,
        &Panel_EditModelScript::Image_Select, &Panel_EditModelScript::Text_DeleteModel,
        &Panel_EditModelScript::ScrollView_BuildList, &Panel_EditModelScript::BuildingItem>{};

}  // namespace Ostra
