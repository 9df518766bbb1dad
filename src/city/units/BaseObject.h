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

// Identity and state of a hero, a soldier or a villager. The UnitParts on the same object act for it: its AI, its
// movement, its model. Battles add parts of their own. CityUnits creates the units that live in a city.
class BaseObject : public Component {
public:
  using Kind = GameLib::KvUnit::ObjType;
  using Camp = GameLib::KvUnit::UnitCamp;

  Kind ObjType = Kind::Base;
  Camp groupType = Camp::All;
  int64_t GUID = 0;
  std::string listID;                              // ListID of its row, in the table for its kind
  std::shared_ptr<Ostra::HeroData> HeroData;       // for heroes
  std::shared_ptr<Ostra::BuildingData> BuildData;  // for buildings that fight
  bool isOutCity = false;                          // stands before the gate
  bool isDie = false;

  Ref<IAttackable> fatherBuild;  // the unit stays near it; null: it stays near the place where it started
  int32_t oIndex = 0;            // its slot at the border of fatherBuild: see Footprint

  // Also adds the unit to the scene's units.
  void InitAI(Kind kind, Camp camp, const std::string& unitListID, bool outCity);
  void StartAI(bool isStart);  // false: it stops, and its bar is hidden
  void ResetPath();            // drops the current path
  void SetFatherBuild(Ref<IAttackable> building, int32_t posIndex);
  bool IsDie() const { return isDie; }

  // The bar over the unit. Without a library that draws bars, nothing happens: see UnitBar.
  void InitBloodUI(Kind kind, Camp camp);
  void ShowBloodUI(bool show);
  void SetBloodUITarget(bool isShow);               // marks the unit as a target; most enemies show their bar only then
  void SetBattleLineupType(BattleLineupType type);  // lineup for which the bar shows the hero's power
  void RefreshUIInfo(const std::shared_ptr<Ostra::HeroData>& hero, int32_t fightValue);
  bool HaveBloodUI() const { return bool(bar_); }

  virtual void onUpdate();     // called in each fixed step
  void show(float sinceStep);  // called in each frame: see SmoothPart

  void onDisabled() override;

private:
  Ref<UnitBar> bar_;
};

}  // namespace GameBattle

}  // namespace Ostra
