#pragma once

#include <memory>

#include "core/Hook.h"
#include "objects/Component.h"
#include "units/UnitTypes.h"

namespace Ostra {

class HeroData;
enum class BattleLineupType : int32_t;

namespace GameBattle {
class BaseObject;
}

// What hangs over a unit: who it is, and how it fares. Who shows bars makes them.
class UnitBar : public Component {
public:
  using Make = Ref<UnitBar>(GameBattle::BaseObject& unit, GameLib::KvUnit::ObjType, GameLib::KvUnit::UnitCamp);
  static Hook<Make>& make() { return service<Maker>().hand; }

  virtual void ShowBloodUI(bool show) = 0;
  virtual void SetBloodUITarget(bool isShow) = 0;  // a mark: he is aimed at
  virtual void SetBattleLineupType(BattleLineupType type) = 0;  // a hero is worth what he is there
  virtual void RefreshUIInfo(const std::shared_ptr<HeroData>& hero, int32_t fightValue) = 0;

private:
  struct Maker {
    Hook<Make> hand{"bars over units"};
  };
};

}  // namespace Ostra
