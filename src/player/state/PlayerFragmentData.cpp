#include "state/PlayerFragmentData.h"

#include <map>

#include "core/Reflection.h"
#include "state/JsonNeeds.h"
#include "tables/ExcelData.h"
#include "tables/FragmentTableItem.h"

namespace Ostra::GameData {

namespace {

const PlayerFragmentDataRegistration<PlayerHeroFragmentData> kHeroFragments;
const PlayerFragmentDataRegistration<PlayerEquipmentFragmentData> kEquipmentFragments;
const PlayerFragmentDataRegistration<PlayerItemFragmentData> kItemFragments;
const PlayerFragmentDataRegistration<PlayerArmorFragmentData> kArmorFragments;

// The functions that return the fragments of each kind. They are registered during start-up and never change
// afterwards.
std::map<FragmentType, PlayerAllFragmentData::Getter>& getters() {
  static std::map<FragmentType, PlayerAllFragmentData::Getter> all;
  return all;
}

bool isUniversal(const std::string& listID) { return listID.find("Fra_Her_tongyong_") != std::string::npos; }

}  // namespace

IPlayerFragmentData::Fragment IPlayerFragmentData::Get(const std::string& listID) const {
  const Fragment* const held = fragmentDic_.TryGetValue(listID);
  return held ? *held : nullptr;
}

int32_t IPlayerFragmentData::GetNum(const std::string& listID) const {
  const Fragment* const held = fragmentDic_.TryGetValue(listID);
  return held ? (*held)->Amount() : 0;
}

void IPlayerFragmentData::AddNum(const std::string& listID, int32_t num) {
  if (num <= 0) return;
  Fragment fragment = Get(listID);
  if (!fragment) fragmentDic_.Add(listID, fragment = NewItem(listID, 0));
  fragment->ChangeNum(num);
  fragment->IsNewGet(true);
  EventHelper::Do(OnFragmentNumChange, listID);
}

void IPlayerFragmentData::RemoveNum(const std::string& listID, int32_t num) {
  if (num < 1) return;
  const Fragment fragment = Get(listID);
  if (!fragment) return EventHelper::DoException("减去碎片出错 未找到碎片:{}", listID);
  if (fragment->Amount() < num)
    return EventHelper::DoException(
        "减去碎片出错 碎片:{} 库存数量不够,当前:{},需要:{}", listID, fragment->Amount(), num);
  fragment->ChangeNum(-num);
  if (fragment->Amount() == 0) fragment->IsNewGet(false);
  EventHelper::Do(OnFragmentNumChange, listID);
}

Routine IPlayerFragmentData::Load(StopwatchItem& stopwatch, const Json& fragments) {
  fragmentDic_.Clear();
  for (const bool universal : {true, false}) {
    for (const Json& entry : fragments.as_array()) {
      const std::string listID = needText(entry, "codeName");
      if (isUniversal(listID) != universal) continue;
      fragmentDic_.Add(listID, NewItem(listID, needInt(entry, "num")));
      if (!stopwatch.CheckTimeOver()) continue;
      co_await nextFrame();
      stopwatch.ResetAndStart();
    }
  }
}

void PlayerAllFragmentData::declare(FragmentType type, Getter getter) { getters()[type] = getter; }

IPlayerFragmentData* PlayerAllFragmentData::FragmentsOf(FragmentType type) const {
  if (const auto found = getters().find(type); found != getters().end()) return &found->second();
  EventHelper::DoException("未找到碎片类型{}的管理实现类", EnumHelper::GetName(type));
  return nullptr;
}

IPlayerFragmentData* PlayerAllFragmentData::FragmentsOf(const std::string& listID) const {
  if (!ExcelData::HasFragmentListID(listID)) return nullptr;
  return FragmentsOf(static_cast<FragmentType>(ExcelData::GetFragmentTableItem(listID)->FragmentType));
}

void PlayerAllFragmentData::AddNum(const std::string& listID, int32_t num) const {
  if (const auto data = FragmentsOf(listID)) data->AddNum(listID, num);
}
void PlayerAllFragmentData::RemoveNum(const std::string& listID, int32_t num) const {
  if (const auto data = FragmentsOf(listID)) data->RemoveNum(listID, num);
}
int32_t PlayerAllFragmentData::GetNum(const std::string& listID) const {
  const auto data = FragmentsOf(listID);
  return data ? data->GetNum(listID) : 0;
}
ListSnapshot<IPlayerFragmentData::Fragment> PlayerAllFragmentData::GetAll(FragmentType type) const {
  const auto data = FragmentsOf(type);
  return data ? data->GetAll() : ListSnapshot<IPlayerFragmentData::Fragment>();
}

const MemberTable<IPlayerFragmentData> kIPlayerFragmentData =
    Members<&IPlayerFragmentData::OnFragmentNumChange, &IPlayerFragmentData::AddNum, &IPlayerFragmentData::RemoveNum,
        &IPlayerFragmentData::GetNum, &IPlayerFragmentData::Get, &IPlayerFragmentData::GetAll,
        &IPlayerFragmentData::Clear, &IPlayerFragmentData::NewItem>{};

const MemberTable<PlayerAllFragmentData> kPlayerAllFragmentData = Members<&PlayerAllFragmentData::Instance,
    taking<const std::string&>(&PlayerAllFragmentData::FragmentsOf), &PlayerAllFragmentData::AddNum,
    &PlayerAllFragmentData::RemoveNum, &PlayerAllFragmentData::GetNum, &PlayerAllFragmentData::GetAll>{};

}  // namespace Ostra::GameData
