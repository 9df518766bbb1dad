#include "state/HintSystemManager.h"

#include "core/KvEventManager.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerFeatData.h"
#include "state/CityHooks.h"
#include "state/PlayerData.h"
#include "state/PlayerDataReset.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"

namespace Ostra {

const PlayerDataReset kHints = PlayerDataReset::of<HintSystemManager>();

void HintSystemManager::Clear() {
  reset(Feat_LevelUp_Hint, Feat_SelectHero_Hint, Feat_Event_Hint, Feat_Law_Hint, MonthSigin_Hint, monthCard_,
      firstCharge_, playerExplorerStage_);
}

void HintSystemManager::set(bool& hint, bool isShown) {
  hint = isShown;
  KvEventManager::Inst().CallEvent("Panel_Feat.ShowButtonHint");
}

void HintSystemManager::CheckFeatLevelUpHint() {
  const std::string next = std::to_string(player().FeatLevel() + 1);
  const auto& feats = HotScriptClassMapping::PlayerFeatData;
  const bool isReady =
      feats && ExcelData::HasFeat_levelListID(next) &&
      feats->IsAllReady(std::make_shared<Feat_levelTableItem>(*ExcelData::GetFeat_levelTableItem(next)));
  set(Feat_LevelUp_Hint, isReady);
}

void HintSystemManager::CheckFeatSelectHeroHint() { set(Feat_SelectHero_Hint, player().CheckHasSelectHero()); }

void HintSystemManager::CheckFeatEventHint() {
  const auto isUnlocked = [] { return UnlockFunctionHelper::LockTextIdOfRank("Button_goverment").empty(); };
  set(Feat_Event_Hint, player().fp() >= player().max_fp() && isUnlocked());
}

void HintSystemManager::CheckFeatLawHint() {
  set(Feat_Law_Hint, player().GetLawNum() > 0 && cityHooks().isFeatLawReady());
}

const MemberTable<HintSystemManager> kHintSystemManager = Members<&HintSystemManager::Instance,
    &HintSystemManager::Feat_LevelUp_Hint, &HintSystemManager::Feat_SelectHero_Hint,
    &HintSystemManager::Feat_Event_Hint, &HintSystemManager::Feat_Law_Hint, &HintSystemManager::MonthSigin_Hint,
    &HintSystemManager::MonthCard_Hint, &HintSystemManager::FirstCharge_Hint, &HintSystemManager::PlayerExplorerStage,
    &HintSystemManager::CheckFeatLevelUpHint, &HintSystemManager::CheckFeatSelectHeroHint,
    &HintSystemManager::CheckFeatEventHint, &HintSystemManager::CheckFeatLawHint,
    &HintSystemManager::SetMontCardRedHint, &HintSystemManager::SetFirstChargeRedHint,
    &HintSystemManager::SetPlayerExplorerStageHint>{};

}  // namespace Ostra
