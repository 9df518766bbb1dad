#include "widgets/RedHint.h"

#include "assets/AssetItemManagers.h"
#include "canvas/RectTransform.h"
#include "core/WEFTHelper.h"
#include "hotscript/HotScriptManager.h"

namespace Ostra {

void RedHintView::ShowHintObj(RedHintTypeEnum type) {
  curRedHintType_ = type;
  PointHintObj->setActive(type == RedHintTypeEnum::Point);
  NumberHintObj->setActive(type == RedHintTypeEnum::Number);
  NewHintObj->setActive(type == RedHintTypeEnum::New);
}

std::shared_ptr<RedHintScript::Face> RedHintScript::face() {
  if (isCreateInstance_) return face_;
  isCreateInstance_ = true;
  const auto& domain = HotScriptManager::Instance().appdomain();
  if (const HotObject made = domain ? domain->create(TargetClassFullName) : HotObject())
    face_ = std::make_shared<Face>(made);
  else
    EventHelper::DoException("{}创建失败!!", TargetClassFullName);
  return face_;
}

void RedHintScript::onCreated() {
  if (const auto hint = face()) hint->InitBehaviour(Ref<Component>(this));
}
void RedHintScript::onStart() {
  if (const auto hint = face()) hint->onStart();
}
void RedHintScript::onDestroyed() {
  if (const auto hint = face()) hint->onDestroyed();
  face_ = nullptr;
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
  if (!face_) return;  // the object was never active; the module reads the parameter when it is
  face_->InitTableList();
  face_->InitTigger();
}

const DescribedEnum<RedHintTypeEnum> kRedHintTypeEnum =
    Members<RedHintTypeEnum::None, RedHintTypeEnum::Point, RedHintTypeEnum::Number, RedHintTypeEnum::New>{};

const Described<RedHintView> kRedHintView = Members<&RedHintView::PointHintObj, &RedHintView::NumberHintObj,
    &RedHintView::NewHintObj, &RedHintView::ShowHintObj>{};

const Described<RedHintScript> kRedHintScript =
    Members<&RedHintScript::IsStart, &RedHintScript::RedHintTableID, &RedHintScript::HintPostion,
        &RedHintScript::HintScale, &RedHintScript::IsRedPointActive, &RedHintScript::OnRedPointActiveChange,
        &RedHintScript::SetTargetParam, &RedHintScript::TargetParams, &RedHintScript::View>{};

}  // namespace Ostra
