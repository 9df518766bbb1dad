#include "guide/Panel_SpotlightScript.h"

#include "canvas/EventSystem.h"
#include "core/EventHelper.h"
#include "ui/Screens.h"
#include "ui/UICtrl.h"

namespace Ostra {

using KvLib::UIManager;

void SpotlightButton::OnPointerClick(const PointerEvent& event) { EventHelper::Do(OnButtonPointerClick, event); }

void Panel_SpotlightScript::Show(const Param& param) {
  screens().Show(UIID::Panel_Spotlight, std::make_shared<Param>(param));
}

void Panel_SpotlightScript::Open() {
  constexpr float kDark = 0.6f;
  const Param param = args.empty() || !args.front() ? Param() : *args.front().as<std::shared_ptr<Param>>();
  ImageCanvas->alpha = param.BlackBK >= 1 ? kDark : 0;
  EventHelper::Do(OnOpen, param);
}

class Panel_SpotlightCtrl : public UICtrl<Panel_SpotlightScript>,
                            public Singleton<Panel_SpotlightCtrl>,
                            public CallbackReceiver {
public:
  std::string TargetUIID() const override { return UIID::Panel_Spotlight; }

protected:
  void addEvents() override {
    targetWidget->OnOpen += {this, &Panel_SpotlightCtrl::handleOnOpen};
    targetWidget->Button_BG->OnButtonPointerClick += {this, &Panel_SpotlightCtrl::handleOnOnButton_BGClick};
    shown_ = screens().OnShowUIFinished.add({this, &Panel_SpotlightCtrl::handleOnShowUIFinished});
  }
  void removeEvents() override { shown_ = {}; }  // stops listening to OnShowUIFinished

private:
  void handleOnOpen(Panel_SpotlightScript::Param param) { param_ = param; }

  void handleOnShowUIFinished(std::string id) {
    if (id != TargetUIID()) return;
    if (!param_.GameTrans) return targetWidget->CloseThis();
    targetWidget->Pointer->ShowThing(param_.GameTrans);
    const auto place = targetWidget->Pointer->cornersOf(*param_.GameTrans);
    if (!place) return;
    const vec2 middle = (place->first + place->second) * 0.5f;
    targetWidget->HollowOut->Rect_HollowOut->setSizeDelta(place->second - place->first);
    targetWidget->HollowOut->SetHollowPos(middle.x, middle.y, 0, true);
  }

  void handleOnOnButton_BGClick(PointerEvent event) {
    const Ref<Object> target = param_.GameTrans;
    for (const Ref<Graphic>& hit : service<EventSystem>().under(event.position)) {
      if (!target || !hit->object().isBelow(*target)) continue;
      for (const auto kind : {PointerEventKind::Down, PointerEventKind::Up, PointerEventKind::Click})
        send(*target, kind, event);
      break;
    }
    targetWidget->CloseThis();
  }

  Panel_SpotlightScript::Param param_;
  Subscription shown_;
};

const UICtrlRegistration<Panel_SpotlightCtrl> kPanel_SpotlightCtrl;

const MemberTable<SpotlightButton> kSpotlightButton = Members<&SpotlightButton::OnButtonPointerClick>{};
using Param = Panel_SpotlightScript::Param;
const MemberTable<Param> kPanel_SpotlightParam = Members<&Param::GameTrans, &Param::BlackBK>{};
const MemberTable<Panel_SpotlightScript, KvLib::BaseWidget> kPanel_SpotlightScript =
    Members<&Panel_SpotlightScript::HollowOut, &Panel_SpotlightScript::ImageCanvas, &Panel_SpotlightScript::Button_BG,
        &Panel_SpotlightScript::Pointer>{};

}  // namespace Ostra
