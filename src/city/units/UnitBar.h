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

// The bar over a unit, which shows for example its name and its health. The code in `overlays/` implements `make`.
class UnitBar : public Component {
public:
  using Make = Ref<UnitBar>(GameBattle::BaseObject& unit, GameLib::KvUnit::ObjType, GameLib::KvUnit::UnitCamp);
  static Hook<Make>& make() { return service<BarFactory>().hook; }

  virtual void ShowBloodUI(bool show) = 0;
  virtual void SetBloodUITarget(bool isShow) = 0;               // marks the unit as a target
  virtual void SetBattleLineupType(BattleLineupType type) = 0;  // lineup for which the hero's power is computed
  virtual void RefreshUIInfo(const std::shared_ptr<HeroData>& hero, int32_t fightValue) = 0;

private:
  struct BarFactory {
    Hook<Make> hook{"bars over units"};
  };
};

}  // namespace Ostra
