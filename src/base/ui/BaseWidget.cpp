#include "ui/BaseWidget.h"

#include "core/EventHelper.h"
#include "core/LogConsole.h"
#include "ui/Screens.h"
#include "ui/UICanvasScript.h"
#include "ui/UIManager.h"

namespace Ostra::KvLib {

Global<Event<std::string, std::string>> BaseWidget::OnChangeStatus;

void BaseWidget::Init(std::string targetUIID, Ref<Ostra::UICanvasScript> uiCanvasScript, ValueList parameters) {
  targetUIID_ = std::move(targetUIID);
  uiCanvasScript_ = uiCanvasScript;
  args = std::move(parameters);
  init();
}

void BaseWidget::SetUIStatus(const std::string& uiStatus) { EventHelper::Do(*OnChangeStatus, targetUIID_, uiStatus); }

void BaseWidget::CloseThis() { screens().Close(this); }

void BaseWidget::SetParam(const Value& param, Callback<std::string> finished) {
  onSetParamFinished = std::move(finished);
  setParam(param);
}

void BaseWidget::setParam(const Value&) {
  EditorLog::Log("子类未实现传递参数!!!");
  setParamFinsihed();
}

void BaseWidget::CloseWidget() {
  EventHelper::Do([this] { Close(); });  // an exception in Close() must not keep the screen open
  EventHelper::Do(OnClose);
  SetUIStatus({});
  args.clear();
}

void BaseWidget::initFinished() { EventHelper::Do(OnInitFinished); }
void BaseWidget::setParamFinsihed() { EventHelper::Do(onSetParamFinished, targetUIID_); }

const MemberTable<BaseWidget> kBaseWidget =
    Members<&BaseWidget::OnChangeStatus, &BaseWidget::TargetUIID, &BaseWidget::LayerID, &BaseWidget::SetActive,
        &BaseWidget::SetUIStatus, &BaseWidget::SetLayerOrder, &BaseWidget::CloseThis>{};

}  // namespace Ostra::KvLib
