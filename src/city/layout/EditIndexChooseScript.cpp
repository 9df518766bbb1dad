#include "layout/EditIndexChooseScript.h"

#include "account/CommonMessageHandle.h"
#include "ui/Screens.h"

namespace Ostra {

void EditIndexChooseScript::onCreated() {
  for (const Ref<EditIndexChooseItem>& item : ItemList) {
    item->Button_Choose->onEnableClick += [this, index = item->Index] {
      // The selected layout is the source of the copy and must stay selected.
      const bool isCopying = Button_CanelPaste->object().active();
      if (!isCopying) OnUIEvent_ChooseItem(index);
    };
    item->Button_Paste->onEnableClick += [this, index = item->Index] { OnUIEvent_PasteItem(index); };
  }
  Button_Edit->onEnableClick += [this] { OnButton_EditClick(curSelectIndex_); };
  Button_Copy->onEnableClick += [this] { setCopying(true); };
  Button_CanelPaste->onEnableClick += [this] { setCopying(false); };
  Button_Set->onEnableClick += {this, &EditIndexChooseScript::OnUIEvent_Button_SetClick};
  Button_Close->onEnableClick += [] { CommonMessageHandle::Instance().SendOnC2S_Return_Home(); };
}

void EditIndexChooseScript::InitPanelInfo(int32_t index) {
  setCopying(false);
  OnUIEvent_ChooseItem(index < 0 ? curSelectIndex_ : index);
}

void EditIndexChooseScript::OnUIEvent_ChooseItem(int32_t index) {
  curSelectIndex_ = index;
  for (const Ref<EditIndexChooseItem>& item : ItemList) item->SetSelectState(item->Index == index);
  RefreshPanelInfo();
}

void EditIndexChooseScript::RefreshPanelInfo() {
  for (const Ref<EditIndexChooseItem>& item : ItemList) item->RefreshInfo();
  Text_CurSelectIndex->text = textOf("UI_EditModel_28", {curSelectIndex_ + 1});
}

void EditIndexChooseScript::setCopying(bool isCopying) {
  for (const Ref<GameButton>& button : {Button_Edit, Button_Copy, Button_Set}) button->object().setActive(!isCopying);
  Button_CanelPaste->object().setActive(isCopying);
  RefreshPanelInfo();
  for (const Ref<EditIndexChooseItem>& item : ItemList) item->SetCopyState(isCopying, curSelectIndex_);
}

// Returns whether the selected layout can be used and copied. If it can, removes outdated entries from it, also on the
// server. If buildings have no valid position, tells the player to edit the layout.
bool EditIndexChooseScript::checkUseState() {
  const std::optional<Layouts::Layout> saved = Layouts::Saved(curSelectIndex_);
  if (!saved) return false;
  const Layouts::Problems problems = Layouts::CheckBuildListCouldUse(*saved);
  if (problems.NeedsEditing()) {
    screens().DriftAlertName("UI_EditModel_18");
    return false;
  }
  if (problems.HasOutdatedEntries()) Layouts::Store(curSelectIndex_, Layouts::WithoutOutdated(*saved, problems));
  return true;
}

// Only a saved layout can be used. If there are unsaved changes, asks whether to save them first. If they leave
// buildings without a valid position, they can't be saved: then asks whether to give them up.
void EditIndexChooseScript::OnUIEvent_Button_SetClick() {
  if (!Layouts::HasChanges(curSelectIndex_)) return use();
  const bool isComplete = !Layouts::CheckBuildListCouldUse(Layouts::Edited(curSelectIndex_)).NeedsEditing();
  if (!isComplete && !checkUseState()) return;
  const auto answer = [chooser = Ref(this), isComplete](bool yes) {
    if (!yes || !chooser) return;
    if (isComplete) Layouts::Save(chooser->curSelectIndex_, Layouts::Edited(chooser->curSelectIndex_));
    chooser->use();
  };
  const std::string title = textOf("UI_EditModel_31");
  if (isComplete)
    screens().Confirm(title, textOf("UI_EditModel_36", {curSelectIndex_ + 1}), answer, textOf("UI_EditModel_37"));
  else
    screens().Confirm(title, textOf("UI_EditModel_35"), answer);
}

void EditIndexChooseScript::use() {
  if (!checkUseState()) return;
  Layouts::Use(curSelectIndex_);
  RefreshPanelInfo();
}

void EditIndexChooseScript::OnUIEvent_PasteItem(int32_t index) {
  if (!checkUseState()) return;
  screens().Confirm(
      textOf("UI_EditModel_29"), textOf("UI_EditModel_30", {index + 1}), [chooser = Ref(this), index](bool yes) {
        if (!yes || !chooser) return;
        Layouts::Save(index, *Layouts::Saved(chooser->curSelectIndex_));
        chooser->setCopying(false);
      });
}

const MemberTable<EditIndexChooseScript> kEditIndexChooseScript =
    Members<&EditIndexChooseScript::ItemList, &EditIndexChooseScript::Text_CurSelectIndex,
        &EditIndexChooseScript::Button_Edit, &EditIndexChooseScript::Button_Copy, &EditIndexChooseScript::Button_Set,
        &EditIndexChooseScript::Button_CanelPaste, &EditIndexChooseScript::Button_Close>{};

}  // namespace Ostra
