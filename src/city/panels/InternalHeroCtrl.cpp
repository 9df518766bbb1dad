#include "panels/InternalHeroCtrl.h"

#include "core/KvEventManager.h"
#include "ground/Ground.h"
#include "heroes/HeroPosHelper.h"
#include "heroes/LineupHelper.h"
#include "heroes/PlayerHeroData.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "state/CityHooks.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Texts.h"
#include "ui/Screens.h"

namespace Ostra {

// --- Events.

void InternalHeroCtrl::onCreated() {
  scriptEvents_ = KvEventManager::Inst().Listen({
      {"InternalHeroCtrl.OnLineDownBattleCard", {this, &InternalHeroCtrl::handleOnLineDownBattleCard}},
      {"InternalHeroCtrl.ShowFollowObject", {this, &InternalHeroCtrl::OnShowBloodUI}},
      {"InternalHeroCtrl.RefreshHeroInfo", {this, &InternalHeroCtrl::OnRefrshHeroInfo}},
      {"InternalHeroCtrl.OnChangeClickPos", {this, &InternalHeroCtrl::OnChangeClickPos}},
  });
  // A new official rank can unlock a slot.
  rankChanges_ = GameData::PlayerData::Instance().OnFeatLevelUp.add([this] { refreshHeros(); });
}

void InternalHeroCtrl::onDestroyed() {
  screens().OnShowUIFinished -= {this, &InternalHeroCtrl::refreshWithBars};
  LineupEditor::onDestroyed();
}

// The hero also leaves the lineups for defence and the arena.
void InternalHeroCtrl::handleOnLineDownBattleCard(const ValueList& id) {
  const auto hero = GameData::PlayerHeroData::Instance().GetDataByKey(id.at(0).whole());
  if (!hero) return;
  const int32_t place = GameData::LineupData::Instance().GetAttackIndex(targetLineupType, hero->GUID);
  LineupHelper::UpdateTargetLineupAndOtherLineup(targetLineupType, 0, place);
  screens().Close("Dialog_HeroDetailInfoUI");
}

void InternalHeroCtrl::OnShowBloodUI(const ValueList& isShown) {
  if (const Ref<Panel_BloodControllerScript> panel = Panel_BloodControllerScript::Instance())
    panel->ShowFollowObject(isShown.at(0).as<bool>());
}

// Updates the heroes in the town hall. If the screen with their name tags isn't open yet, updates the heroes again when
// this screen opens.
void InternalHeroCtrl::OnRefrshHeroInfo(const ValueList&) {
  refreshHeros();
  if (!Panel_BloodControllerScript::Instance())
    screens().OnShowUIFinished += {this, &InternalHeroCtrl::refreshWithBars};
}

void InternalHeroCtrl::refreshWithBars(std::string uiID) {
  if (uiID != "Panel_BloodController") return;
  screens().OnShowUIFinished -= {this, &InternalHeroCtrl::refreshWithBars};
  refreshHeros();
}

// --- Taps.

bool InternalHeroCtrl::acceptsTouches() const { return ground().InInternal; }

bool InternalHeroCtrl::isOpen(int32_t place) const { return HeroPosHelper::GetCoudUsePos(place + 1); }

void InternalHeroCtrl::tapFree(int32_t place) { screens().Show("Dialog_HeroListUI", 1, place + 1); }

void InternalHeroCtrl::tapLocked(int32_t place) {
  const int32_t level = HeroPosHelper::GetLockFeatLevel(place + 1);
  if (GameData::PlayerData::Instance().FeatLevel() >= level) return;
  const Feat_levelTableItem* const row = ExcelData::GetFeat_levelTableItem(std::to_string(level));
  if (row) screens().DriftAlert(textOf("UI_Msg_00", {textOf(row->NameTextID)}));
  cityHooks().goTo("Goto_UnlockPosition");
}

const MemberTable<InternalHeroCtrl, LineupEditor> kInternalHeroCtrl = {};

}  // namespace Ostra
