#include "ui/effects/RenderColorFlicker.h"

#include <bit>

namespace Ostra {

void RenderColorFlicker::onCreated() {
  addFlickerCD_ = FlickerCD;
  for (const Ref<Renderer>& renderer : object().componentsBelow<Renderer>(Search::Active))
    for (size_t i = 0; i < renderer->sharedMaterials.size(); ++i)
      if (const auto material = renderer->material(i); material && material->has("_Color"))
        renderMaterials_.push_back({material, material->get<Color>("_Color")});
}

void RenderColorFlicker::SetColor(Color color) {
  for (const FlickeringMaterial& each : renderMaterials_) each.material->set("_Color", color);
}

void RenderColorFlicker::SetRawColor() {
  for (const FlickeringMaterial& each : renderMaterials_) each.material->set("_Color", each.rawColor);
}

void RenderColorFlicker::StartFlicker(Color, Color dstClolor, float time) {
  if (!Enable || renderMaterials_.empty() || addFlickerCD_ < FlickerCD) return;
  addFlickerCD_ = addTime_ = 0;
  runTime_ = time;
  isRun_ = true;
  const auto channels = [](Color color) { return std::bit_cast<vec4>(color); };
  addColor_ = time > 0 ? (channels(dstClolor) - channels(renderMaterials_[0].rawColor)) / time : vec4(0);
  srcColor_ = dstClolor;
  SetColor(srcColor_);
}

void RenderColorFlicker::onFrame() {
  if (!Enable) return;
  const float delta = World::current().clock.delta();
  if (addFlickerCD_ < FlickerCD) addFlickerCD_ += delta;
  if (!isRun_) return;
  addTime_ += delta;
  if (addTime_ > runTime_) {
    isRun_ = false;
    return SetRawColor();
  }
  srcColor_ = std::bit_cast<Color>(std::bit_cast<vec4>(srcColor_) - addColor_ * delta);
  SetColor(srcColor_);
}

const MemberTable<RenderColorFlicker> kRenderColorFlicker = Members<&RenderColorFlicker::FlickerCD,
    &RenderColorFlicker::Enable, &RenderColorFlicker::StartFlicker, &RenderColorFlicker::Clear>{};

}  // namespace Ostra
