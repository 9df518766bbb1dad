#include "ui/SwitchSceneAnim.h"

#include <utility>

#include "canvas/EventSystem.h"
#include "core/EventHelper.h"
#include "core/WEFTHelper.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra::SwitchSceneAnim {

namespace {

std::string templateOf(SwitchSceneAnimType type) {
  return type == SwitchSceneAnimType::SwitchSceneAnim_Clouds ? "SwitchSceneAnim_Clouds" : "SwitchSceneAnim_UseHeros";
}

ISwitchSceneAnim* animationOn(const Ref<Object>& object) {
  return object ? object->component<ISwitchSceneAnim>() : nullptr;
}

}  // namespace

void UIRoot_SwitchSceneScript::StartAnim(const SwitchSceneAnimData& animData) {
  // Ends the running animation. If its OnEnd callback starts another animation, ends that animation, too.
  while (status_ != Status::None) ended();
  status_ = Status::Start;
  ++run_;
  animData_ = animData;
  object().setActive(true);
  Image_Mask->setActive(true);
  service<EventSystem>().cancelClicks();
  if (animData.AnimType == SwitchSceneAnimType::None) return covered();

  const TemplateProvider& prefabs = screens().ScenePrefabs;
  const std::string name = templateOf(animData.AnimType);
  if (prefabs.has(name)) return play();
  prefabs.load(name, [self = Ref(this), run = run_] {
    if (self && self->run_ == run && self->status_ == Status::Start) self->play();
  });
}

void UIRoot_SwitchSceneScript::play() {
  const std::string name = templateOf(animData_.AnimType);
  const auto original = screens().ScenePrefabs.get(name);
  if (original) animGo_ = WEFTHelper::AddChild(object(), original);
  ISwitchSceneAnim* animation = animationOn(animGo_);
  if (!animation) {
    if (original)
      EventHelper::DoException("{0}未实现 ISwitchSceneAnim", name);
    else
      EventHelper::DoException("找不到Prefab:{0}", name);
    return covered();
  }
  const int32_t order = SwitchScene->sortingOrder;
  const Callback<> onStart(this, &UIRoot_SwitchSceneScript::covered);
  if (animData_.IsFull)
    animation->StartFullAnim(order, onStart, {this, &UIRoot_SwitchSceneScript::ended});
  else
    animation->StartAnim(animData_.Param, order, onStart);
}

void UIRoot_SwitchSceneScript::covered() {
  status_ = Status::Run;
  const bool nothingPlays = !animationOn(animGo_);
  const auto run = run_;
  EventHelper::Do(animData_.OnStart);
  if (animData_.IsFull && nothingPlays && run == run_) ended();
}

void UIRoot_SwitchSceneScript::EndAnim() {
  status_ = Status::End;
  if (ISwitchSceneAnim* animation = animationOn(animGo_))
    animation->EndAnim({this, &UIRoot_SwitchSceneScript::ended});
  else
    ended();
}

void UIRoot_SwitchSceneScript::ended() {
  const Callback<> onEnd = std::exchange(animData_, {}).OnEnd;
  status_ = Status::None;
  if (ISwitchSceneAnim* animation = animationOn(animGo_)) animation->Dispose();
  WEFTHelper::Destroy(std::exchange(animGo_, nullptr));
  EventHelper::Do(onEnd);
}

void UIRoot_SwitchSceneScript::SetProgressItem(const std::shared_ptr<IProgressItemBase>& progressItem) {
  if (ISwitchSceneAnim* animation = animationOn(animGo_)) animation->SetProgressItem(progressItem);
}

void UIRoot_SwitchSceneScript::SetSwitchMaskHide() {
  object().setActive(false);
  Image_Mask->setActive(false);
}

const EnumTable<SwitchSceneAnimType> kSwitchSceneAnimTypes = Members<SwitchSceneAnimType::None,
    SwitchSceneAnimType::SwitchSceneAnim_Clouds, SwitchSceneAnimType::SwitchSceneAnim_UseHeros>{};

const MemberTable<SwitchSceneAnimData> kSwitchSceneAnimData =
    Members<&SwitchSceneAnimData::AnimType, &SwitchSceneAnimData::Param, &SwitchSceneAnimData::OnStart,
        &SwitchSceneAnimData::OnEnd, &SwitchSceneAnimData::IsFull>{};

const MemberTable<UIRoot_SwitchSceneScript> kUIRoot_SwitchSceneScript =
    Members<&UIRoot_SwitchSceneScript::SwitchScene, &UIRoot_SwitchSceneScript::Image_Mask>{};

}  // namespace Ostra::SwitchSceneAnim
