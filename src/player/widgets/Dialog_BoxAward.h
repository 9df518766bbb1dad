#pragma once

#include <string>
#include <vector>

#include "canvas/Text.h"
#include "state/DefInstance.h"
#include "ui/BaseWidget.h"
#include "ui/UICtrl.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// A dialog that shows the content of a chest, with a button to take it. ItemDialogs::BoxAward opens it.
class Dialog_BoxAwardScript : public KvLib::BaseWidget {
public:
  struct BoxAwardParam {
    std::string Title;
    bool IsCanGet = false;
    std::vector<QDNWDef::DefReq> Reward;
    Callback<> OnClickOK;  // called after the dialog has closed
    std::string Tips;      // says why the content can't be taken yet
  };

  // Set by the template.
  Ref<Text> Text_Title, Text_Tips;
  Ref<GameButton> Button_Close, Button_CanGet;
  Ref<Object> Button_NotCanGet;
  Ref<Object> Grid_ReqList;

  Callback<const BoxAwardParam&> OnOpen, OnReloadParam;
  Callback<> OnButton_OKClick, OnButton_CloseClick;

  void SetData(
      const std::string& title, bool isCanGet, const std::vector<QDNWDef::DefReq>& reward, const std::string& tips);
  void OnUIEvent_Button_OKClick() { EventHelper::Do(OnButton_OKClick); }
  void OnUIEvent_Button_CancelClick() { EventHelper::Do(OnButton_CloseClick); }

  void Open() override;

protected:
  void setParam(const Value& param) override;
};

class Dialog_BoxAwardCtrl : public UICtrl<Dialog_BoxAwardScript>,
                            public Singleton<Dialog_BoxAwardCtrl>,
                            public CallbackReceiver {
public:
  std::string TargetUIID() const override { return UIID::Dialog_BoxAward; }

protected:
  void addEvents() override;
  void removeEvents() override;

private:
  void show(const Dialog_BoxAwardScript::BoxAwardParam& param);
  void handleOnButton_OKClick();
  void handleOnButton_CancelClick();

  Dialog_BoxAwardScript::BoxAwardParam param_;
};

}  // namespace Ostra
