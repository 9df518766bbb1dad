#include "town/CityWall.h"

#include "core/EventHelper.h"
#include "ground/Gates.h"
#include "state/BattleHooks.h"
#include "town/BuildingChangeColor.h"

namespace Ostra {

namespace {

using Wall = CityWallCompleteScript;
using Part = Ref<Object> Wall::*;

constexpr Part k1 = &Wall::wall_group_1, k2 = &Wall::wall_group_2, kGate = &Wall::gate_group, k3 = &Wall::wall_group_3,
               k4 = &Wall::wall_group_4;
constexpr const char* kPlace = "PutHeroRect";

void fadeOut(Object& marks) {
  constexpr float kTime = 1;
  if (!marks.activeInTree()) return;
  for (const Ref<BuildingChangeColor>& mark : marks.componentsBelow<BuildingChangeColor>(Search::Active))
    mark->SetDisappear(kTime, 0);
}

// The parts of the wall that break, for each type of attack.
constexpr Part kBreaks[][5] = {{k1, kGate}, {k2, kGate}, {kGate, k3}, {kGate, k4}, {k1, k2, kGate}, {k1, kGate, k3},
    {k1, kGate, k4}, {k2, kGate, k3}, {k2, kGate, k4}, {kGate, k3, k4}, {k1, k2, kGate, k3, k4}};

}  // namespace

void CityWallCompleteScript::Init() {
  is_skip = isGateBreak = false;
  breaches_.clear();
  for (const Part part : kBreaks[ATTACK_GATE_TYPE_1_2_M_3_4])
    if (this->*part) showPart(*(this->*part), PartState::Whole);
  ShowPutHeroRect(false);
}

void CityWallCompleteScript::SetActive(bool value, const std::shared_ptr<Texture>& texture) {
  object().setActive(value);
  if (!texture) return;
  for (const Ref<MeshRenderer>& stones : WallMeshRenderer)
    if (stones) stones->material()->set("_MainTex", texture);
}

void CityWallCompleteScript::selectBreaches(int32_t gate_break_type) {
  breaches_.clear();
  if (gate_break_type < 0 || gate_break_type >= std::ssize(kBreaks)) return;
  for (const Part part : kBreaks[gate_break_type])
    if (part && this->*part) breaches_.push_back(this->*part);
  if (gate_break_type == ATTACK_GATE_TYPE_1_2_M_3_4) Gates::IsCanPutAllLayer1(true);
}

void CityWallCompleteScript::showPart(Object& part, PartState state) {
  const bool isWhole = state == PartState::Whole;
  for (const auto& [name, isShown] :
      {std::pair{"Wall", isWhole}, {"Ruin", !isWhole}, {"BreakWallAnimParent", state == PartState::Falling}})
    if (const Ref<Object> shown = part.child(name)) shown->setActive(isShown);
}

void CityWallCompleteScript::GroupBreak() {
  isGateBreak = true;
  for (const Ref<Object>& part : breaches_) showPart(*part, PartState::Falling);
  EventHelper::Do(OnDoorBreak);
}

void CityWallCompleteScript::GateBreakOver() {
  isGateBreak = true;
  for (const Ref<Object>& part : breaches_) showPart(*part, PartState::Ruined);
  EventHelper::Do(OnDoorBreakFinished);
}

std::optional<vec3> CityWallCompleteScript::GetGatePos() const {
  if (!gate_point || !Gates::IsHasGate()) return std::nullopt;
  return gate_point->transform.position();
}

void CityWallCompleteScript::SetShowSkipUI(bool show) {
  is_skip = false;
  battleHooks().showSkip(show);
}

// --- Places for heroes.

bool CityWallCompleteScript::CheckPutHeroInCity(vec3 worldPos) const {
  constexpr vec2 kHalf{2.5f, 5};
  return std::ranges::any_of(breaches_, [&](const Ref<Object>& part) {
    const Ref<Object> place = part->child(kPlace);
    if (!place) return false;
    const vec3 way = glm::abs(worldPos - place->transform.position());
    return way.x < kHalf.x && way.z < kHalf.y;
  });
}

void CityWallCompleteScript::ShowPutHeroRect(bool is_show) {
  for (const Part part : kBreaks[ATTACK_GATE_TYPE_1_2_M_3_4])
    if (const Ref<Object> place = this->*part ? (this->*part)->child(kPlace) : nullptr)
      place->setActive(is_show && std::ranges::count(breaches_, this->*part) > 0);
}

void CityWallCompleteScript::DisapperPutHeroRect() {
  for (const Ref<Object>& part : breaches_)
    if (const Ref<Object> place = part->child(kPlace)) fadeOut(*place);
}

void CityWallCompleteScript::OutCityDisapperRect() {
  if (const Ref<Object> place = findObject("OutCityPutArea")) fadeOut(*place);
}

const MemberTable<CityWallCompleteScript, ICityGate> kCityWallCompleteScript =
    Members<&CityWallCompleteScript::WallMeshRenderer, &CityWallCompleteScript::wall_group_1,
        &CityWallCompleteScript::wall_group_2, &CityWallCompleteScript::gate_group,
        &CityWallCompleteScript::wall_group_3, &CityWallCompleteScript::wall_group_4,
        &CityWallCompleteScript::gate_point, &CityWallCompleteScript::ShowPutHeroRect,
        &CityWallCompleteScript::DisapperPutHeroRect>{};

const MemberTable<CityWallRuinScript> kCityWallRuinScript = {};

}  // namespace Ostra
