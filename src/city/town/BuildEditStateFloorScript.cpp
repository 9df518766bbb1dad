#include "town/BuildEditStateFloorScript.h"

namespace Ostra {

void BuildArrowScript::SetSize(int32_t width, int32_t height) {
  const vec2 away = vec2(width, height) * 0.5f + 1.f;
  lv_jiantou_Right->transform.setLocalPosition({away.x, 0, 0});
  lv_jiantou_Left->transform.setLocalPosition({-away.x, 0, 0});
  lv_jiantou_Front->transform.setLocalPosition({0, 0, away.y});
  lv_jiantou_Back->transform.setLocalPosition({0, 0, -away.y});
}

void BuildArrowScript::SetMaterial(const std::shared_ptr<Material>& material) {
  for (const Ref<Object>& arrow : {lv_jiantou_Right, lv_jiantou_Left, lv_jiantou_Front, lv_jiantou_Back})
    arrow->component<MeshRenderer>()->sharedMaterials = {material};
}

void BuildEditStateFloorScript::Show(Ref<Object> target, int32_t gridW, int32_t gridH, BuildGridColor color) {
  if (color == BuildGridColor::empty) target = nullptr;
  target_ = target;
  object().setActive(bool(target));
  if (!target) return;
  transform().setPosition(target->transform.position());
  Floor->transform.setLocalScale(vec3(gridW, 1, gridH));
  drawLines(gridW, gridH);
  BuildArrow->SetSize(gridW, gridH);
  const bool isGreen = color == BuildGridColor::green;
  Floor_Renderer->sharedMaterials = {isGreen ? GreenMaterialFloor : RedMaterialFloor};
  BuildArrow->SetMaterial(isGreen ? GreenMaterialArrow : RedMaterialArrow);
}

void BuildEditStateFloorScript::onLate() {
  if (target_) transform().setPosition(target_->transform.position());
}

void BuildEditStateFloorScript::drawLines(int32_t gridW, int32_t gridH) {
  const float x = static_cast<float>(gridW) / 2, z = static_cast<float>(gridH) / 2;
  size_t used = 0;
  for (int32_t i = 0; i <= gridW; ++i) setLine(used++, vec3(-x + i, 0, -z), vec3(-x + i, 0, z));
  for (int32_t i = 0; i <= gridH; ++i) setLine(used++, vec3(-x, 0, -z + i), vec3(x, 0, -z + i));
  for (size_t i = used; i < lines_.size(); ++i) lines_[i]->object().setActive(false);
}

void BuildEditStateFloorScript::setLine(size_t index, vec3 from, vec3 to) {
  if (index == lines_.size()) {
    const Ref<Object> made = makeObject("line");
    made->setParent(LinePos, Object::Keep::LocalPlace);
    made->layer = LinePos->layer;
    const Ref<LineRenderer> line = made->add<LineRenderer>();
    line->sharedMaterials = {LineMaterial};
    line->inWorld = false;
    line->width = line->endWidth = LineWidth;
    line->color = line->endColor = {1, 1, 1, 0.5f};
    lines_.push_back(line);
  }
  lines_[index]->points = {from, to};
  lines_[index]->object().setActive(true);
}

const MemberTable<BuildArrowScript> kBuildArrowScript = Members<&BuildArrowScript::lv_jiantou_Right,
    &BuildArrowScript::lv_jiantou_Left, &BuildArrowScript::lv_jiantou_Front, &BuildArrowScript::lv_jiantou_Back>{};

const EnumTable<BuildGridColor> kBuildGridColor =
    Members<BuildGridColor::empty, BuildGridColor::red, BuildGridColor::green>{};

const MemberTable<BuildEditStateFloorScript> kBuildEditStateFloorScript =
    Members<&BuildEditStateFloorScript::GreenMaterialArrow, &BuildEditStateFloorScript::RedMaterialArrow,
        &BuildEditStateFloorScript::GreenMaterialFloor, &BuildEditStateFloorScript::RedMaterialFloor,
        &BuildEditStateFloorScript::LineMaterial, &BuildEditStateFloorScript::LineWidth,
        &BuildEditStateFloorScript::Floor, &BuildEditStateFloorScript::Floor_Renderer,
        &BuildEditStateFloorScript::LinePos, &BuildEditStateFloorScript::BuildArrow>{};

}  // namespace Ostra
