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
  std::string listID;                              // his row, in the table of his kind
  std::shared_ptr<Ostra::HeroData> HeroData;       // of a hero
  std::shared_ptr<Ostra::BuildingData> BuildData;  // of a building that fights
  bool isOutCity = false;                          // he stands before the gate
  bool isDie = false;

  Ref<IAttackable> fatherBuild;  // he stays near it. None: he goes about in the whole city
  int32_t oIndex = 0;            // of his place at its border

  void InitAI(Kind kind, Camp camp, const std::string& unitListID, bool outCity);  // he joins the units of the scene
  void StartAI(bool isStart);  // off: he stands still, and his bar is hidden
  void ResetPath();            // he forgets where he was going
  void SetFatherBuild(Ref<IAttackable> building, int32_t posIndex);
  bool IsDie() const { return isDie; }

  // His bar. Nothing happens while nobody shows bars: see UnitBar.
  void InitBloodUI(Kind kind, Camp camp);
  void ShowBloodUI(bool show);
  void SetBloodUITarget(bool isShow);  // somebody aims at him: then even those show theirs who hide it otherwise
  void SetBattleLineupType(BattleLineupType type);  // a hero is worth what he is there
  void RefreshUIInfo(const std::shared_ptr<Ostra::HeroData>& hero, int32_t fightValue);
  bool HaveBloodUI() const { return bool(bar_); }

  virtual void onUpdate();     // each step of the scene
  void show(float sinceStep);  // each frame: see SmoothPart

  void onDisabled() override;

private:
  Ref<UnitBar> bar_;
};

}  // namespace GameBattle

}  // namespace Ostra
