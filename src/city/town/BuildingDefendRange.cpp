#include "town/BuildingDefendRange.h"

#include "ground/GridQueries.h"
#include "heroes/HeroData.h"
#include "heroes/PlayerHeroData.h"
#include "state/UserBuffManager.h"
#include "tables/EffectTableItem.h"
#include "tables/ExcelData.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"

namespace Ostra {

namespace {

// Widths of the ring meshes for the maximum and the minimum attack range.
constexpr float kMaxLayer = 5.12f, kMinLayer = 2.56f;

// Returns the additional range of a building on high ground. If the row of the table Effect has several values for the
// range, the last value counts.
float bonusOf(const buildingsTableItem& row, int32_t height) {
  const std::string_view name = height == 3 ? row.Level2Effect : height == 6 ? row.Level3Effect : "";
  const EffectTableItem* const effect = name.empty() || name == "-1" ? nullptr : ExcelData::GetEffectTableItem(name);
  float bonus = 0;
  constexpr int32_t kEntries = 5;
  for (int32_t i = 0; effect && i < kEntries && !effect->GetAttIdByIndex(i).empty(); ++i) {
    if (effect->GetAttIdByIndex(i) != "AttackDistance") continue;
    const float value = effect->GetValueByIndex(i);
    if (effect->GetFormulaByIndex(i) == "1") bonus = value;
    if (effect->GetFormulaByIndex(i) == "2") bonus = value * row.AttackDistance;
  }
  return bonus;
}

// `range` is the size of the ring in the shader, relative to the radius.
void showLayers(std::initializer_list<Ref<Object>> layers, float meshSize, float radius, vec3 center, float range = 2) {
  for (const Ref<Object>& layer : layers) {
    if (!layer) continue;
    layer->setActive(radius > 0);
    layer->transform.setLocalScale(vec3(vec2(2 * radius / meshSize), 1));
    const std::shared_ptr<Material> material = layer->component<Renderer>()->material();
    material->set("_Range", range * radius);
    material->set("_CenterX", center.x);
    material->set("_CenterY", center.z);
    material->set("_MapX", ground().basePoint.x);
    material->set("_MapY", ground().basePoint.y);
    material->set("_MainTex2", ground().texture);
  }
}

}  // namespace

void BuildingDefendRange::ShowDefendRange(bool isTrue, Ref<BuildingInfo> info) {
  const bool isShown = isTrue && info && computeRange(*info);
  buildInfo_ = nullptr;
  object().setActive(isShown);
  if (isShown) SetDefendRange(info);
}

bool BuildingDefendRange::computeRange(const BuildingInfo& info) {
  min_attackRange = 0;
  if (info.GetTID() == BuildTID::ShenJiang) {
    const auto& heroes = GameData::PlayerHeroData::Instance();
    const auto hero = heroes.IsInit() ? heroes.GetDataByKey(info.AssociateHeroKey) : nullptr;
    if (!hero || !hero->IsDefense1Status()) return false;
    max_attackRange = hero->EnemyInnerAlertDistance;
    return true;
  }
  if (info.data->BuildingType != BuildingDataType::Normal) return false;
  const buildingsTableItem* const row = TableHelper::GetBuildByTIDLevel(info.data->tid, info.data->level);
  if (!row || row->AttackDistance <= 0) return false;
  const auto cell = GridQueries::GetGridInfo(info.A, info.B, true);
  const float reach = row->AttackDistance + bonusOf(*row, cell->GetGridHeightLevel());
  max_attackRange = static_cast<float>(
      UserBuff::UserBuffManager::Instance().GetBuffItem(UserBuff::BuffAction::BuildingAttackRange).applyWhole(reach));
  min_attackRange = row->MinAttackRange;
  isCrossLayer_ = row->CrossLayerBuff == 1;
  return true;
}

void BuildingDefendRange::SetDefendRange(Ref<BuildingInfo> info) {
  buildInfo_ = info;
  if (info && info->Build) follow();
}

void BuildingDefendRange::onLate() {
  if (buildInfo_ && buildInfo_->Build) follow();
}

void BuildingDefendRange::follow() {
  const vec3 middle = buildInfo_->Build->transform.position(), center = GridQueries::GetGridPos(middle);
  const int32_t height = GridQueries::GetGridHeight(middle.x, middle.z);
  transform().setPosition(middle - vec3(0, height, 0));
  showLayers({MaxRange0, MaxRange1, MaxRange2}, kMaxLayer, max_attackRange, center);
  const bool isRaised = height == 3 || height == 6;
  showLayers({MinRange0, MinRange1, MinRange2}, kMinLayer, min_attackRange, center, isCrossLayer_ && isRaised ? 4 : 2);
}

const MemberTable<BuildingDefendRange> kBuildingDefendRange =
    Members<&BuildingDefendRange::MaxRange0, &BuildingDefendRange::MaxRange1, &BuildingDefendRange::MaxRange2,
        &BuildingDefendRange::MinRange0, &BuildingDefendRange::MinRange1, &BuildingDefendRange::MinRange2>{};

}  // namespace Ostra
