#include "town/BuildingChangeColor.h"

#include "core/OstraUtil.h"
#include "resources/Resources.h"

namespace Ostra {

namespace {

constexpr const char *kColor = "_Color", *kTexture = "_MainTex";

// Returns a copy of the material `name`, with the texture of the material `original`.
std::shared_ptr<Material> copyOf(const char* name, const Material* original) {
  const auto copy = std::make_shared<Material>(*loadResource<Material>(name));
  if (original && original->has(kTexture)) copy->set(kTexture, original->get<std::shared_ptr<Texture>>(kTexture));
  return copy;
}

}  // namespace

void BuildingChangeColor::onCreated() {
  renderer_ = component<Renderer>();
  if (!renderer_) return;
  materials_ = renderer_->sharedMaterials;
  for (const auto& material : materials_) {
    const Color color = material ? material->get<Color>(kColor, {0, 0, 0, 0}) : Color{0, 0, 0, 0};
    colors_.push_back(color == Color{0, 0, 0, 0} ? Color{1, 1, 1, 1} : color);
  }
}

// Changes the material itself. So all objects that share the material are tinted.
void BuildingChangeColor::ChangeColor(Color color, bool isTrue) {
  if (!renderer_) return;
  for (size_t i = 0; i < renderer_->sharedMaterials.size() && i < colors_.size(); ++i)
    if (const auto& material = renderer_->sharedMaterials[i]) material->set(kColor, isTrue ? color : colors_[i]);
}

void BuildingChangeColor::ChangeAlpha(float alpha) {
  if (!renderer_) return;
  object().setActive(alpha > 0);
  std::vector<std::shared_ptr<Material>> seeThrough;
  for (size_t i = 0; i < materials_.size(); ++i) {
    Color color = colors_[i];
    color.a *= alpha;
    const bool isSeeThrough = materials_[i] && materials_[i]->isSeeThrough();
    seeThrough.push_back(isSeeThrough ? std::make_shared<Material>(*materials_[i])
                                      : copyOf("Materials/TransparentNoLight", materials_[i].get()));
    seeThrough.back()->set(kColor, color);
  }
  renderer_->sharedMaterials = seeThrough;
}

void BuildingChangeColor::ResetAlpha() {
  if (!renderer_) return;
  isDisappearing_ = false;
  renderer_->sharedMaterials = materials_;
  ChangeColor({}, false);
}

void BuildingChangeColor::SetDisappear(float time, float delay) {
  disappearTime_ = time;
  OstraUtil::DelayTimeCall(delay, this, [this] {
    isDisappearing_ = true;
    dieTime_ = 0;
  });
}

void BuildingChangeColor::onFrame() {
  if (!isDisappearing_) return;
  dieTime_ += World::current().clock.delta();
  isDisappearing_ = dieTime_ < disappearTime_;
  ChangeAlpha(isDisappearing_ ? (disappearTime_ - dieTime_) / disappearTime_ : 0);
}

void BuildingChangeColor::changeColor() {
  if (renderer_ && !materials_.empty()) start(flash());
}

Routine BuildingChangeColor::flash() {
  renderer_->sharedMaterials = {copyOf("Materials/HurtMaterial", materials_.front().get())};
  co_await seconds(0.5f);
  resetColor();
}

void BuildingChangeColor::resetColor() {
  if (renderer_) renderer_->sharedMaterials = materials_;
}

const EnumTable<BuildingChangeColor::Type> kBuildingChangeColorType =
    Members<BuildingChangeColor::Type::Normal, BuildingChangeColor::Type::Shadow>{};
const MemberTable<BuildingChangeColor> kBuildingChangeColor =
    Members<&BuildingChangeColor::m_type, &BuildingChangeColor::ChangeColor, &BuildingChangeColor::changeColor,
        &BuildingChangeColor::ChangeAlpha, &BuildingChangeColor::ResetAlpha, &BuildingChangeColor::SetDisappear>{};

}  // namespace Ostra
