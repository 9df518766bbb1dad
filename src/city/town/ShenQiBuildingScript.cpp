#include "town/ShenQiBuildingScript.h"

#include <algorithm>

#include "assets/AssetItemManagers.h"
#include "core/WEFTHelper.h"
#include "tables/ExcelData.h"
#include "tables/UserShenqiTableItem.h"

namespace Ostra {

void ShenQiBuildingScript::SetData(const std::string& shenqiListID, int32_t effectLayer) {
  if (shenqiListID == lastID_) return;
  lastID_ = shenqiListID;
  if (!ExcelData::HasUserShenqiListID(shenqiListID)) return;
  const UserShenqiTableItem& row = *ExcelData::GetUserShenqiTableItem(shenqiListID);
  showPedestal(std::string(row.ShowModelLow));
  if (lastEffectName_ == row.ShowModelHigh) return;
  WEFTHelper::Destroy(lastEffect_);
  lastEffectName_ = std::string(row.ShowModelHigh);
  const auto effect = AssetItemManager_ParticleForBattle::Instance().GetAssetItem(lastEffectName_);
  lastEffect_ = WEFTHelper::AddChild(texiaoguadian, effect, false);
  if (effectLayer != -1) WEFTHelper::SetLayer(lastEffect_, effectLayer);
}

void ShenQiBuildingScript::showPedestal(const std::string& name) {
  constexpr vec3 kAway{-10000, 0, 0}, kHere{0};
  if (lastShowShenqiDizuo && lastShowShenqiDizuo->name == name) return;
  if (lastShowShenqiDizuo) lastShowShenqiDizuo->transform.setLocalPosition(kAway);
  const auto found = std::ranges::find_if(Dizuos, [&](const auto& each) { return each && each->name == name; });
  lastShowShenqiDizuo = found == Dizuos.end() ? nullptr : *found;
  if (!lastShowShenqiDizuo) return Log::error("未找到{}", name);
  lastShowShenqiDizuo->transform.setLocalPosition(kHere);
}

void ShenQiBuildingScript::Hide() { WEFTHelper::Destroy(lastEffect_); }

const MemberTable<ShenQiBuildingScript> kShenQiBuildingScript =
    Members<&ShenQiBuildingScript::Dizuos, &ShenQiBuildingScript::lastShowShenqiDizuo,
        &ShenQiBuildingScript::texiaoguadian, &ShenQiBuildingScript::SetData, &ShenQiBuildingScript::Hide>{};

}  // namespace Ostra
