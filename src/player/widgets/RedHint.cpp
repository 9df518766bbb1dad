#include "widgets/RedHint.h"

#include "assets/AssetItemManagers.h"
#include "core/WEFTHelper.h"
#include "hotscript/HotScriptManager.h"
#include "objects/RectTransform.h"

namespace Ostra {

void RedHintView::ShowHintObj(RedHintTypeEnum type) {
  curRedHintType_ = type;
  PointHintObj->setActive(type == RedHintTypeEnum::Point);
  NumberHintObj->setActive(type == RedHintTypeEnum::Number);
  NewHintObj->setActive(type == RedHintTypeEnum::New);
}

std::shared_ptr<RedHintScript::Proxy> RedHintScript::proxy() {
  if (isCreateInstance_) return proxy_;
  isCreateInstance_ = true;
  const auto& domain = HotScriptManager::Instance().appdomain();
  if (const HotObject made = domain ? domain->create(TargetClassFullName) : HotObject())
    proxy_ = std::make_shared<Proxy>(made);
  else
    EventHelper::DoException("{}创建失败!!", TargetClassFullName);
  return proxy_;
}

void RedHintScript::onCreated() {
  if (const auto hint = proxy()) hint->InitBehaviour(Ref<Component>(this));
}
void RedHintScript::onStart() {
  if (const auto hint = proxy()) hint->onStart();
}
void RedHintScript::onDestroyed() {
  if (const auto hint = proxy()) hint->onDestroyed();
  proxy_ = nullptr;
}

Ref<RedHintView> RedHintScript::View() {
  if (view_ || object().isEnding()) return view_;
  view_ =
      WEFTHelper::AddChild<RedHintView>(object(), AssetItemManager_ScenePrefab::Instance().GetAssetItem("RedHintView"));
  view_->transform().setLocalScale(vec3(HintScale));
  RectTransform& place = RectTransform::of(view_->object());
  place.setAnchors(vec2(1), vec2(1));  // relative to the top right corner
  place.setAnchoredPosition(HintPostion);
  return view_;
}

void RedHintScript::SetTargetParam(const std::string& targetParam) {
  if (targetParam == targetParams_) return;
  targetParams_ = targetParam;
  const auto hint = proxy();
  if (!hint) return;
  hint->InitTableList();
  hint->InitTigger();
}

const EnumTable<RedHintTypeEnum> kRedHintTypeEnum =
    Members<RedHintTypeEnum::None, RedHintTypeEnum::Point, RedHintTypeEnum::Number, RedHintTypeEnum::New>{};

const MemberTable<RedHintView> kRedHintView = Members<&RedHintView::PointHintObj, &RedHintView::NumberHintObj,
    &RedHintView::NewHintObj, &RedHintView::ShowHintObj>{};

const MemberTable<RedHintScript> kRedHintScript =
    Members<&RedHintScript::IsStart, &RedHintScript::RedHintTableID, &RedHintScript::HintPostion,
        &RedHintScript::HintScale, &RedHintScript::IsRedPointActive, &RedHintScript::OnRedPointActiveChange,
        &RedHintScript::SetTargetParam, &RedHintScript::TargetParams, &RedHintScript::View>{};

}  // namespace Ostra
