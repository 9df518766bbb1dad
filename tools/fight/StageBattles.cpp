#include "fight/StageBattles.h"

#include <ranges>

#include "fight/Fight.h"
#include "match/BattleState.h"
#include "match/GameBattleHelper.h"
#include "modes/StageScene.h"
#include "rules/Stages.h"
#include "tables/ExcelData.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/QuestStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"

namespace Ostra {

namespace {

constexpr StageModeConfig kCamps{BattleModeType::PlunderMonster, KvLib::GameSceneType::PlunderMonsterScene,
    &GameBattleHelper::FillBattleData_PVEByPlunderStageTable<BattleSceneParam>};

class UnreportedStageScene : public StageScene {
public:
  using StageScene::StageScene;
  void BattleStart() override { BattleScene::BattleStart(); }

protected:
  void onBattleOver(bool, BattleEndStyle) override {}
  bool awaitsAnswer() const override { return false; }
};

}  // namespace

std::vector<StageBattle> StageBattle::all() {
  std::vector<StageBattle> trials;
  const auto add = [&](const StageModeConfig* mode, auto&& table, auto map) {
    for (const auto& row : table) {
      trials.push_back({mode, std::string(row.ListID), Stages::levelOf((row.*map).view()), rules::mostHeroes(row)});
      if constexpr (requires { row.BattleValue; }) trials.back().strength = row.BattleValue;
      if constexpr (requires { row.IsShowHero; }) trials.back().isLent = !row.IsShowHero;
    }
  };
  using enum BattleModeType;
  // Excludes the tutorial's first battle, which has no mission.
  const auto isOfCampaign = [](const StageTableItem& row) { return !row.Mission.empty(); };
  add(StageModeConfig::of(WorldMapStagePve), ExcelData::GetStageDic() | std::views::filter(isOfCampaign),
      &StageTableItem::StageFile);
  add(StageModeConfig::of(ZivozideThreeArmyPve), ExcelData::GetPVE_Challenge_MissionDic(),
      &PVE_Challenge_MissionTableItem::StageFile);
  add(StageModeConfig::of(MissionEventStagePve), ExcelData::GetStageEventDic(), &StageEventTableItem::StageFile);
  add(StageModeConfig::of(EventStagePev), ExcelData::GetQuestStageDic(), &QuestStageTableItem::StageFile);
  add(StageModeConfig::of(PVE), ExcelData::GetPVE_LEVELDic(), &PVE_LEVELTableItem::level_file);
  add(&kCamps, ExcelData::GetPlunderStageDic(), &PlunderStageTableItem::StageFile);
  return trials;
}

StageBattle::Result StageBattle::fight(const std::function<void()>& step, int32_t seed) const {
  const auto param = mode->fill(mode->mode, id);
  param->RandomSeed = seed;
  Fight fight(step);
  fight.begin(std::make_shared<UnreportedStageScene>(*mode), param);
  if (param->BattleStyle == BattleStyle::MercenaryBattle) fight.deployLentSoldiers();
  fight.play(Fight::oneHeroPerStep());
  return {battleState().BattleStar, battleState().seconds()};
}

}  // namespace Ostra
