#include "fight/Trials.h"

#include <charconv>

#include "fight/Fight.h"
#include "match/BattleState.h"
#include "modes/StageScene.h"
#include "tables/ExcelData.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/QuestStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"

namespace Ostra {

namespace {

constexpr StageMode kCamps{BattleModeType::PlunderMonster, KvLib::GameSceneType::PlunderMonsterScene, &Stages::plunder};

class TrialScene : public StageScene {
public:
  using StageScene::StageScene;
  void BattleStart() override { BattleScene::BattleStart(); }

protected:
  void onBattleOver(bool, BattleEndStyle) override {}
};

// A stage's map is a drawing with the level of its defenders: "camp_8".
int32_t levelOf(std::string_view map) {
  int32_t level = 0;
  const std::string_view digits = map.substr(map.rfind('_') + 1);
  std::from_chars(digits.data(), digits.data() + digits.size(), level);
  return level;
}

}  // namespace

// Where only tactics are cast, somebody has to aim them.
std::vector<Trial> Trial::all() {
  std::vector<Trial> trials;
  const auto add = [&](const StageMode* mode, const auto& table, auto map) {
    for (const auto& row : table) {
      if constexpr (requires { row.BattleType; })
        if (static_cast<BattleStyle>(row.BattleType) == BattleStyle::SpellBattle) continue;
      trials.push_back({mode, std::string(row.ListID), levelOf((row.*map).view())});
    }
  };
  using enum BattleModeType;
  add(StageMode::of(WorldMapStagePve), ExcelData::GetStageDic(), &StageTableItem::StageFile);
  add(StageMode::of(ZivozideThreeArmyPve), ExcelData::GetPVE_Challenge_MissionDic(),
      &PVE_Challenge_MissionTableItem::StageFile);
  add(StageMode::of(MissionEventStagePve), ExcelData::GetStageEventDic(), &StageEventTableItem::StageFile);
  add(StageMode::of(EventStagePev), ExcelData::GetQuestStageDic(), &QuestStageTableItem::StageFile);
  add(StageMode::of(PVE), ExcelData::GetPVE_LEVELDic(), &PVE_LEVELTableItem::level_file);
  add(&kCamps, ExcelData::GetPlunderStageDic(), &PlunderStageTableItem::StageFile);
  return trials;
}

Trial::Result Trial::fight(const std::function<void()>& step, int32_t seed) const {
  const auto param = std::make_shared<BattleSceneParam>();
  param->BattleMode = mode->mode;
  mode->fill(*param, id);
  param->RandomSeed = seed;
  Fight fight(step);
  fight.begin(std::make_shared<TrialScene>(*mode), param);
  if (param->BattleStyle == BattleStyle::MercenaryBattle) fight.sendLent();
  fight.play(Fight::together());
  return {battleState().BattleStar, battleState().seconds()};
}

}  // namespace Ostra
