#include "account/ServerDataSynchronizeManager.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "core/EventHelper.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerArmorData.h"
#include "hotscript/proxies/IHotScriptPlayerScepterGemData.h"
#include "hotscript/proxies/IHotScriptPlayerSpoilData.h"
#include "hotscript/proxies/IHotScriptPlayerTitleData.h"
#include "state/PlayerData.h"
#include "state/PlayerEquipmentData.h"
#include "state/PlayerFragmentData.h"
#include "state/PlayerItemData.h"
#include "tables/TimeHelper.h"

namespace Ostra::ServerDataSynchronize {

using namespace GameData;

namespace {

std::optional<int64_t> number(const std::string& text) {
  int64_t value = 0;
  const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (fault != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

// Returns the id of the hero, soldier or other object that was gained or spent. If `entry` has no valid id, throws an
// error that names the operation `what`.
int64_t idOf(const ReqVO& entry, std::string_view what) {
  if (const auto id = number(entry.extend2)) return *id;
  throw Error("{}出错,ID:{}", what, entry.extend2);
}

// Returns the id of a new object, such as a hero that the player has gained. If `entry` has no valid id, throws an
// error that also names the type of the object.
int64_t newIdOf(const ReqVO& entry, std::string_view what) {
  if (const auto id = number(entry.extend2)) return *id;
  throw Error("{}出错,ListID:{} ID:{}", what, entry.type, entry.extend2);
}

template <class Dictionary, class T>
void addNew(Dictionary& dictionary, int64_t id, const std::shared_ptr<T>& made, std::string_view what) {
  if (dictionary.Add(id, made) == DataOperateResult::HasItem) throw Error("同步数据错误:已存在ID为{}的{}", id, what);
}

// Returns the soldier that belongs to a new hero, or the hero to which a new soldier belongs. Returns null if `entry`
// has no id of such a partner, or if the player doesn't have the partner.
template <class Dictionary>
auto findPartner(const ReqVO& entry, const Dictionary& dictionary) {
  return dictionary.GetDataByKey(number(entry.extend).value_or(0));
}

void addEquipment(const ReqVO& entry) {
  const int64_t id = newIdOf(entry, "增加装备");
  addNew(PlayerEquipmentData::Instance(), id, EquipmentModel::FromGain(id, entry.type, entry.extendinfo, true), "装备");
}

void addHero(const ReqVO& entry) {
  const int64_t id = newIdOf(entry, "增加英雄");
  const auto hero = HeroDataHelper::NewHeroData(id, entry.type, 1);
  HeroDataHelper::IsNewGet(*hero, true);
  addNew(PlayerHeroData::Instance(), id, hero, "英雄");
  if (const auto soldier = findPartner(entry, PlayerSoldierData::Instance())) hero->SetSoldier(soldier, 0);
}

void addSoldier(const ReqVO& entry) {
  const int64_t id = idOf(entry, "增加士兵");
  const auto soldier =
      std::make_shared<SoldierModel>(id, entry.type, entry.extendinfo.is_null() ? nullptr : &entry.extendinfo, true, 1);
  addNew(PlayerSoldierData::Instance(), id, soldier, "士兵");
  if (const auto hero = findPartner(entry, PlayerHeroData::Instance())) hero->SetSoldier(soldier, 0);
}

void addTitle(const ReqVO& entry) {
  const auto end = number(entry.extend);
  if (!end) throw Error("结束时间");
  const WallTime until = *end < 0 ? WallTime::max() : TimeHelper::JavaLongTimeToDateTime(*end);
  const auto& titles = HotScriptClassMapping::PlayerTitleData;
  if (titles->ContainsKey(entry.type))
    titles->UpdateData(entry.type, until);
  else
    titles->Add(entry.type, until);
}

void changeToken(const ReqVO& entry, int32_t num) {
  if (!PlayerData::IsCounter(entry.type)) throw Error("未处理的Token数据同步:{}", entry.type);
  player().AddTok(entry.type, num);
}

void changePoints(const ReqVO& entry, int32_t num) {
  if (entry.type.starts_with("Pnt_")) player().AddTok(entry.type, num);
}

// Applies gains and costs of one kind, such as "Gold", to the player's data. If `gain` is null, the player can't gain
// this kind. If `cost` is null, the player can't pay with it.
struct GainHandler {
  std::string_view name;
  void (*gain)(const ReqVO& entry);
  void (*cost)(const ReqVO& entry);
};

// Adds or subtracts a resource. `entry.catalog` is the code of the resource, such as "Gold".
template <int32_t kSign>
void changeNumber(const ReqVO& entry) {
  player().AddTok(entry.catalog, kSign * entry.num);
}

constexpr GainHandler kGainHandlers[] = {
    {"Gold", &changeNumber<1>, &changeNumber<-1>},
    {"Elixir", &changeNumber<1>, &changeNumber<-1>},
    {"Gem", &changeNumber<1>, &changeNumber<-1>},
    {"Honor", &changeNumber<1>, &changeNumber<-1>},
    {"Exp_City", &changeNumber<1>, &changeNumber<-1>},
    {"Exp_Vip", &changeNumber<1>, &changeNumber<-1>},
    {"Cube", [](const ReqVO&) {}, [](const ReqVO&) {}},
    {"Tok", [](const ReqVO& entry) { changeToken(entry, entry.num); },
        [](const ReqVO& entry) { changeToken(entry, -entry.num); }},
    {"Pnt", [](const ReqVO& entry) { changePoints(entry, entry.num); },
        [](const ReqVO& entry) { changePoints(entry, -entry.num); }},
    {"Ite", [](const ReqVO& entry) { PlayerItemData::Instance().AddNum(entry.type, entry.num); },
        [](const ReqVO& entry) { PlayerItemData::Instance().RemoveNum(entry.type, entry.num); }},
    {"Fra", [](const ReqVO& entry) { PlayerAllFragmentData::Instance().AddNum(entry.type, entry.num); },
        [](const ReqVO& entry) { PlayerAllFragmentData::Instance().RemoveNum(entry.type, entry.num); }},
    {"Equ", &addEquipment, [](const ReqVO& entry) { PlayerEquipmentData::Instance().Remove(idOf(entry, "删除装备")); }},
    {"Her", &addHero, [](const ReqVO& entry) { PlayerHeroData::Instance().Remove(idOf(entry, "删除英雄")); }},
    {"Uni", &addSoldier, [](const ReqVO& entry) { PlayerSoldierData::Instance().Remove(idOf(entry, "删除士兵")); }},
    {"Tit", &addTitle, nullptr},
    // The script module stores the player's spoils, sceptre gems and armour.
    {"Spo",
        [](const ReqVO& entry) {
          HotScriptClassMapping::PlayerSpoilData->AddSpoilData(
              idOf(entry, "增加战利品"), entry.type, WallTime(), false, entry.extend2);
        },
        [](const ReqVO& entry) {
          HotScriptClassMapping::PlayerSpoilData->RemoveSpoilData(idOf(entry, "删除战利品"), entry.extend2);
        }},
    {"Pst", [](const ReqVO& entry) { HotScriptClassMapping::PlayerScepterGemData->AddModel(entry.type, entry.num); },
        [](const ReqVO& entry) { HotScriptClassMapping::PlayerScepterGemData->RemoveModel(entry.type, entry.num); }},
    {"Arm",
        [](const ReqVO& entry) {
          HotScriptClassMapping::PlayerArmorData->AddArmorModel(newIdOf(entry, "增加城主装备"), entry.type, 0, 0, 0, 0);
        },
        [](const ReqVO& entry) {
          HotScriptClassMapping::PlayerArmorData->RemoveArmorModel(idOf(entry, "删除城主装备"));
        }},
};

}  // namespace

void ServerDataSynchronizeManager::apply(const ReqPushVO& changes, int32_t sign) {
  for (const ReqVO& entry : changes.data) {
    const auto catalogue = std::ranges::find(kGainHandlers, entry.catalog, &GainHandler::name);
    const auto change = catalogue == std::end(kGainHandlers) ? nullptr : (sign > 0 ? catalogue->gain : catalogue->cost);
    if (!change) {
      EventHelper::DoException("未找到处理{}的方法", entry.catalog);
      continue;
    }
    EventHelper::Do([&] {
      change(entry);
      if (entry.catalog != TokenType::Gem) return;
      if (sign > 0)
        EventHelper::Do(player().OnGemReceived, changes.mgsId, entry.num);
      else
        EventHelper::Do(player().OnGemConsume, changes.mgsId, 1, entry.num);
    });
  }
  EventHelper::Do(OnChange);
}

const MemberTable<ServerDataSynchronizeManager> kServerDataSynchronizeManager =
    Members<&ServerDataSynchronizeManager::Instance, &ServerDataSynchronizeManager::OnChange>{};

}  // namespace Ostra::ServerDataSynchronize
