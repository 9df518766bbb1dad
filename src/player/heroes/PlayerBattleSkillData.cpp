#include "heroes/PlayerBattleSkillData.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/Hooks.h"
#include "core/Session.h"
#include "heroes/BuildingAddress.h"
#include "heroes/LineupData.h"
#include "net/messages/Heroes.h"
#include "state/CityHooks.h"
#include "state/GameRules.h"
#include "state/PlayerData.h"
#include "state/PlayerDataReset.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/SpellTableItem.h"
#include "tables/TableHelper.h"
#include "tables/townhall_levelsTableItem.h"

namespace Ostra {

namespace {

constexpr const char* kComplete = "C2S_Upgrade_Spell_Complete";
constexpr const char* kCompleteForGems = "C2S_Upgrade_Spell_Complete_Gem";

// The messages for the player if the server refuses to finish the upgrade of a tactic.
struct RefusalMessage {
  const char *messageType, *reason, *text;
};
constexpr RefusalMessage kRefusalMessages[] = {
    {kComplete, "-110", "UpgradeSpellCompleteServerError_03"},
    {kComplete, "-111", "UpgradeSpellCompleteServerError_01"},
    {kComplete, "-112", "UpgradeSpellCompleteServerError_02"},
    {kCompleteForGems, "-101", "UpgradeSpellCompleteServerError_05"},
    {kCompleteForGems, "-111", "UpgradeSpellCompleteServerError_01"},
    {kCompleteForGems, "-112", "UpgradeSpellCompleteServerError_02"},
    {kCompleteForGems, "-117", "UpgradeSpellCompleteServerError_04"},
    {kCompleteForGems, "-119", "UpgradeSpellCompleteServerError_06"},
};

void alert(const char* text) { hooks().driftAlert(LanguageManager::GetLanguageText(text)); }
auto& channel() { return SendJsonDataToServerHelper::Instance(); }

const PlayerDataReset kTactics = PlayerDataReset::of<PlayerBattleSkillData>();

}  // namespace

PlayerBattleSkillData::PlayerBattleSkillData() {
  channel().OnResponseExInfoType += {this, &PlayerBattleSkillData::handleRefused};
}
PlayerBattleSkillData::~PlayerBattleSkillData() = default;

bool PlayerBattleSkillData::IsHaveCouldStudySkill() const {
  if (!IsInit()) return false;
  const int32_t techLab = cityHooks().buildingLevel("TID_BUILDING_KEJISUO");
  std::string_view last;
  for (const SpellTableItem& row : ExcelData::GetSpellDic()) {
    const std::string_view name = row.ClientCodename;
    if (name == last) continue;
    last = name;
    const auto held = GetDataByKey(std::string(name));
    const SpellTableItem* const next = TableHelper::GetSpellByLevel(name, (held ? held->Skill_Level() : 0) + 1);
    if (next && next->TechLab_level <= techLab) return true;
  }
  return false;
}

int32_t PlayerBattleSkillData::GetMaxSkillCount() const {
  const townhall_levelsTableItem* const townHall = GameUtility::townHallRow();
  return townHall ? townHall->SpellNum : 0;
}

std::shared_ptr<BattleSkillData> PlayerBattleSkillData::studied() const {
  return IsStudingSkill() && StudyLevel > 0 && IsInit() ? GetDataByKey(StudySkillKey) : nullptr;
}

void PlayerBattleSkillData::StartStudySkill(
    const std::string& name, int32_t level, WallTime startTime, int32_t length) {
  StudySkillKey = name;
  StudyLevel = level;
  StudyTime.StartTime = startTime;
  StudyTime.FinishTime = startTime + std::chrono::seconds(length);
  StudyTime.OnFinish = {this, &PlayerBattleSkillData::OnStudyFinish};
  StudyTime.Start();
}

void PlayerBattleSkillData::OnStudyFinish() {
  if (!studied() || GameConfigManager::IsGameEditor()) return;
  BuildingAddress::techLab().ask<Json>(
      C2S_Upgrade_Spell_Complete{StudySkillKey}, [this, key = StudySkillKey](const Json&) { finish(key); });
}

bool PlayerBattleSkillData::StudyFinishNow() {
  if (!studied()) return false;
  const WallTime now = session().serverNow();
  const int32_t price = GameUtility::Time2Gem(std::chrono::duration<double>(StudyTime.GetLeftTime(now)).count());
  if (GameData::PlayerData::Instance().Gem() < price) {
    alert("Panel_DriftMessage_NoEnoughGem");
    return false;
  }
  BuildingAddress::techLab().ask<Json>(
      C2S_Upgrade_Spell_Complete_Gem{price}, [this, key = StudySkillKey](const Json&) { finish(key); }, now);
  return true;
}

void PlayerBattleSkillData::StopStudy() {
  if (!studied()) return;
  BuildingAddress::techLab().send(C2S_Upgrade_Spell_Give_Up{StudySkillKey});
  clear();
}

// Upgrades the tactic to the studied level. If the attack lineup has a free slot, adds the tactic to it.
void PlayerBattleSkillData::finish(const std::string& key) {
  if (StudySkillKey != key) return;  // the study has ended in the meantime
  if (const auto tactic = studied()) {
    tactic->UpdateSkillInfo(StudyLevel);
    auto& lineups = GameData::LineupData::Instance();
    const auto chosen = lineups.GetSpells(BattleLineupType::Attack);
    if (chosen && !tactic->IsSelect && static_cast<int32_t>(chosen->size()) < GetMaxSkillCount()) {
      tactic->IsSelect = true;
      lineups.AddSpells(BattleLineupType::Attack, StudySkillKey);
    }
  }
  clear();
}

GameData::DataOperateResult PlayerBattleSkillData::Clear() {
  clear();
  return DataDictionary::Clear();
}

void PlayerBattleSkillData::clear() {
  StudySkillKey.clear();
  StudyLevel = 0;
  StudyTime.StopNow();
  EventHelper::Do(OnSkillUpdate);
}

void PlayerBattleSkillData::handleRefused(const std::string& messageType, const std::string& reason) {
  for (const RefusalMessage& refusal : kRefusalMessages)
    if (messageType == refusal.messageType && reason == refusal.reason) alert(refusal.text);
}

const MemberTable<PlayerBattleSkillData> kPlayerBattleSkillData = {
    GameData::DictionaryMembers<PlayerBattleSkillData>{},
    Members<&PlayerBattleSkillData::Instance, &PlayerBattleSkillData::OnSkillUpdate,
        &PlayerBattleSkillData::StudySkillKey, &PlayerBattleSkillData::StudyLevel, &PlayerBattleSkillData::StudyTime,
        &PlayerBattleSkillData::IsStudingSkill, &PlayerBattleSkillData::IsHaveCouldStudySkill,
        &PlayerBattleSkillData::GetMaxSkillCount, &PlayerBattleSkillData::StartStudySkill,
        &PlayerBattleSkillData::StudyFinishNow, &PlayerBattleSkillData::StopStudy>{},
};

}  // namespace Ostra
