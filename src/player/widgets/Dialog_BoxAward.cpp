#include "widgets/Dialog_BoxAward.h"

#include "ui/Screens.h"
#include "widgets/ItemBoxScript.h"

namespace Ostra {

void Dialog_BoxAwardScript::Open() { EventHelper::Do(OnOpen, args.at(0).held<BoxAwardParam>()); }

void Dialog_BoxAwardScript::setParam(const Value& param) {
  EventHelper::Do(OnReloadParam, param.held<BoxAwardParam>());
  setParamFinsihed();
}

void Dialog_BoxAwardScript::SetData(
    const std::string& title, bool isCanGet, const std::vector<QDNWDef::DefReq>& reward, const std::string& tips) {
  Text_Title->text = title;
  Text_Tips->text = tips;
  Text_Tips->object().setActive(!isCanGet);
  Button_CanGet->object().setActive(isCanGet);
  Button_NotCanGet->setActive(!isCanGet);
  for (size_t i = 0; i < std::max(reward.size(), Grid_ReqList->childCount()); ++i) {
    const Ref<ItemBoxScript> box = i < Grid_ReqList->childCount() ? Grid_ReqList->child(i)->component<ItemBoxScript>()
                                                                  : ItemBoxScript::GetItemBox(Grid_ReqList);
    box->object().setActive(i < reward.size());
    if (i < reward.size()) box->SetData(reward[i], {.isShowLineOrLuck = true});
  }
}

void Dialog_BoxAwardCtrl::addEvents() {
  targetWidget->OnOpen = {this, &Dialog_BoxAwardCtrl::show};
  targetWidget->OnReloadParam = {this, &Dialog_BoxAwardCtrl::show};
  targetWidget->OnButton_OKClick = {this, &Dialog_BoxAwardCtrl::handleOnButton_OKClick};
  targetWidget->OnButton_CloseClick = {this, &Dialog_BoxAwardCtrl::handleOnButton_CancelClick};
}
void Dialog_BoxAwardCtrl::removeEvents() { param_ = {}; }

void Dialog_BoxAwardCtrl::show(const Dialog_BoxAwardScript::BoxAwardParam& param) {
  param_ = param;
  targetWidget->SetData(param_.Title, param_.IsCanGet, param_.Reward, param_.Tips);
}

void Dialog_BoxAwardCtrl::handleOnButton_OKClick() {
  const Callback<> taken = param_.OnClickOK;
  screens().Close(TargetUIID());
  EventHelper::Do(taken);
}
void Dialog_BoxAwardCtrl::handleOnButton_CancelClick() { screens().Close(TargetUIID()); }

const UICtrlRegistration<Dialog_BoxAwardCtrl> kDialog_BoxAwardCtrl;

const MemberTable<Dialog_BoxAwardScript::BoxAwardParam> kBoxAwardParam =
    Members<&Dialog_BoxAwardScript::BoxAwardParam::Title, &Dialog_BoxAwardScript::BoxAwardParam::IsCanGet,
        &Dialog_BoxAwardScript::BoxAwardParam::Reward, &Dialog_BoxAwardScript::BoxAwardParam::OnClickOK,
        &Dialog_BoxAwardScript::BoxAwardParam::Tips>{};

const MemberTable<Dialog_BoxAwardScript, KvLib::BaseWidget> kDialog_BoxAwardScript =
    Members<&Dialog_BoxAwardScript::Text_Title, &Dialog_BoxAwardScript::Text_Tips, &Dialog_BoxAwardScript::Button_Close,
        &Dialog_BoxAwardScript::Button_CanGet, &Dialog_BoxAwardScript::Button_NotCanGet,
        &Dialog_BoxAwardScript::Grid_ReqList, &Dialog_BoxAwardScript::OnOpen, &Dialog_BoxAwardScript::OnReloadParam,
        &Dialog_BoxAwardScript::OnButton_OKClick, &Dialog_BoxAwardScript::OnButton_CloseClick,
        &Dialog_BoxAwardScript::SetData, &Dialog_BoxAwardScript::OnUIEvent_Button_OKClick,
        &Dialog_BoxAwardScript::OnUIEvent_Button_CancelClick>{};

}  // namespace Ostra
