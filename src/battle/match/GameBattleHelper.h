#pragma once

#include "match/BattleSceneParam.h"
#include "match/Stages.h"

namespace Ostra {

// Creates the parameters for each kind of battle. It also has small functions for the screens of a battle.
class GameBattleHelper {
public:
  template <class T>
  static std::shared_ptr<T> FillBattleData_PVP(BattleModeType mode, const Json& match) {
    return fill<T>(mode, &fillPvp, match);
  }

  // Battles with heroes only, without a city. If `isEnterBattle` is false, the attacker and the defender have no
  // heroes.
  template <class T>
  static std::shared_ptr<T> FillBattleData_Arena(bool isEnterBattle, const Json& selfArena, const Json& oppArena) {
    return fill<T>(BattleModeType::Arena, &fillArena, isEnterBattle, selfArena, oppArena);
  }
  template <class T>
  static std::shared_ptr<T> FillBattleData_Performing(bool isEnterBattle, const Json& selfArena, const Json& oppArena) {
    return fill<T>(BattleModeType::Preforming, &fillPerforming, isEnterBattle, selfArena, oppArena);
  }

  // Battles against a stage. Each function reads the stages of one table. `id`: id of the stage in that table.
  template <class T>
  static std::shared_ptr<T> FillBattleData_PVEByPVE_LEVELTable(BattleModeType mode, const std::string& id) {
    return fill<T>(mode, &Stages::level, id);
  }
  template <class T>
  static std::shared_ptr<T> FillBattleData_PVEByPlunderStageTable(BattleModeType mode, const std::string& id) {
    return fill<T>(mode, &Stages::plunder, id);
  }
  template <class T>
  static std::shared_ptr<T> FillBattleData_PVEByQuestStageTable(BattleModeType mode, const std::string& id) {
    return fill<T>(mode, &Stages::quest, id);
  }
  template <class T>
  static std::shared_ptr<T> FillBattleData_PVEByStageTableItem(BattleModeType mode, const std::string& id) {
    return fill<T>(mode, &Stages::story, id);
  }
  template <class T>
  static std::shared_ptr<T> FillBattleData_PVEByStageEvent(BattleModeType mode, const std::string& id) {
    return fill<T>(mode, &Stages::event, id);
  }
  template <class T>
  static std::shared_ptr<T> FillBattleData_PVEByPVE_Challenge_Mission(BattleModeType mode, const std::string& id) {
    return fill<T>(mode, &Stages::challenge, id);
  }
  template <class T>
  static std::shared_ptr<T> FillBattleData_PVEByExamineTableItem(BattleModeType mode, const std::string& id) {
    return fill<T>(mode, &Stages::examine, id);
  }
  // A tutorial battle with lent heroes.
  template <class T>
  static std::shared_ptr<T> FillBattleData_GuideBattleTableItem(
      BattleModeType mode, const std::string& id, const std::vector<std::shared_ptr<HeroData>>& heroes) {
    return fill<T>(mode, &Stages::guide, id, heroes);
  }

  // Creates the parameters for the replay of a report. `attacker` describes the attacker, and also contains the heroes
  // of the defender. `city` is the defender's city.
  static std::shared_ptr<BattleSceneParam> FillBattleData_Report(const Json& attacker, const Json& city);

  static std::shared_ptr<GameBattle::BattleAttackerItem> GetPlayerBattleUnitModel(BattleLineupType lineup);
  static void FillPlayerInfo(GameBattle::BattleAttackerItem& attacker);

  static int32_t NextSearchCost();  // price in gold of another opponent; the first opponent is free
  static bool IsReSearchEnemy();    // whether the player can pay for the next search; if not, tells them why
  static std::string GetBuildBombEffect(int32_t gridW, int32_t gridH);

  enum class ConsumeType : int32_t { ActionPoints, Gold, Food };
  static std::string GetIconName(int32_t consumeType);
  static bool IsResEnough(int32_t consumeType, int32_t consumeNum, std::string& shortage);
  static bool GetHeroBattleAutoSkill(int64_t heroGuid);
  // Returns whether an attack on the player is being replayed. Then a defeat of the attacker is a victory.
  static bool IsOwnDefence();

private:
  template <class T, class Fill, class... What>
  static std::shared_ptr<T> fill(BattleModeType mode, Fill* fill, const What&... what) {
    auto param = std::make_shared<T>();
    param->BattleMode = mode;
    fill(*param, what...);
    return param;
  }
  static void fillPvp(BattleSceneParam& param, const Json& match);
  static void fillArena(BattleSceneParam& param, bool isEnterBattle, const Json& selfArena, const Json& oppArena);
  static void fillPerforming(BattleSceneParam& param, bool isEnterBattle, const Json& selfArena, const Json& oppArena);
};

}  // namespace Ostra
