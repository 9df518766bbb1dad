#include "town/BuildingAccessoryCtrl.h"

#include <algorithm>

#include "assets/AssetItemManagers.h"
#include "assets/PoolManager.h"
#include "core/WEFTHelper.h"

namespace Ostra {

// Shows or hides the sign for a possible upgrade. The sign has the same size on all buildings.
void BuildingAccessoryCtrl::SetLevelupState(bool state, vec2 posInfo) {
  if (!LevelUpSign) return;
  const vec3 scale = levelupSignScale / transform().localScale().x;
  LevelUpSign->transform.setLocalScale(scale);
  if (LevelUpSign->active() != state) LevelUpSign->setActive(state);
  if (state) LevelUpSign->transform.setLocalPosition(vec3(1 - 0.5f * posInfo.x, 0, 0.5f * posInfo.y - 0.5f) * scale.x);
}

void BuildingAccessoryCtrl::PlayEffect(const std::string& name) {
  if (!EffectPos) return;
  if (const Ref<Object> effect = PoolInstantiater::Show(name, EffectPos->transform.position()))
    effect->setParent(EffectPos, Object::Keep::LocalPlace);
}

void BuildingAccessoryCtrl::RefreshBuffList(const std::vector<std::string>& ids) {
  if (!EffectPos) return;
  for (const std::string& id : ids) {
    if (buffEffectList_.contains(id)) continue;
    const auto effect = AssetItemManager_ParticleForBattle::Instance().GetAssetItem("Building/" + id);
    buffEffectList_[id] = WEFTHelper::AddChild(EffectPos, effect);
  }
  std::vector<std::string> ended;
  for (const auto& [id, effect] : buffEffectList_)
    if (std::ranges::find(ids, id) == ids.end()) ended.push_back(id);
  for (const std::string& id : ended) {
    WEFTHelper::Destroy(buffEffectList_[id]);
    buffEffectList_.erase(id);
  }
}

const MemberTable<BuildingAccessoryCtrl> kBuildingAccessoryCtrl = Members<&BuildingAccessoryCtrl::LevelUpSign,
    &BuildingAccessoryCtrl::EffectPos, &BuildingAccessoryCtrl::levelupSignScale, &BuildingAccessoryCtrl::PlayEffect>{};

}  // namespace Ostra
