#include "account/LoginAnswerReader.h"

#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "core/EventHelper.h"
#include "core/RunTimer.h"
#include "heroes/FeatTalentData.h"
#include "heroes/MajiaGameData.h"
#include "heroes/PerformingData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptGameDataManager.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "net/XqProtocol.h"
#include "state/BattleHooks.h"
#include "state/BuffContainer.h"
#include "state/CityPropertyValueData.h"
#include "state/EventData.h"
#include "state/HintSystemManager.h"
#include "state/JsonNeeds.h"
#include "state/PlayerActivityData.h"
#include "state/PlayerData.h"
#include "state/PlayerEquipmentData.h"
#include "state/PlayerFragmentData.h"
#include "state/PlayerItemData.h"
#include "state/RecordData.h"
#include "state/RecoverManager.h"
#include "state/VipData.h"
#include "tables/ExcelData.h"
#include "tables/TimeHelper.h"
#include "world/Log.h"

namespace Ostra {

using namespace GameData;

namespace {

// Seconds that each routine of the script module may take to read its data. Without a limit, a module that never calls
// back would block the login.
constexpr float kModuleSeconds = 30;

template <class T>
T readAs(const Json& json, const char* what) {
  T value{};
  XqProtocol::StrictReading reading(what);
  TypeConverter<T>::read(json, value, reading);
  return value;
}

// Returns null if the member is missing or is a JSON null.
const Json* nonNullMember(const Json& object, std::string_view key) {
  const Json* const found = member(object, key);
  return found && !found->is_null() ? found : nullptr;
}

// Waits for a routine of the script module. Throws if it takes longer than kModuleSeconds.
Routine waitForModule(Routine routine, std::function<bool(RoutineHandle)> isDone) {
  const RoutineHandle running = RunTimer::Instance().start(std::move(routine));
  const double limit = World::current().clock.exactUnscaledTime() + kModuleSeconds;
  co_await until([=] { return isDone(running) || World::current().clock.exactUnscaledTime() > limit; });
  if (isDone(running)) co_return;
  running.stop();
  throw Error("The script module didn't finish reading the login's answer within {} seconds", kModuleSeconds);
}

}  // namespace

LoginAnswerReader::LoginAnswerReader(const ServerJsonPackage& package, CityAnswer kind)
    : package_(package),
      kind_(kind),
      data_(kind == CityAnswer::Home ? needJson(package_.Json(), "data") : package_.Json()),
      city_(kind == CityAnswer::Home ? needJson(data_, "city") : data_) {}

// The order matters: heroes need their soldiers, equipment and lineups; buildings need the heroes that defend them;
// layouts need the buildings.
Routine LoginAnswerReader::read() {
  readEarlyValues();
  co_await nextFrame();  // draws the wait mask before the long work begins
  budget_.ResetAndStart();

  readProperties();
  co_await pauseIfNeeded();
  co_await readPlayer();
  if (isHome()) readLocalData();
  co_await pauseIfNeeded();
  co_await readEquipment();
  readItems();
  co_await pauseIfNeeded();
  co_await readSoldiers();
  readLineups();
  co_await pauseIfNeeded();
  co_await readHeroes();
  co_await readFragments();
  readWorkshop();
  if (isHome()) readRecruiting();
  if (isHome()) readDraft();
  readSoldierPractice();
  if (isHome()) readBuffs();
  co_await pauseIfNeeded();
  co_await readBuildings();
  readTactics();
  readCollections();
  co_await pauseIfNeeded();
  VipData::Instance().LoadVipInfoByJson(needJson(city_, "cityVipInfo"));
  RecordData::Instance().LoadData(needJson(city_, "record"));
  co_await pauseIfNeeded();
  if (isHome()) battleHooks().readRaids(city_);
  co_await battleHooks().readModes(budget_, city_);
  if (isHome()) ActivityModel::Instance().LoadActivityDataFromJson(city_);
  readLayouts();
  co_await pauseIfNeeded();
  co_await readModule();
}

Routine LoginAnswerReader::pauseIfNeeded() {
  if (!budget_.CheckTimeOver()) co_return;
  co_await nextFrame();
  budget_.ResetAndStart();
}

Routine LoginAnswerReader::readEach(const Json& list, std::function<void(const Json& entry)> readEntry) {
  for (const Json& entry : list.as_array()) {
    if (budget_.CheckTimeOver()) co_await pauseIfNeeded();
    readEntry(entry);
  }
}

// Sets the values that screens and requests use while the other data is still loading.
void LoginAnswerReader::readEarlyValues() {
  if (kind_ != CityAnswer::Update) info_.IsMyCity(isHome());
  if (kind_ != CityAnswer::Home) return;
  if (const Json* const end = member(data_, "newServerEndTime"))
    NewServerActivityData::Instance().EndTime = jsonInteger<int64_t>(*end);
  const Json& numbers = needJson(city_, "propertyIntValue");
  info_.GetTownHallLevel = needInt(numbers, CityPropertyValueType::ResetTownHallLevel);
  info_.RecruitUnit.clear();
  for (const std::string& id : ExcelData::GetUnit_draftDataKeys()) {
    const std::string counter = "UnitDraft" + id;
    info_.RecruitUnit[counter] = member(numbers, counter) ? needInt(numbers, counter) : 0;
  }
}

void LoginAnswerReader::readProperties() {
  BuffManager::Instance().ClearAllContainers();
  CityPropertyValueData::Instance().Load(city_);
  PerformingData::Instance().InitNumber(needJson(city_, "arenaRank"));
  EventData::Instance().InitEventList(needJson(city_, "affairVO"));
  if (isHome()) info_.loadServerTime(CityPropertyValueData::Instance().GetLongValue(CityPropertyValueType::LoginTime));
}

Routine LoginAnswerReader::readPlayer() {
  player().createTime = TimeHelper::JavaLongTimeToDateTime(needLong(city_, "createTime"));
  player().SetName(needText(city_, "name"));
  player().oUserId = needLong(city_, "oUserId");
  player().SetLevel(needInt(city_, "level"));
  player().SetGem(needInt(city_, "gem"));
  player().SetExp(needInt(city_, "exp"));
  player().UserTodayOnlinTime = needLong(city_, "userTodayOnlinTime");
  player().UserOnlinTime = needLong(city_, "userOnlinTime");
  co_await pauseIfNeeded();

  const Json& userInfo = needJson(city_, "userExInfoVO");
  player().SetFeatLevel(needInt(userInfo, "featLevel"));
  player().SetHead(needText(userInfo, "head"));
  player().SetTitle(needText(userInfo, "title"));
  player().SetActivityTitle(needText(userInfo, "activityTitle"));
  player().SetPrivilege(needInt(userInfo, "privilege"));
  if (isHome()) readFeats(userInfo);
  player().SetHonorSection(player().Honor());
  player().LoginTime = info_.ServerTime();
  co_await pauseIfNeeded();

  for (const Json& points : needList(city_, "recoverAtts")) {
    const std::string code = needText(points, "codename");
    RecoverManager* const recovery = RecoverManager::Of(code);
    if (!recovery) continue;
    player().SetPoints(code, {needInt(points, "curPoint"), needInt(points, "maxPoint"),
                                 TimeHelper::JavaLongTimeToDateTime(needLong(points, "lastRecoverMs"))});
    recovery->CheckRecoverState(true);
  }
  player().SetTok(TokenType::Honor, 0);  // the server may leave out this token if the player has none
  for (const Json& token : needList(city_, "tokens")) player().SetTok(needText(token, "type"), needInt(token, "num"));
  co_await pauseIfNeeded();
}

void LoginAnswerReader::readFeats(const Json& userInfo) {
  player().SetFeatEventInfo("", needJson(userInfo, "answer1Req"), needJson(userInfo, "answer2Req"));
  player().InitSelectHeroListData();
  if (const Json* const chosen = nonNullMember(userInfo, "feat"))
    for (const auto& choice : chosen->as_object()) player().SetSelectHeroData(choice.key(), jsonText(choice.value()));
  auto& talents = FeatTalentData::Instance();
  talents.ResetTalent();
  if (const Json* const learnt = nonNullMember(userInfo, "featTalent"))
    for (const auto& talent : learnt->as_object()) talents.SetTalentLevelInfo(talent.key(), jsonText(talent.value()));
  player().LawCount = needInt(userInfo, "lawDailyTimes");
}

void LoginAnswerReader::readLocalData() {
  const auto load = [](auto& record) { record.Load(player().userId()); };
  load(AutoSkillData::Instance());
  load(NewStatusData::Instance());
  load(ReadNoticeItemData::Instance());
  load(EditModelData::Instance());
  load(CurOpenBanqueData::Instance());
  load(PlayerActivityRedHitData::Instance());
  if (const auto& module = HotScriptClassMapping::GameDataManager) module->LoadLocalData(player().userId());
}

Routine LoginAnswerReader::readEquipment() {
  std::vector<int64_t> ids;
  std::vector<std::shared_ptr<EquipmentModel>> pieces;
  co_await readEach(needJson(city_, "equipments"), [&](const Json& entry) {
    pieces.push_back(EquipmentModel::FromJson(entry, false));
    ids.push_back(pieces.back()->GUID);
  });
  PlayerEquipmentData::Instance().Load(ids, pieces);
}

void LoginAnswerReader::readItems() {
  std::vector<std::string> ids;
  std::vector<std::shared_ptr<PropItemData>> items;
  if (const Json* const goods = nonNullMember(needJson(city_, "item"), "goods"))
    for (const Json& entry : goods->as_array()) {
      const std::string listID = needText(entry, "type");
      if (!ExcelData::HasItemListID(listID)) {
        Log::error("{} is not in the table", listID);
        continue;
      }
      const auto item = std::make_shared<PropItemData>(listID, needInt(entry, "num"));
      if (!NewStatusData::Instance().IsNew(NewStatusType::BagItem, listID)) item->clearNewChange();
      ids.push_back(listID);
      items.push_back(item);
    }
  PlayerItemData::Instance().Load(ids, items);
}

Routine LoginAnswerReader::readSoldiers() {
  std::vector<int64_t> ids;
  std::vector<std::shared_ptr<SoldierModel>> soldiers;
  co_await readEach(needJson(city_, "units"), [&](const Json& entry) {
    soldiers.push_back(std::make_shared<SoldierModel>(entry, false));
    ids.push_back(soldiers.back()->GUID);
  });
  PlayerSoldierData::Instance().Load(ids, soldiers);
}

void LoginAnswerReader::readLineups() {
  OrderedMap<BattleLineupType, LineupVO> lineups;
  constexpr std::pair<const char*, BattleLineupType> kLineups[] = {
      {"attackLineup", BattleLineupType::Attack},
      {"defenseLineup1", BattleLineupType::Defend},
      {"majiaLineup", BattleLineupType::MajiaLine},
      {"arenaDefenseLineup", BattleLineupType::Arena},
      {"drillLineup", BattleLineupType::Performing},
  };
  for (const auto& [key, type] : kLineups)
    if (const Json* const lineup = nonNullMember(city_, key)) lineups[type] = readAs<LineupVO>(*lineup, key);
  if (const Json* const passed = member(city_, "majiaMap"))
    MajiaData::MajiaGameData::Instance().PassCityDic = readAs<OrderedMap<std::string, bool>>(*passed, "majiaMap");
  LineupData::Instance().Load(lineups);
}

Routine LoginAnswerReader::readFragments() {
  constexpr std::pair<FragmentType, const char*> kFragments[] = {
      {FragmentType::Hero, "heroFragments"},
      {FragmentType::Soldier, "unitFragments"},
      {FragmentType::Item, "itemFragments"},
      {FragmentType::Equipment, "equipmentFragments"},
      {FragmentType::Armor, "armorFragments"},
  };
  for (const auto& [type, key] : kFragments)
    if (IPlayerFragmentData* const fragments = PlayerAllFragmentData::Instance().FragmentsOf(type))
      co_await fragments->Load(budget_, needJson(city_, key));
}

void LoginAnswerReader::readSoldierPractice() {
  SoldierPracticeModel::SoldierRefreshDic->clear();
  const Json* const practice = nonNullMember(city_, "unitRefreshInfo");
  if (!practice) return;
  *SoldierPracticeModel::TotalSoldierRefreshCount = needInt(*practice, "unitRefreshCount");
  for (const Json& soldier : needList(*practice, "unitRefreshs"))
    (*SoldierPracticeModel::SoldierRefreshDic)[needLong(soldier, "instanceId")] = needInt(soldier, "count");
}

void LoginAnswerReader::readBuffs() {
  const Json* const buffs = member(city_, "buffs");
  ServerBuffData::Instance().LoadBuffData(buffs ? *buffs : Json());
  HintSystemManager::Instance().CheckFeatLawHint();
}

void LoginAnswerReader::readCollections() {
  PlayerHeroData::Instance().marks.LoadMark(needJson(city_, "collectionHero"));
  PlayerEquipmentData::Instance().marks.LoadMark(needJson(city_, "collectionEquipment"));
  PlayerSoldierData::Instance().marks.LoadMark(needJson(city_, "collectionUnit"));
}

void LoginAnswerReader::readLayouts() {
  const std::string used =
      CityPropertyValueData::Instance().GetStringValue(CityPropertyValueType::NowBuildingLineUpKey);
  info_.CurUseEditIndex = used.empty() ? 0 : jsonInteger<int32_t>(Json(used));
  auto& layouts = info_.EditBuildGroupList;
  if (const Json* const saved = nonNullMember(city_, "buildingLineUp"))
    layouts = readAs<std::decay_t<decltype(layouts)>>(*saved, "buildingLineUp");
  if (layouts.contains("0")) return;
  std::vector<EditBuildData>& first = layouts["0"];  // if the first layout wasn't saved, it gets the current positions
  for (const Building& building : info_.MapRawData()->GetBuildingDatas())
    if (building->CoudldUseInEdit())
      first.push_back({.instanceId = building->Guid, .x = building->PosX, .y = building->PosY});
}

// Lets the script module read its data and waits until it has finished. After a login or the return home, then also
// reads the guides and activities.
Routine LoginAnswerReader::readModule() {
  const std::shared_ptr<IHotScriptGameDataManager> module = HotScriptClassMapping::GameDataManager.get();
  if (module && module->HasInitFromCityJson()) {
    const auto isDone = std::make_shared<bool>(false);
    const Callback<> onFinished([isDone] { *isDone = true; });
    co_await waitForModule(module->InitFromCityJson(city_, onFinished), [isDone](RoutineHandle) { return *isDone; });
  }
  if (kind_ != CityAnswer::Home) co_return;
  PlayerActivityData::Instance().Init(data_);
  readGuides();
  if (module)
    co_await waitForModule(module->InitPlayerActivityData(data_), [](RoutineHandle running) { return !running; });
}

void LoginAnswerReader::readGuides() {
  const auto& guides = HotScriptClassMapping::PlayerGuideManager;
  if (!guides) return;
  std::vector<std::string> finished;
  for (const Json& guide : needList(city_, "guides")) finished.push_back(jsonText(guide));
  guides->InitPlayerGuide(finished, CityPropertyValueData::Instance().GetStringValue(CityPropertyValueType::NowGuide));
}

}  // namespace Ostra
