#pragma once

#include "match/BattleSceneParam.h"

namespace Ostra {

// Fills the parameters of each kind of battle, and answers small questions before one.
class GameBattleHelper {
public:
  template <class T>
  static std::shared_ptr<T> FillBattleData_PVP(BattleModeType mode, const Json& match) {
    return fill<T>([&](BattleSceneParam& param) { fillPvp(param, mode, match); });
  }

  // A battle to be shown again, as its report has both sides.
  static std::shared_ptr<BattleSceneParam> FillBattleData_Report(const Json& attacker, const Json& city);

  static std::shared_ptr<GameBattle::BattleAttackerItem> GetPlayerBattleUnitModel(BattleLineupType lineup);
  static void FillPlayerInfo(GameBattle::BattleAttackerItem& attacker);

  static bool IsReSearchEnemy();  // the next search can be paid; else the player reads why not
  static std::string GetBuildBombEffect(int32_t gridW, int32_t gridH);

  enum class ConsumeType : int32_t { ActionPoints, Gold, Food };
  static std::string GetIconName(int32_t consumeType);
  static bool IsResEnough(int32_t consumeType, int32_t consumeNum, std::string& shortage);
  static bool GetHeroBattleAutoSkill(int64_t heroGuid);

private:
  template <class T, class Fill>
  static std::shared_ptr<T> fill(const Fill& fill) {
    auto param = std::make_shared<T>();
    fill(*param);
    return param;
  }
  static void fillPvp(BattleSceneParam& param, BattleModeType mode, const Json& match);
};

}  // namespace Ostra
