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
#include "state/LocalRecords.h"
#include "state/PlayerData.h"
#include "values/Callback.h"
#include "values/NotNull.h"

namespace Ostra {

class BattleSkillData;
class BuildingData;
class HeroData;
class MapRawData;
class WorkShopModel;
enum class CityAnswer : int32_t;
struct townhall_levelsTableItem;

// The login to a game server: its steps as events, its answer, the city that is held, and the clock of the server.
class PlayerInfo : public Singleton<PlayerInfo>, public Bindable {
public:
  using Hero = std::shared_ptr<HeroData>;
  using Building = std::shared_ptr<BuildingData>;
  using City = std::shared_ptr<MapRawData>;

  static GameData::PlayerData& Pd() { return GameData::PlayerData::Instance(); }

  void Init();  // with the client

  // --- Coming and going.

  Event<> OnLoginServerInfo;  // a server was chosen, and the way to it begins
  Event<> OnCreatePlayer;     // the new role has its name
  Event<> OnLogin;            // everything of the player is there
  Event<> OnLogout;

  void Login(const ServerJsonPackage& reply);  // ends in OnLogin, some frames later
  void Logout();

  // These read what the server says of a city, over some frames: the player's own, after a login or on the way home, or
  // one that he visits. The newest counts. One that can't be read ends in a dialog that leads back to the login.
  void InitFromLoginJson(const ServerJsonPackage& reply, const Callback<>& onFinished);
  void InitFormVisitPlayerJson(const ServerJsonPackage& city, const Callback<>& onFinished);
  void InitFromCityJson(const ServerJsonPackage& city, const Callback<>& onFinished);  // whichever is held, anew

  // --- The server's clock: the device's, plus how far it is from the server's.

  WallTime ServerTime() const { return session().serverNow(); }
  WallTime NewServerTime() const { return ServerTime(); }
  WallTime NeedSendServerTime() const { return ServerTime(); }
  WallTime LogingameTime() const { return logingameTime_; }  // the server's, when it was heard last
  int32_t GetToDayOnLineTime() const;                        // seconds; after midnight, since the login
  int32_t GetTotalOnLineTime() const;

  // --- The city that is held.

  const City& MapRawData() const { return mapRawData_; }  // none before the first login
  void MapRawData(City city);
  bool IsMyCity() const { return session().isMyCity; }
  void IsMyCity(bool isMyCity);
  bool IsMyCityReal() const { return session().isMyCityShown; }  // the same of the city that is shown
  void IsMyCityReal(bool isMyCity) { session().isMyCityShown = isMyCity; }
  Event<> OnChangeCity;                                   // between the own one and another
  Event<std::string, int32_t> OnBuildAddAndUpdateAction;  // a building of it came or changed: code name, level

  Building GetBagBuildsById(int64_t guid) const;  // none when the city doesn't have it
  int64_t ApplyBagBuild(int64_t guid) const;      // its id; -1, and reported, without such a building
  bool isGateBrake() const;                       // the gate is being repaired
  const townhall_levelsTableItem* GetPlayerTownHallInfo() const;
  Hero GetCityHero(int64_t guid) const;  // who defends the city, or none
  Hero GetCityHeroIdByPos(int32_t x, int32_t y) const;

  int64_t MaxInstanceId() const;  // the last id that something placed got
  void MaxInstanceId(int64_t id);
  int32_t CurUseEditIndex = 0;                                                       // the layout in use
  OrderedMap<std::string, std::vector<GameData::EditBuildData>> EditBuildGroupList;  // saved layouts: "0", "1", "2"
  void SaveLocalEditModelData();

  std::map<int64_t, std::shared_ptr<WorkShopModel>> PlayersWorks;  // of the workshop, by their place in the queue
  int32_t SignInKingDom = 0, DailyDonateTimesKingDom = 0;          // today's, at the legion's fortress
  int32_t GetTownHallLevel = 0;                                    // at the last reset
  OrderedMap<std::string, int32_t> RecruitUnit;                    // soldiers drafted today, by "UnitDraft" + id
  void AddRecruitUnitNum(const std::string& id, int32_t num);
  int32_t GetRecruitUnitNum(const std::string& id) const;

  int32_t MatchType = 0;  // of the search for an opponent, and who was met in it
  std::string CacheSearchUsers = "0";

  // --- What the player has.

  static int32_t HasNum(std::string_view group, const std::string& listID) { return Holdings::HasNum(group, listID); }
  static int32_t HasNum(ShowItemType type, const std::string& listID) { return Holdings::HasNum(type, listID); }
  static bool IsHaveCostReq(std::string_view reqListID, int32_t times) {
    return Holdings::IsHaveCostReq(reqListID, times);
  }
  static bool CheckHeroInList(BattleLineupType type, const HeroData& hero);
  static bool CheckFateOk(int32_t fates, int32_t type) { return (fates & type) != 0; }
  static std::vector<Hero> GetCanBeUsedHero(std::string_view listID);            // free to be used up
  static std::vector<Hero> GetCanBeUsedNeedChangeHero(std::string_view listID);  // free to be given away
  static bool CheckVIPGiftBuy(int32_t level);
  static void AddPlayerBattleSkill(const NotNull<BattleSkillData>& skill);
  static void AddBattleOutSkill(const std::string& name);
  static std::shared_ptr<BattleSkillData> GetPlayerBattleSkillDataByName(const std::string& name);
  static std::shared_ptr<BattleSkillData> GetPlayerBattleSkillDataById(std::string_view listID);

  Event<> OnNeedRefreshHeroProperty;  // heroes are stronger or weaker after a change of lineup
  // For the script module's screens among themselves.
  Event<> UpdateSignAndTaskRedHint, OnReceiveRecharge30Gift, OnDefenseLineChange;
  bool IsShwoBottom = true;

private:
  friend class LoginAnswer;
  void loadServerTime(int64_t milliseconds);
  void handleOnC2S_PINGResponse(int64_t said);
  void read(const ServerJsonPackage& package, CityAnswer kind, const Callback<>& onFinished);
  static Routine load(ServerJsonPackage package, CityAnswer kind, Callback<> onFinished);

  void handleOnGoldChange();
  void handleOnFoodChange();
  void handleOnUpdateByKey_LineupData(BattleLineupType type, const GameData::LineupVO& lineup);
  void handleOnUpdate_UserBuffManager();

  bool isInit_ = false;
  WallTime logingameTime_;
  City mapRawData_;
  RoutineHandle loading_;
};

// The one that is held. After the first login only.
inline MapRawData& city() {
  const PlayerInfo::City& city = PlayerInfo::Instance().MapRawData();
  if (!city) throw Error("There is no city before the login");
  return *city;
}

}  // namespace Ostra
