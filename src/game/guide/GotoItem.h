#pragma once

#include <memory>
#include <string>
#include <vector>

#include "guide/FindGameObject.h"
#include "reflection/Type.h"
#include "scenes/GameSceneBase.h"

namespace Ostra {

struct GotoTableItem;

enum class GotoType : int32_t { SelectBuild = 1, OpenUI, SelectPVETrialLevel, SelectObstacles, SpecialRules };

// A destination to which the player can be led, such as a screen, a building or a hero. Many destinations are rows of
// the table Goto.
struct GotoItemBase {
  GotoItemBase() = default;
  GotoItemBase(Ostra::GotoType type, KvLib::GameSceneType scene) : GotoType(type), GameSceneType(scene) {}
  explicit GotoItemBase(const GotoTableItem& row);
  virtual ~GotoItemBase() = default;

  std::string ListID;  // id of the destination in the table Goto; empty: the destination isn't in this table
  Ostra::GotoType GotoType = {};
  KvLib::GameSceneType GameSceneType = {};  // None: the current scene. InternalScene: the hall in the city.
};

// One or more screens that open one after the other.
struct GotoItem_OpenUI : GotoItemBase {
  GotoItem_OpenUI() : GotoItemBase(Ostra::GotoType::OpenUI, {}) {}
  explicit GotoItem_OpenUI(const GotoTableItem& row);
  GotoItem_OpenUI(KvLib::GameSceneType scene, const std::string& uiID, Value param, FindGameObjectParam find = {});
  GotoItem_OpenUI(
      KvLib::GameSceneType scene, const std::string& uiID, const std::string& param, FindGameObjectParam find = {});

  std::vector<std::string> UIID;
  // For each screen in UIID: its parameter, and the path of an object on it that is highlighted. Both may be empty. A
  // screen that opens gets the whole list of parameters; a screen that is already open gets only its own parameter.
  std::vector<Value> OpenUIParam;
  std::vector<FindGameObjectParam> FindParam;
  bool NotCloseOtherUIs = false;
};

// One of the player's buildings, or the shop that sells it.
struct GotoItem_SelectBuild : GotoItemBase {
  // Decides which building is selected, or whether the shop opens.
  enum class BuildStatus : int32_t {
    All,       // a building with a level that matches BuildLevel; if there is none, the shop opens
    Building,  // the building of the type BuildTID with the lowest level; see also ConditionLevel
    Idle,      // the same as Building
    Short      // always the shop, because the player needs more buildings of this kind
  };

  GotoItem_SelectBuild() : GotoItemBase(Ostra::GotoType::SelectBuild, KvLib::GameSceneType::PlayerScene) {}
  explicit GotoItem_SelectBuild(const GotoTableItem& row);

  std::string BuildTID;
  std::string ComparisonOperators;  // how the building's level must compare with BuildLevel: "=", "≤" or "≥"
  int32_t BuildLevel = 0;
  // For the status Building or Idle: prefers a building below this level that isn't under construction.
  int32_t ConditionLevel = 0;
  BuildStatus _BuildStatus = BuildStatus::All;
};

// An obstacle in the city, such as a tree. If there is none of this kind, another obstacle is chosen.
struct GotoItem_SelectObstacles : GotoItemBase {
  GotoItem_SelectObstacles() : GotoItemBase(Ostra::GotoType::SelectObstacles, KvLib::GameSceneType::PlayerScene) {}
  explicit GotoItem_SelectObstacles(const GotoTableItem& row);
  std::string ObstaclesTID;
};

// A trial level. There are none yet, so Goto fails.
struct GotoItem_SelectPVETrialLevel : GotoItemBase {
  GotoItem_SelectPVETrialLevel() : GotoItemBase(Ostra::GotoType::SelectPVETrialLevel, {}) {}
  explicit GotoItem_SelectPVETrialLevel(const GotoTableItem& row);
  std::string PName;
};

// A hero that can still rise in level or stars.
struct GotoItem_SpecialRules : GotoItemBase {
  GotoItem_SpecialRules() : GotoItemBase(Ostra::GotoType::SpecialRules, {}) {}
  explicit GotoItem_SpecialRules(const GotoTableItem& row);
  std::string SpecialType;  // "herolevelup" or "herostarup"
  // Param2 limits the heroes. For "herolevelup", the hero must be below this level. For "herostarup", the hero must
  // have at most this many stars. Param3 and Param4 aren't used.
  std::string Param2, Param3, Param4;
};

struct GotoItemHelper {
  // Returns null and logs an error if the row has an unknown type.
  static std::shared_ptr<GotoItemBase> ToGotoItemBase(const GotoTableItem& row);

  // Converts a text such as "CLASS#{'Page':1}" to the parameter of a screen. For screens written in Lua, CLASS is a Lua
  // class; for others, a C++ struct. An empty text gives an empty value. If there is no "#", no such class or no valid
  // JSON behind "#", reports an error and returns an empty value.
  static Value StringToParam(const std::string& uiID, const std::string& text);
  static std::string ParamToString(const Value& param);  // returns an empty text for Lua classes
};

}  // namespace Ostra
