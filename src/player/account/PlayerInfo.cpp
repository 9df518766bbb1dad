#include "account/PlayerInfo.h"

#include <algorithm>

#include "account/LoginAnswerReader.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "buildings/WorkShopModel.h"
#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "core/RunTimer.h"
#include "core/WaitMaskRequest.h"
#include "heroes/BattleSkillData.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/PlayerBattleSkillData.h"
#include "heroes/PlayerHeroData.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptGameDataManager.h"
#include "net/SendHeartMessageManager.h"
#include "rules/Purse.h"
#include "state/CityPropertyValueData.h"
#include "state/GameTimeManager.h"
#include "state/LocalGameData.h"
#include "state/PlayerDataReset.h"
#include "state/RecordData.h"
#include "state/UserBuffManager.h"
#include "state/VipData.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/buildingsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/townhall_levelsTableItem.h"
#include "world/FrameClock.h"
#include "world/Log.h"

namespace Ostra {

using GameData::CityPropertyValueData, GameData::PlayerHeroData;

namespace {

void clearCity() {
  PlayerInfo& info = PlayerInfo::Instance();
  info.MapRawData(nullptr);
  reset(info.PlayersWorks, info.EditBuildGroupList, info.RecruitUnit, info.CurUseEditIndex, info.SignInKingDom,
      info.DailyDonateTimesKingDom, info.GetTownHallLevel, info.MatchType);
  info.CacheSearchUsers = "0";
}

void beginDay() {
  PlayerInfo& info = PlayerInfo::Instance();
  for (auto& [id, drafted] : info.RecruitUnit) drafted = 0;
  reset(info.SignInKingDom, info.DailyDonateTimesKingDom);
}

const PlayerDataReset kCity({.clear = &clearCity, .beginDay = &beginDay});

}  // namespace

void PlayerInfo::Init() {
  if (std::exchange(isInit_, true)) return;
  Pd().OnFoodChange += {this, &PlayerInfo::handleOnFoodChange};
  Pd().OnGoldChange += {this, &PlayerInfo::handleOnGoldChange};
  GameData::LineupData::Instance().OnUpdateByKey += {this, &PlayerInfo::handleOnUpdateByKey_LineupData};
  SendHeartMessageManager::Instance().OnC2S_PINGResponse += {this, &PlayerInfo::handleOnC2S_PINGResponse};
  UserBuff::UserBuffManager::Instance().OnUpdate += {this, &PlayerInfo::handleOnUpdate_UserBuffManager};
  GameTimeManager::Instance().OnNextDay += &PlayerDataReset::BeginDay;
}

// --- Login and logout.

void PlayerInfo::Login(const ServerJsonPackage& reply) {
  PlayerDataReset::ClearAll();
  if (const auto& module = HotScriptClassMapping::GameDataManager) EventHelper::Do([&] { module->Init(); });
  UserBuff::UserBuffManager::Instance().Init();
  InitFromLoginJson(reply, [this] {
    Pd().SetLoginStatus(true);
    EventHelper::Do(OnLogin);
  });
}

void PlayerInfo::Logout() {
  loading_.stop();
  Pd().SetLoginStatus(false);
  GameData::MyCityStatusData::Instance().Clear();
  EventHelper::Do(OnLogout);
}

void PlayerInfo::InitFromLoginJson(const ServerJsonPackage& reply, const Callback<>& onFinished) {
  read(reply, CityAnswer::Home, onFinished);
}
void PlayerInfo::InitFormVisitPlayerJson(const ServerJsonPackage& city, const Callback<>& onFinished) {
  read(city, CityAnswer::Visit, onFinished);
}
void PlayerInfo::InitFromCityJson(const ServerJsonPackage& city, const Callback<>& onFinished) {
  read(city, CityAnswer::Update, onFinished);
}

void PlayerInfo::read(const ServerJsonPackage& package, CityAnswer kind, const Callback<>& onFinished) {
  loading_.stop();
  loading_ = RunTimer::Instance().start(load(package, kind, onFinished));
}

Routine PlayerInfo::load(ServerJsonPackage package, CityAnswer kind, Callback<> onFinished) {
  try {
    const WaitMaskRequest waiting;
    LoginAnswerReader answer(package, kind);
    co_await answer.read();
    // After a login or the return home, the wait mask is hidden first.
    if (kind != CityAnswer::Home) EventHelper::Do(onFinished);
  } catch (const std::exception& error) {
    Log::exception("Reading the answer to the login", error);
    hooks().alert({.title = LanguageManager::GetLanguageText("UI_GrowActivity_00"),
        .content = LanguageManager::GetLanguageText("user_data_error_02"),
        .onConfirm = [] { hooks().logoutAndReloadLoginScene(); }});
    co_return;
  }
  if (kind == CityAnswer::Home) EventHelper::Do(onFinished);
}

// --- The clock.

void PlayerInfo::loadServerTime(int64_t milliseconds) {
  logingameTime_ = TimeHelper::JavaLongTimeToDateTime(milliseconds);
  session().setServerNow(milliseconds);
}

// Corrects the clock after a heartbeat. The service sent its answer between the request and now, so its current time is
// between `serverTime` and `latest`. If the clock is already in this range, it isn't changed: setting it back could
// make a battle too short for the service to accept.
void PlayerInfo::handleOnC2S_PINGResponse(int64_t serverTime) {
  SendHeartMessageManager& heart = SendHeartMessageManager::Instance();
  if (heart.hasClockJumped()) return heart.sendHeart();  // the next answer will be useful
  const int64_t latest = serverTime + heart.sinceSent().count();
  loadServerTime(std::clamp(session().serverNowMilliseconds(), serverTime, latest));
}

namespace {

int32_t secondsOnline(int64_t before, WallTime login, WallTime now) {
  return static_cast<int32_t>(
      (before + std::chrono::duration_cast<std::chrono::milliseconds>(now - login).count()) / 1000);
}

}  // namespace

int32_t PlayerInfo::GetToDayOnLineTime() const {
  if (TimeHelper::StartOfDay(ServerTime()) != TimeHelper::StartOfDay(Pd().LoginTime)) Pd().UserTodayOnlinTime = 0;
  return secondsOnline(Pd().UserTodayOnlinTime, Pd().LoginTime, ServerTime());
}
int32_t PlayerInfo::GetTotalOnLineTime() const {
  return secondsOnline(Pd().UserOnlinTime, Pd().LoginTime, ServerTime());
}

// --- The loaded city.

void PlayerInfo::MapRawData(City city) {
  mapRawData_ = std::move(city);
  buildingNews_ = {};
  if (!mapRawData_) return;
  buildingNews_ = mapRawData_->BuildAddAndUpdateAction.add([this](const std::string& codeName, int32_t level) {
    EventHelper::Do(OnBuildAddAndUpdateAction, codeName, level);
  });
}

void PlayerInfo::IsMyCity(bool isMyCity) {
  session().isMyCity = isMyCity;
  EventHelper::Do(OnChangeCity);
}

PlayerInfo::Building PlayerInfo::GetBagBuildsById(int64_t guid) const {
  return mapRawData_ ? mapRawData_->GetByBuildID(guid) : nullptr;
}

int64_t PlayerInfo::ApplyBagBuild(int64_t guid) const {
  if (const Building building = GetBagBuildsById(guid)) return building->Guid;
  Log::error("ApplyBagBuild failed: {}", guid);
  return -1;
}

bool PlayerInfo::isGateBrake() const {
  const Building gate = mapRawData_ ? mapRawData_->GetChengmen() : nullptr;
  return gate && gate->GetLeftRepairTime(NewServerTime()).count() >= 0;
}

const townhall_levelsTableItem* PlayerInfo::GetPlayerTownHallInfo() const {
  const Building townHall = mapRawData_ ? mapRawData_->GetTownHall() : nullptr;
  return townHall ? ExcelData::Gettownhall_levelsTableItem(std::to_string(townHall->level)) : nullptr;
}

PlayerInfo::Hero PlayerInfo::GetCityHero(int64_t guid) const {
  const Hero hero = PlayerHeroData::Instance().GetDataByKey(guid);
  return hero && hero->IsDefense1Status() ? hero : nullptr;
}
PlayerInfo::Hero PlayerInfo::GetCityHeroIdByPos(int32_t x, int32_t y) const {
  for (const Hero& hero : PlayerHeroData::Instance().GetAllValues())
    if (hero->PosX == x && hero->PosY == y && hero->IsDefense1Status()) return hero;
  return nullptr;
}

int64_t PlayerInfo::MaxInstanceId() const {
  return CityPropertyValueData::Instance().GetLongValue(CityPropertyValueType::Max_Instance_ID);
}
void PlayerInfo::MaxInstanceId(int64_t id) {
  CityPropertyValueData::Instance().SetLongValue(CityPropertyValueType::Max_Instance_ID, id);
}
void PlayerInfo::SaveLocalEditModelData() { GameData::EditModelData::Instance().Save(); }

namespace {

std::string draftKey(const std::string& id) { return "UnitDraft" + id; }

}  // namespace

void PlayerInfo::AddRecruitUnitNum(const std::string& id, int32_t num) {
  if (int32_t* const drafted = RecruitUnit.find(draftKey(id))) return void(*drafted += num);
  Log::error("招募士兵数据维护错误，未找到key {}", draftKey(id));
}
int32_t PlayerInfo::GetRecruitUnitNum(const std::string& id) const {
  if (const int32_t* const drafted = RecruitUnit.find(draftKey(id))) return *drafted;
  Log::error("获取招募士兵数据错误，未找到key {}", draftKey(id));
  return 0;
}

// --- What the player has.

bool PlayerInfo::CheckHeroInList(BattleLineupType type, const HeroData& hero) {
  return GameData::LineupData::Instance().IsInLineup(type, hero.GUID);
}

namespace {

template <class Predicate>
std::vector<PlayerInfo::Hero> heroesOf(std::string_view listID, const Predicate& matches) {
  std::vector<PlayerInfo::Hero> found;
  for (const PlayerInfo::Hero& hero : PlayerHeroData::Instance().GetAllValues())
    if (hero->heroTableItem && hero->heroTableItem->ListID == listID && matches(*hero)) found.push_back(hero);
  return found;
}

}  // namespace

std::vector<PlayerInfo::Hero> PlayerInfo::GetCanBeUsedHero(std::string_view listID) {
  return heroesOf(listID, &HeroDataHelper::CheckCanBeUsedHero);
}
std::vector<PlayerInfo::Hero> PlayerInfo::GetCanBeUsedNeedChangeHero(std::string_view listID) {
  return heroesOf(listID, [](const HeroData& hero) { return hero.CheckCanBeUsedNeedChangeHero(); });
}

bool PlayerInfo::CheckVIPGiftBuy(int32_t level) {
  const VipData& vip = VipData::Instance();
  return level <= vip.VipLevel() && std::ranges::find(vip.BuyVipGift, level) == vip.BuyVipGift.end();
}

void PlayerInfo::AddPlayerBattleSkill(const NotNull<BattleSkillData>& skill) {
  PlayerBattleSkillData::Instance().Add(skill->Skill_Name(), skill);
}
void PlayerInfo::AddBattleOutSkill(const std::string& name) {
  const auto skill = GetPlayerBattleSkillDataByName(name);
  if (!skill) return Log::error("Not have the Skill!");
  if (std::exchange(skill->IsSelect, true)) Log::error("Have the same Skill!");
}
std::shared_ptr<BattleSkillData> PlayerInfo::GetPlayerBattleSkillDataByName(const std::string& name) {
  return PlayerBattleSkillData::Instance().GetDataByKey(name);
}
std::shared_ptr<BattleSkillData> PlayerInfo::GetPlayerBattleSkillDataById(std::string_view listID) {
  for (const auto& [name, skill] : PlayerBattleSkillData::Instance())
    if (skill->SpellListID() == listID) return skill;
  return nullptr;
}

// --- Reactions to changes.

namespace {

// The buildings that store a resource. `spread` distributes the player's amount over them.
struct StorageBuildings {
  const char* tid;
  int32_t buildingsTableItem::* capacity;
  int32_t BuildingData::* stored;
};
constexpr StorageBuildings kGold = {BuildTID::DB_GoldVault, &buildingsTableItem::MaxMoney, &BuildingData::stored_glod};
constexpr StorageBuildings kFood = {BuildTID::OilTank, &buildingsTableItem::MaxFood, &BuildingData::stored_food};

void spread(const MapRawData* city, const StorageBuildings& storage, int32_t held) {
  const auto stores = city ? city->GetBuildingDatasByBuildTID(storage.tid) : std::vector<PlayerInfo::Building>();
  if (held < 1) return;  // without gold or food to distribute, the buildings keep their previous amounts
  std::vector<int32_t> capacities;
  for (const auto& store : stores) capacities.push_back(store->staticBuild->*storage.capacity);
  const std::vector<int32_t> shares = rules::spread(held, capacities);
  for (size_t i = 0; i < stores.size(); ++i) stores[i].get()->*storage.stored = shares[i];
}

}  // namespace

void PlayerInfo::handleOnGoldChange() { spread(mapRawData_.get(), kGold, Pd().gold()); }
void PlayerInfo::handleOnFoodChange() { spread(mapRawData_.get(), kFood, Pd().food()); }

void PlayerInfo::handleOnUpdateByKey_LineupData(BattleLineupType type, const GameData::LineupVO& lineup) {
  if (!IsMyCity()) return;
  // The stats of all heroes may change, because bonds with the changed heroes may begin or end.
  for (const auto& [id, hero] : PlayerHeroData::Instance()) hero->SetNeedChangeBattleData(type);
  if (lineup.lineupHeros)
    for (const GameData::LineupHero& place : *lineup.lineupHeros)
      if (const Hero hero = PlayerHeroData::Instance().GetDataByKey(place.heroId)) hero->CalculationBattleData(type);
  EventHelper::Do(OnNeedRefreshHeroProperty);
}

void PlayerInfo::handleOnUpdate_UserBuffManager() {
  if (!Pd().IsLogin()) return;
  Pd().RefreshApMax();
  Pd().RefreshEPMax();
}

namespace {

ServerJsonPackage packageOf(const Json& json) { return ServerJsonPackage(writeJson(json)); }

}  // namespace

// Scripts read the player's data with native.PlayerInfo.Pd(), for example native.PlayerInfo.Pd():name().
const MemberTable<PlayerInfo> kPlayerInfo = {
    Members<&PlayerInfo::Instance, &PlayerInfo::Pd, &PlayerInfo::Init, &PlayerInfo::OnLoginServerInfo,
        &PlayerInfo::OnCreatePlayer, &PlayerInfo::OnLogin, &PlayerInfo::OnLogout, &PlayerInfo::Logout,
        &PlayerInfo::ServerTime, &PlayerInfo::NewServerTime, &PlayerInfo::NeedSendServerTime,
        taking<>(&PlayerInfo::LogingameTime), taking<WallTime>(&PlayerInfo::LogingameTime),
        &PlayerInfo::GetToDayOnLineTime, &PlayerInfo::GetTotalOnLineTime, taking<>(&PlayerInfo::MapRawData),
        taking<PlayerInfo::City>(&PlayerInfo::MapRawData), taking<>(&PlayerInfo::IsMyCity),
        taking<bool>(&PlayerInfo::IsMyCity), taking<>(&PlayerInfo::IsMyCityReal),
        taking<bool>(&PlayerInfo::IsMyCityReal), &PlayerInfo::OnChangeCity, &PlayerInfo::OnBuildAddAndUpdateAction,
        &PlayerInfo::GetBagBuildsById, &PlayerInfo::ApplyBagBuild, &PlayerInfo::isGateBrake,
        &PlayerInfo::GetPlayerTownHallInfo, &PlayerInfo::GetCityHero, &PlayerInfo::GetCityHeroIdByPos,
        taking<>(&PlayerInfo::MaxInstanceId), taking<int64_t>(&PlayerInfo::MaxInstanceId), &PlayerInfo::CurUseEditIndex,
        &PlayerInfo::EditBuildGroupList, &PlayerInfo::SaveLocalEditModelData, &PlayerInfo::PlayersWorks,
        &PlayerInfo::SignInKingDom, &PlayerInfo::DailyDonateTimesKingDom, &PlayerInfo::GetTownHallLevel,
        &PlayerInfo::RecruitUnit, &PlayerInfo::AddRecruitUnitNum, &PlayerInfo::GetRecruitUnitNum,
        &PlayerInfo::MatchType, &PlayerInfo::CacheSearchUsers,
        taking<ShowItemType, const std::string&>(&PlayerInfo::HasNum),
        taking<std::string_view, const std::string&>(&PlayerInfo::HasNum), &PlayerInfo::IsHaveCostReq,
        &PlayerInfo::CheckHeroInList, &PlayerInfo::CheckFateOk, &PlayerInfo::GetCanBeUsedHero,
        &PlayerInfo::GetCanBeUsedNeedChangeHero, &PlayerInfo::CheckVIPGiftBuy, &PlayerInfo::AddPlayerBattleSkill,
        &PlayerInfo::AddBattleOutSkill, &PlayerInfo::GetPlayerBattleSkillDataByName,
        &PlayerInfo::GetPlayerBattleSkillDataById, &PlayerInfo::OnNeedRefreshHeroProperty,
        &PlayerInfo::UpdateSignAndTaskRedHint, &PlayerInfo::OnReceiveRecharge30Gift, &PlayerInfo::OnDefenseLineChange,
        &PlayerInfo::IsShwoBottom>{},
    // Login and InitFromLoginJson receive the whole reply, the other functions a city. native.Messages.Ask only returns
    // the reply's data, so pass {data = data}.
    {"Login", +[](PlayerInfo& info, const Json& reply) { info.Login(packageOf(reply)); }},
    {"InitFromLoginJson",
        +[](PlayerInfo& info, const Json& reply, Callback<> done) { info.InitFromLoginJson(packageOf(reply), done); }},
    {"InitFormVisitPlayerJson", +[](PlayerInfo& info, const Json& city,
                                     Callback<> done) { info.InitFormVisitPlayerJson(packageOf(city), done); }},
    {"InitFromCityJson",
        +[](PlayerInfo& info, const Json& city, Callback<> done) { info.InitFromCityJson(packageOf(city), done); }},
};

}  // namespace Ostra
