#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/DicList.h"
#include "core/Singletons.h"
#include "world/Event.h"

namespace Ostra {

struct Buff2TableItem;
struct BuffTableItem;

namespace UserBuff {

// The effect of a buff, or the sum of several buffs with the same effect.
struct BuffItem {
  std::string BuffAction;
  float AddValue = 0, AddRate = 0;
  // 0: not used. Any other number replaces the value, and AddValue and AddRate are ignored. If several buffs have the
  // same effect, the SetValue of the last one is used, even if it is 0.
  float SetValue = 0;

  float apply(float base) const { return SetValue != 0 ? SetValue : (base + AddValue) * (1 + AddRate); }
  int32_t applyWhole(float base) const;  // truncated towards zero
  std::string ToString() const;

  friend BuffItem operator+(const BuffItem& a, const BuffItem& b) {
    return {a.BuffAction, a.AddValue + b.AddValue, a.AddRate + b.AddRate, b.SetValue};
  }
  friend bool operator==(const BuffItem&, const BuffItem&) = default;
};

struct BuffAction {
  static constexpr const char* ResProduce = "ResProduce";
  static constexpr const char* APMax = "APMax";
  static constexpr const char* EPMax = "EPMax";
  static constexpr const char* EPRecover = "EPRecover";
  static constexpr const char* SpoilSpeed = "SpoilSpeed";
  static constexpr const char* LootTank = "LootTank";
  static constexpr const char* LootMine = "LootMine";
  static constexpr const char* BuildingAttackRange = "BuildingAttackRange";
  static constexpr const char* UnitSummonTime = "UnitSummonTime";
  static constexpr const char* UnitHP = "UnitHP";
  static constexpr const char* UnitAttack = "UnitAttack";
  static constexpr const char* ExploreResProduce = "ExploreResProduce";
  static constexpr const char* ExploreEventRate = "ExploreEventRate";
  static constexpr const char* BuildingMineHP = "BuildingMineHP";
  static constexpr const char* BuildingTankHP = "BuildingTankHP";
  static constexpr const char* BuildingChange = "BuildingChange";
  static constexpr const char* BeLootTank = "BeLootTank";
  static constexpr const char* BeLootMine = "BeLootMine";
  static constexpr const char* BuildingTownhallHP = "BuildingTownhallHP";
  static constexpr const char* BuildingAttack = "BuildingAttack";
  static constexpr const char* LootResExt = "LootResExt";
  static constexpr const char* BattleStrategy = "BattleStrategy";
  static constexpr const char* BattleLoseHonor = "BattleLoseHonor";
  static constexpr const char* BuildingBarrackProduceTime = "BuildingBarrackProduceTime";
  static constexpr const char* BuildingAttackHP = "BuildingAttackHP";
  static constexpr const char* LootConsume = "LootConsume";
  static constexpr const char* BUFF_TYPE_SHIELD = "Shield";
};

struct BuffHelper {
  static BuffItem ToBuffItem(const BuffTableItem& row);
  static BuffItem ToBuffItem(const Buff2TableItem& row);
};

namespace From {

// The source of a buff. Data: timed buffs from the server, Feat: the talents that the player has learnt, Shenqi: the
// artefact.
enum class FromType : int32_t { Data, Feat, Shenqi };

// A source of buffs. To add a source, declare a registration for the derived class:
//
//   const From::BuffSourceRegistration<FromItem_Feat> kFromItem_Feat;
class FromItemBase : public CallbackReceiver {
public:
  virtual ~FromItemBase() = default;

  Event<FromType> OnChange;
  virtual FromType TargetBuffFromType() const = 0;
  virtual void Init() = 0;  // subscribes to changes of its buffs
  const std::vector<BuffItem>& GetBuffItems();

protected:
  virtual std::vector<BuffItem> makeItems() const = 0;
  void changed();

private:
  std::vector<BuffItem> items_;
  bool isMade_ = false;
};

using MakeFromItem = std::unique_ptr<FromItemBase> (*)();
void declare(MakeFromItem make);

template <class T>
struct BuffSourceRegistration {
  BuffSourceRegistration() {
    declare(+[]() -> std::unique_ptr<FromItemBase> { return std::make_unique<T>(); });
  }
};

}  // namespace From

// The sums of the player's buffs by effect. Example:
//
//   UserBuffManager::Instance().GetBuffItem(BuffAction::LootConsume).applyWhole(cost)
class UserBuffManager : public Singleton<UserBuffManager>, public CallbackReceiver {
public:
  Event<> OnUpdate;

  void Init();                                      // called at each login
  BuffItem GetBuffItem(const std::string& action);  // all values are 0 if no buff has this effect
  std::vector<BuffItem> GetAll();
  std::vector<BuffItem> GetByFromType(From::FromType type);

private:
  void handleOnChange(From::FromType);
  const DicList<std::string, BuffItem>& sums();

  std::vector<std::unique_ptr<From::FromItemBase>> from_;
  DicList<std::string, BuffItem> sums_;
  bool needUpdate_ = false;
};

}  // namespace UserBuff
}  // namespace Ostra
