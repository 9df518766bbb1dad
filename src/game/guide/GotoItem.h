#pragma once

#include <memory>
#include <string>
#include <vector>

#include "guide/FindGameObject.h"
#include "scenes/GameSceneBase.h"
#include "values/Type.h"

namespace Ostra {

struct GotoTableItem;

enum class GotoType : int32_t { SelectBuild = 1, OpenUI, SelectPVETrialLevel, SelectObstacles, SpecialRules };

// Somewhere that a player can be led to: a row of the table Goto, or one that is made in code.
struct GotoItemBase {
  GotoItemBase() = default;
  GotoItemBase(Ostra::GotoType type, KvLib::GameSceneType scene) : GotoType(type), GameSceneType(scene) {}
  explicit GotoItemBase(const GotoTableItem& row);
  virtual ~GotoItemBase() = default;

  std::string ListID;  // of its row; empty: it has none
  Ostra::GotoType GotoType = {};
  KvLib::GameSceneType GameSceneType = {};  // None: wherever he is. InternalScene: the hall
};

// Screens, one after another.
struct GotoItem_OpenUI : GotoItemBase {
  GotoItem_OpenUI() : GotoItemBase(Ostra::GotoType::OpenUI, {}) {}
  explicit GotoItem_OpenUI(const GotoTableItem& row);
  GotoItem_OpenUI(KvLib::GameSceneType scene, const std::string& uiID, Value param, FindGameObjectParam find = {});
  GotoItem_OpenUI(
      KvLib::GameSceneType scene, const std::string& uiID, const std::string& param, FindGameObjectParam find = {});

  std::vector<std::string> UIID;
  // For each of them: what it is opened with, and what is shown to the player there. Either may be nothing.
  std::vector<Value> OpenUIParam;
  std::vector<FindGameObjectParam> FindParam;
  bool NotCloseOtherUIs = false;
};

// One of the player's buildings; if he has none such, the shop that sells it.
struct GotoItem_SelectBuild : GotoItemBase {
  enum class BuildStatus : int32_t { All, Building, Idle, Short };  // Short: he has too few, and is to buy one

  GotoItem_SelectBuild() : GotoItemBase(Ostra::GotoType::SelectBuild, KvLib::GameSceneType::PlayerScene) {}
  explicit GotoItem_SelectBuild(const GotoTableItem& row);

  std::string BuildTID;
  std::string ComparisonOperators;  // how its level compares with BuildLevel: "=", "≤" or "≥"
  int32_t BuildLevel = 0;
  int32_t ConditionLevel = 0;  // that it hasn't reached, if its status is Building or Idle
  BuildStatus _BuildStatus = BuildStatus::All;
};

struct GotoItem_SelectObstacles : GotoItemBase {
  GotoItem_SelectObstacles() : GotoItemBase(Ostra::GotoType::SelectObstacles, KvLib::GameSceneType::PlayerScene) {}
  explicit GotoItem_SelectObstacles(const GotoTableItem& row);
  std::string ObstaclesTID;
};

struct GotoItem_SelectPVETrialLevel : GotoItemBase {
  GotoItem_SelectPVETrialLevel() : GotoItemBase(Ostra::GotoType::SelectPVETrialLevel, {}) {}
  explicit GotoItem_SelectPVETrialLevel(const GotoTableItem& row);
  std::string PName;
};

// A hero who could grow.
struct GotoItem_SpecialRules : GotoItemBase {
  GotoItem_SpecialRules() : GotoItemBase(Ostra::GotoType::SpecialRules, {}) {}
  explicit GotoItem_SpecialRules(const GotoTableItem& row);
  std::string SpecialType;             // "herolevelup" or "herostarup"
  std::string Param2, Param3, Param4;  // Param2: up to which level, or how many stars
};

struct GotoItemHelper {
  static std::shared_ptr<GotoItemBase> ToGotoItemBase(const GotoTableItem& row);  // none, and reported, for no kind

  // What a screen is opened with, as a text: "CLASS#{'Page':1}". Those of the module's screens are classes of the
  // module, others records of the client. None, and reported, for anything else.
  static Value StringToParam(const std::string& uiID, const std::string& text);
  static std::string ParamToString(const Value& param);  // of a record of the client; empty for anything else
};

}  // namespace Ostra
