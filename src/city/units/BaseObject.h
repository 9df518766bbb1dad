#pragma once

#include <memory>
#include <string>

#include "ground/IAttackable.h"
#include "units/UnitTypes.h"

namespace Ostra {

class HeroData;
class UnitBar;
enum class BattleLineupType : int32_t;

namespace GameBattle {

// Identity and state of a unit, such as a hero, a soldier, a villager or a tower with a gun. The UnitParts on the same
// object control the unit, for example its movement and its model.
class BaseObject : public Component {
public:
  using Kind = GameLib::KvUnit::ObjType;
  using Camp = GameLib::KvUnit::UnitCamp;

  Kind ObjType = Kind::Base;
  Camp groupType = Camp::All;
  int64_t GUID = 0;
  std::string listID;                         // ListID of the unit's table row; each kind of unit has its own table
  std::shared_ptr<Ostra::HeroData> HeroData;  // for heroes
  std::shared_ptr<Ostra::BuildingData> BuildData;  // for buildings
  bool isOutCity = false;                          // the unit is outside the city's grid, for example before the gate
  bool isDie = false;

  // Building near which the unit stays; null: the unit stays near the place where it started.
  Ref<IAttackable> fatherBuild;
  int32_t oIndex = 0;  // number of the unit's position beside `fatherBuild`: see Footprint

  // Sets the identity of the unit and adds it to SceneUnits.
  void InitAI(Kind kind, Camp camp, const std::string& unitListID, bool outCity);
  void StartAI(bool isStart);  // false: the unit stops, and its health bar is hidden
  void ResetPath();            // discards the current path
  void SetFatherBuild(Ref<IAttackable> building, int32_t posIndex);
  bool IsDie() const { return isDie; }

  // The bar over the unit shows its name and health. InitBloodUI and SetBloodUITarget(true) add it, but only while the
  // screen that draws the bars is open. Without a bar, the other functions do nothing.
  void InitBloodUI(Kind kind, Camp camp);
  void ShowBloodUI(bool show);
  // Shows or hides the mark of a target. For enemies, except heroes, also shows or hides the bar.
  void SetBloodUITarget(bool isShow);
  void SetBattleLineupType(BattleLineupType type);  // lineup for which the hero's power is shown over the unit
  void RefreshUIInfo(const std::shared_ptr<Ostra::HeroData>& hero, int32_t fightValue);
  bool HaveBloodUI() const { return bool(bar_); }

  virtual void onUpdate();     // called in each fixed step
  void show(float sinceStep);  // called in each frame: moves the model smoothly between two fixed steps

  void onDisabled() override;

private:
  Ref<UnitBar> bar_;
};

}  // namespace GameBattle

}  // namespace Ostra
