#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/Session.h"
#include "core/Singletons.h"
#include "heroes/LineupData.h"
#include "net/ServerJsonPackage.h"
#include "objects/Component.h"
#include "reflection/NotNull.h"
#include "state/LocalRecords.h"
#include "state/PlayerData.h"
#include "values/Callback.h"

namespace Ostra {

class BattleSkillData;
class BuildingData;
class HeroData;
class MapRawData;
class WorkShopModel;
enum class CityAnswer : int32_t;
struct townhall_levelsTableItem;

// The player's login, the loaded city and the server's clock. The steps of a login are events.
class PlayerInfo : public Singleton<PlayerInfo>, public CallbackReceiver {
public:
  using Hero = std::shared_ptr<HeroData>;
  using Building = std::shared_ptr<BuildingData>;
  using City = std::shared_ptr<MapRawData>;

  static GameData::PlayerData& Pd() { return GameData::PlayerData::Instance(); }

  void Init();  // called once at the start of the client

  // --- Login and logout.

  Event<> OnLoginServerInfo;  // the player starts the game on the chosen server
  Event<> OnCreatePlayer;     // the new player has a name
  Event<> OnLogin;            // all data of the player is loaded
  Event<> OnLogout;

  void Login(const ServerJsonPackage& reply);  // raises OnLogin some frames later
  void Logout();

  // These functions read a city over several frames, then call `onFinished`. If the data can't be read, a dialog leads
  // back to the login.
  void InitFromLoginJson(const ServerJsonPackage& reply, const Callback<>& onFinished);
  void InitFormVisitPlayerJson(const ServerJsonPackage& city, const Callback<>& onFinished);
  // Reads new data for the city that is already loaded.
  void InitFromCityJson(const ServerJsonPackage& city, const Callback<>& onFinished);

  // --- The server's clock: the clock of the device plus the offset to the server.

  WallTime ServerTime() const { return session().serverNow(); }
  WallTime NewServerTime() const { return ServerTime(); }
  WallTime NeedSendServerTime() const { return ServerTime(); }
  WallTime LogingameTime() const { return logingameTime_; }  // the server's time when the clock was last set
  void LogingameTime(WallTime time) { logingameTime_ = time; }
  // Returns the seconds that the player was online today. If the player's data was loaded on an earlier day, returns
  // the seconds since then.
  int32_t GetToDayOnLineTime() const;
  int32_t GetTotalOnLineTime() const;

  // --- The loaded city.

  // The loaded city. Null before the first login, and while a login loads the city.
  const City& MapRawData() const { return mapRawData_; }
  void MapRawData(City city);
  bool IsMyCity() const { return session().isMyCity; }
  void IsMyCity(bool isMyCity);
  bool IsMyCityReal() const { return session().isMyCityShown; }  // whether the city shown last is the player's own
  void IsMyCityReal(bool isMyCity) { session().isMyCityShown = isMyCity; }
  Event<> OnChangeCity;  // the loading of a city has begun, either the player's own or another player's
  // A building was added or changed; receives its code name and level.
  Event<std::string, int32_t> OnBuildAddAndUpdateAction;

  Building GetBagBuildsById(int64_t guid) const;  // null: the city has no building with this id
  // Returns `guid` if the city has a building with this id. Otherwise logs an error and returns -1.
  int64_t ApplyBagBuild(int64_t guid) const;
  bool isGateBrake() const;  // whether the gate is being repaired
  const townhall_levelsTableItem* GetPlayerTownHallInfo() const;
  Hero GetCityHero(int64_t guid) const;                 // null: no hero with this id defends the city inside its walls
  Hero GetCityHeroIdByPos(int32_t x, int32_t y) const;  // returns the hero, not its id; null: no defender is there

  int64_t MaxInstanceId() const;  // the highest id that a building has had so far
  void MaxInstanceId(int64_t id);
  int32_t CurUseEditIndex = 0;  // index of the city layout in use, from 0
  // The saved city layouts. The keys are their indices as text: "0", "1" and "2".
  OrderedMap<std::string, std::vector<GameData::EditBuildData>> EditBuildGroupList;
  void SaveLocalEditModelData();

  // Jobs of the workshop, in the order in which they run.
  std::map<int64_t, std::shared_ptr<WorkShopModel>> PlayersWorks;
  int32_t SignInKingDom = 0, DailyDonateTimesKingDom = 0;  // today's sign-ins and donations at the legion's fortress
  int32_t GetTownHallLevel = 0;                            // the town hall's level at the last login or return home
  // How often each draft of soldiers was started today. The key is "UnitDraft" + the id of the draft.
  OrderedMap<std::string, int32_t> RecruitUnit;
  void AddRecruitUnitNum(const std::string& id, int32_t num);
  int32_t GetRecruitUnitNum(const std::string& id) const;

  // The direction in which the player last began to search for an opponent: see C2S_Search_opponents. Only for scripts.
  // The client itself doesn't read it.
  int32_t MatchType = 0;
  // The ids of the opponents that the player has skipped in the current search, separated by commas; "0": none.
  std::string CacheSearchUsers = "0";

  // --- What the player has.

  static int32_t HasNum(std::string_view group, const std::string& listID) { return Holdings::HasNum(group, listID); }
  static int32_t HasNum(ShowItemType type, const std::string& listID) { return Holdings::HasNum(type, listID); }
  static bool IsHaveCostReq(std::string_view reqListID, int32_t times) {
    return Holdings::IsHaveCostReq(reqListID, times);
  }
  static bool CheckHeroInList(BattleLineupType type, const HeroData& hero);
  static bool CheckFateOk(int32_t fates, int32_t type) { return (fates & type) != 0; }
  static std::vector<Hero> GetCanBeUsedHero(std::string_view listID);  // heroes of this kind that may be dismissed
  // Returns the heroes of this kind that may be dismissed once their soldiers and equipment are removed.
  static std::vector<Hero> GetCanBeUsedNeedChangeHero(std::string_view listID);
  static bool CheckVIPGiftBuy(int32_t level);  // whether the player can buy the gift of this VIP level now
  static void AddPlayerBattleSkill(const NotNull<BattleSkillData>& skill);
  static void AddBattleOutSkill(const std::string& name);  // marks a tactic as chosen for the attack lineup
  static std::shared_ptr<BattleSkillData> GetPlayerBattleSkillDataByName(const std::string& name);
  static std::shared_ptr<BattleSkillData> GetPlayerBattleSkillDataById(std::string_view listID);

  Event<> OnNeedRefreshHeroProperty;  // the stats of heroes have changed, because a lineup has changed
  // These events are only for scripts. The client itself never raises them.
  Event<> UpdateSignAndTaskRedHint, OnReceiveRecharge30Gift, OnDefenseLineChange;
  // Only for scripts. The client itself doesn't use this value.
  bool IsShwoBottom = true;

private:
  friend class LoginAnswerReader;
  void loadServerTime(int64_t milliseconds);
  void handleOnC2S_PINGResponse(int64_t serverTime);
  void read(const ServerJsonPackage& package, CityAnswer kind, const Callback<>& onFinished);
  static Routine load(ServerJsonPackage package, CityAnswer kind, Callback<> onFinished);

  void handleOnGoldChange();
  void handleOnFoodChange();
  void handleOnUpdateByKey_LineupData(BattleLineupType type, const GameData::LineupVO& lineup);
  void handleOnUpdate_UserBuffManager();

  bool isInit_ = false;
  WallTime logingameTime_;
  City mapRawData_;
  Subscription buildingNews_;  // passes the news of mapRawData_ on to OnBuildAddAndUpdateAction
  RoutineHandle loading_;
};

// Returns the loaded city. Throws if no city is loaded, for example before the first login.
inline MapRawData& city() {
  const PlayerInfo::City& city = PlayerInfo::Instance().MapRawData();
  if (!city) throw Error("No city is loaded. Log in first.");
  return *city;
}

}  // namespace Ostra
