#include "state/UserBuffManager.h"

#include "core/EventHelper.h"
#include "core/Session.h"
#include "core/StableSort.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptShenqiData.h"
#include "state/BuffContainer.h"
#include "tables/Buff2TableItem.h"
#include "tables/BuffTableItem.h"
#include "tables/ExcelData.h"
#include "tables/UserShenqiTableItem.h"

namespace Ostra::UserBuff {

namespace {

template <class Row>
BuffItem toItem(const Row& row) {
  BuffItem item{row.Action};
  if (row.ModifyType == "1")
    item.AddValue = row.ModifyValue;
  else if (row.ModifyType == "2")
    item.AddRate = row.ModifyValue;
  else if (row.ModifyType == "3")
    item.SetValue = row.ModifyValue;
  else
    EventHelper::DoException("未实现的类型");
  return item;
}

// Functions that create the sources of buffs. They are added during start-up and never change afterwards.
std::vector<From::MakeFromItem>& sourceFactories() {
  static std::vector<From::MakeFromItem> all;
  return all;
}

}  // namespace

int32_t BuffItem::applyWhole(float base) const { return toInt(apply(base)); }
std::string BuffItem::ToString() const {
  return fmt::format("BuffAction:{}|AddValue:{}|AddRate:{}|SetValue:{}", BuffAction, numberText(AddValue),
      numberText(AddRate), numberText(SetValue));
}

BuffItem BuffHelper::ToBuffItem(const BuffTableItem& row) { return toItem(row); }
BuffItem BuffHelper::ToBuffItem(const Buff2TableItem& row) { return toItem(row); }

namespace From {

void declare(MakeFromItem make) { sourceFactories().push_back(make); }

const std::vector<BuffItem>& FromItemBase::GetBuffItems() {
  if (!isMade_) items_ = makeItems();
  isMade_ = true;
  return items_;
}

void FromItemBase::changed() {
  isMade_ = false;
  EventHelper::Do(OnChange, TargetBuffFromType());
}

// The source of the player's timed buffs.
class FromItem_Data : public FromItemBase {
public:
  FromType TargetBuffFromType() const override { return FromType::Data; }
  void Init() override {
    auto& buffs = GameData::ServerBuffData::Instance();
    buffs.OnAddBuff += {this, &FromItem_Data::handleOnBuff};
    buffs.OnRemoveBuff += {this, &FromItem_Data::handleOnBuff};
    buffs.OnLoad += {this, &FromItem_Data::changed};
  }
  ~FromItem_Data() override {
    if (!World::current().playing()) return;
    auto& buffs = GameData::ServerBuffData::Instance();
    buffs.OnAddBuff -= {this, &FromItem_Data::handleOnBuff};
    buffs.OnRemoveBuff -= {this, &FromItem_Data::handleOnBuff};
    buffs.OnLoad -= {this, &FromItem_Data::changed};
  }

protected:
  std::vector<BuffItem> makeItems() const override {
    std::vector<BuffItem> items;
    for (const auto& [action, buffs] : GameData::ServerBuffData::Instance().GetAll())
      for (const auto& buff : buffs)
        if (ExcelData::HasBuffListID(buff->buffId))
          items.push_back(BuffHelper::ToBuffItem(*ExcelData::GetBuffTableItem(buff->buffId)));
    return items;
  }

private:
  void handleOnBuff(const BuffContainer::Buff&) { changed(); }
};
const BuffSourceRegistration<FromItem_Data> kFromItem_Data;

// The source of the artefact's buffs. The script module has the data of the artefact.
class FromItem_Shenqi : public FromItemBase {
public:
  FromType TargetBuffFromType() const override { return FromType::Shenqi; }
  void Init() override {
    artifact_ = HotScriptClassMapping::ShenqiData.get();
    if (artifact_) artifact_->OnUpdate += {this, &FromItem_Shenqi::changed};
  }
  ~FromItem_Shenqi() override {
    if (artifact_ && World::current().playing()) artifact_->OnUpdate -= {this, &FromItem_Shenqi::changed};
  }

protected:
  std::vector<BuffItem> makeItems() const override {
    std::vector<BuffItem> items;
    const std::string listID = artifact_ ? artifact_->ShenqiID() : "";
    if (!ExcelData::HasUserShenqiListID(listID)) return items;
    const UserShenqiTableItem& row = *ExcelData::GetUserShenqiTableItem(listID);
    for (int32_t i = 0; i < row.BuffNum; ++i)
      if (const std::string buff = row.GetBuffID_ByIndex(i); ExcelData::HasBuff2ListID(buff))
        items.push_back(BuffHelper::ToBuffItem(*ExcelData::GetBuff2TableItem(buff)));
    return items;
  }

private:
  std::shared_ptr<IHotScriptShenqiData> artifact_;
};
const BuffSourceRegistration<FromItem_Shenqi> kFromItem_Shenqi;

}  // namespace From

void UserBuffManager::Init() {
  from_.clear();
  for (const From::MakeFromItem make : sourceFactories()) from_.push_back(make());
  stableSort(from_, [](const auto& a, const auto& b) { return a->TargetBuffFromType() < b->TargetBuffFromType(); });
  for (const auto& from : from_) {
    from->Init();
    from->OnChange += {this, &UserBuffManager::handleOnChange};
  }
  needUpdate_ = true;
}

void UserBuffManager::handleOnChange(From::FromType) {
  needUpdate_ = true;
  EventHelper::Do(OnUpdate);
}

const DicList<std::string, BuffItem>& UserBuffManager::sums() {
  if (!needUpdate_ || !session().isLogin()) return sums_;
  needUpdate_ = false;
  sums_.Clear();
  for (const auto& from : from_)
    for (const BuffItem& item : from->GetBuffItems()) {
      if (!sums_.ContainsKey(item.BuffAction)) sums_.Add(item.BuffAction, {item.BuffAction});
      sums_.SetItem(item.BuffAction, sums_.Item(item.BuffAction) + item);
    }
  return sums_;
}

BuffItem UserBuffManager::GetBuffItem(const std::string& action) {
  const BuffItem* const sum = sums().TryGetValue(action);
  return sum ? *sum : BuffItem();
}

std::vector<BuffItem> UserBuffManager::GetAll() {
  const auto all = sums().GetValues();
  return {all.begin(), all.end()};
}

std::vector<BuffItem> UserBuffManager::GetByFromType(From::FromType type) {
  for (const auto& from : from_)
    if (from->TargetBuffFromType() == type) return from->GetBuffItems();
  return {};
}

const EnumTable<From::FromType> kFromType =
    Members<From::FromType::Data, From::FromType::Feat, From::FromType::Shenqi>{};
const MemberTable<BuffAction> kBuffAction = Members<&BuffAction::ResProduce, &BuffAction::APMax, &BuffAction::EPMax,
    &BuffAction::EPRecover, &BuffAction::SpoilSpeed, &BuffAction::LootTank, &BuffAction::LootMine,
    &BuffAction::BuildingAttackRange, &BuffAction::UnitSummonTime, &BuffAction::UnitHP, &BuffAction::UnitAttack,
    &BuffAction::ExploreResProduce, &BuffAction::ExploreEventRate, &BuffAction::BuildingMineHP,
    &BuffAction::BuildingTankHP, &BuffAction::BuildingChange, &BuffAction::BeLootTank, &BuffAction::BeLootMine,
    &BuffAction::BuildingTownhallHP, &BuffAction::BuildingAttack, &BuffAction::LootResExt, &BuffAction::BattleStrategy,
    &BuffAction::BattleLoseHonor, &BuffAction::BuildingBarrackProduceTime, &BuffAction::BuildingAttackHP,
    &BuffAction::LootConsume, &BuffAction::BUFF_TYPE_SHIELD>{};
const MemberTable<BuffItem> kBuffItem = Members<&BuffItem::BuffAction, &BuffItem::AddValue, &BuffItem::AddRate,
    &BuffItem::SetValue, &BuffItem::apply, &BuffItem::applyWhole, &BuffItem::ToString>{};
const MemberTable<UserBuffManager> kUserBuffManager = Members<&UserBuffManager::Instance, &UserBuffManager::OnUpdate,
    &UserBuffManager::Init, &UserBuffManager::GetBuffItem, &UserBuffManager::GetAll, &UserBuffManager::GetByFromType>{};

}  // namespace Ostra::UserBuff
