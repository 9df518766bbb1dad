#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "GameTables.h"
#include "KeptValues.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "rules/Gear.h"
#include "rules/Heroes.h"
#include "rules/Lineup.h"
#include "rules/Production.h"
#include "values/Error.h"
#include "values/Json.h"
#include "world/Clock.h"
#include "world/Random.h"

namespace Ostra {

struct SpellTableItem;
struct buildingsTableItem;
struct FragmentTableItem;

// What no honest client asks. It leads back to the login, which shows the city as it is.
struct Refusal : Error {
  using Error::Error;
};

// One player's city during one request. It is kept as the login tells it, but for gold and food: these are numbers
// here, and lie in stores only in the answer. After a Refusal it is to be thrown away.
class City {
public:
  struct Request {
    std::string_view message;
    int64_t building = 0;  // whom the request concerns; 0: a new one, or one that the parameters name
    WallTime time;         // by which the client reckoned
    std::vector<std::string> parameters;
  };

  City(const GameTables& tables, JsonObject& kept, const Request& request)
      : tables_(tables), city_(kept), request_(request) {}

  static bool knows(std::string_view message);
  static void complete(JsonObject& thing);  // with what the login tells of its kind besides
  // What is sent back: what was paid and gained, and the reply last.
  JsonArray answer();

private:
  struct Handler;
  static const std::vector<Handler>& handlers();

  // ---- Requests
  // City_Jobs.cpp: speed-ups, the workshop, and the drafts of soldiers
  void speedUp(const C2S_Building_Add_Buff& asked);
  void startJobs(const C2S_Work_Start& asked);
  void takeProduct(const C2S_WORK_GET_REWARD&);
  void draft(const C2S_Unit_Draft& asked);
  void takeDrafted(const C2S_Unit_Draft_Reward&);
  void useItem(const C2S_Item_Use& asked);
  // City_Heroes.cpp: who comes, learns and grows
  void recruit(const C2S_Trainhero_Train_Hero& asked);
  void recruitTen(const C2S_Trainhero_Train_Hero_10& asked);
  void train(const C2S_Trainhero_Train_Hero_Upgrade& asked);
  void trainElsewhere(const C2S_Trainhero_Train_Hero_Upgrade_Majia& asked);
  void addStar(const C2S_Trainhero_Train_Hero_Advanced& asked);
  void breakThrough(const C2S_Trainhero_Train_Hero_Tupo& asked);
  void awaken(const C2S_Trainhero_Train_Hero_Awaken& asked);
  void master(const C2S_Hero_Mastery_Upgrade& asked);
  void foster(const C2S_Hero_FosterSlot_Lignten& asked);
  void raiseFoster(const C2S_Hero_FosterStair_Upgrade& asked);
  void drawPotential(const C2S_Hero_Potential_Refresh& asked);
  void usePotential(const C2S_Hero_Potential_UseOrNot& asked);
  void beginAnew(const C2S_Trainhero_Train_Hero_Rebirth& asked);
  void dismiss(const C2S_Trainhero_Train_Hero_Resolve& asked);
  void lock(const C2S_Trainhero_Train_Hero_Lock& asked);
  void learn(const C2S_USEREXINFO_TALENT_LIGNTEN& asked);
  void useLaw(const C2S_USEREXINFO_LAW_USE& asked);
  // City_Feats.cpp: ranks, and the people's questions
  void rise(const C2S_USEREXINFO_UPGRADE&);
  void chooseReward(const C2S_USEREXINFO_REWARD& asked);
  void answerQuestion(const C2S_USEREXINFO_REWARD_GET& asked);
  void askQuestion();
  // City_Study.cpp
  void study(const C2S_Upgrade_Spell_Start& asked);
  void finishStudy(const C2S_Upgrade_Spell_Complete& asked);
  void finishStudyForGems(const C2S_Upgrade_Spell_Complete_Gem& asked);
  void giveStudyUp(const C2S_Upgrade_Spell_Give_Up& asked);
  // City_Market.cpp: shops, and the spoils that are opened at the altar
  void buy(const C2S_ShopSpecial_Mall& asked);
  void showGoods(const C2S_MysteryShop_Refresh_Free&);
  void changeGoods(const C2S_MysteryShop_Refresh_Fee&);
  void buyRarity(const C2S_MysteryShop_Buy& asked);
  void openSpoil(const C2S_Spoil_Open& asked);
  void takeSpoil(const C2S_Spoil_Reward& asked);
  void completeHero(JsonObject& hero) const;  // with what a new one has
  rules::HeroState stateOf(const JsonObject& hero) const;
  static void keepState(JsonObject& hero, const rules::HeroState& state);
  bool raise(int64_t heroId, const rules::Rise& rise, int32_t times = 1);    // whether it worked
  void takeStep(const rules::NextStep& step, int32_t level, int32_t stars);  // refuses when it isn't open, and pays

  // City_Gear.cpp: whom heroes lead, and what they wear
  void lead(const C2S_Hanger_Update_Unit& asked);
  void leadAll(const C2S_Hanger_Add_Unit& asked);
  void leaveHero(const C2S_Hanger_Remove_Unit& asked);
  void drill(const C2S_Unit_Upgrade& asked);
  void refreshSpeciality(const C2S_Unit_Speciality_Refresh& asked);
  void evolve(const C2S_Unit_Evolution& asked);
  void putOn(const C2S_Hanger_Add_Equipment& asked);
  void exchangeFor(const C2S_Hanger_Update_Equipment& asked);
  void takeOff(const C2S_Hanger_Remove_Equipment& asked);
  void forge(const C2S_Forge_Equipment_Upgrade& asked);
  void addStarTo(const C2S_Forge_Equipment_Advanced& asked);
  void refreshSpecialities(const C2S_Forge_Equipment_Speciality_Refresh& asked);
  void lockSpeciality(const C2S_Forge_Equipment_Speciality_Lock& asked);
  void wear(int64_t heroId, int32_t slot, int64_t equipmentId);
  void freeFromHeroes(const char* slots, int64_t id);
  // City_Armour.cpp: what is made of fragments, and what the player himself wears
  void compose(const C2S_Item_Fragment& asked);
  void makeArmour(const C2S_UserEquipment_Armor_Fragment& asked);
  void breakUpArmour(const C2S_UserEquipment_Armor_Decompose& asked);
  void wearArmour(const C2S_UserEquipment_Armor_Add& asked);
  void exchangeArmour(const C2S_UserEquipment_Armor_Update& asked);
  void takeOffArmour(const C2S_UserEquipment_Armor_Remove& asked);
  void raiseArmour(const C2S_UserEquipment_Part_Level_Up& asked);
  void addStarToArmour(const C2S_UserEquipment_Part_Advance_Up& asked);
  JsonObject& armour();  // its "places" by key, and all "pieces"
  JsonObject& armourPlace(const std::string& key);
  void payFragments(const FragmentTableItem* whole);

  JsonObject& soldier(int64_t id);
  JsonObject& equipment(int64_t id);

  void enter(const C2S_Return_Home&);
  void tellPoints(const C2S_Get_Point_Count& asked);
  void buyResources(const C2S_Gem_Buy_Res& asked);
  void create(const C2S_Building_Create& asked);
  void upgrade(const C2S_Building_Upgrade& asked);
  void complete(const C2S_Building_Complete& asked);
  void completeForGems(const C2S_Building_Complete_Gem& asked);
  void cancel(const C2S_Building_Create_Upgrade_Cancel& asked);
  void move(const C2S_Building_Move& asked);
  void reform(const C2S_Building_Reform& asked);
  void collect(const C2S_Collect_Resource& asked);
  void repairGate(const C2S_Recover_Gate& asked);
  void clear(const C2S_Obstacle_Complete&);
  void decorate(const C2S_Building_Decos& asked);
  void moveDecoration(const C2S_Building_Decos_Move& asked);
  void sell(const C2S_Building_Decos_Sell&);
  void saveLayout(const C2S_Save_Building_LineUp& asked);
  void changeLayout(const C2S_Change_Building_LineUp& asked);
  JsonArray asItStands();

  // City_Lineups.cpp: who attacks, defends and stands in the arena
  void lineUp(const C2S_Hanger_Add_Lineup& asked);
  void relieve(const C2S_Hanger_Update_Lineup& asked);
  void exchange(const C2S_Hanger_Replace_Lineup& asked);
  void standDown(const C2S_Hanger_Remove_Lineup& asked);
  void lineUpAll(const C2S_Hanger_OneClick_Lineup&);
  size_t mostAttackers();
  void changeLineup(int32_t kind, const std::function<void(rules::Lineup&)>& change);
  JsonObject& hero(int64_t id);

  // ---- Things in the city
  struct Size {
    int32_t width = 0, height = 0;
  };
  JsonArray& things() { return city_["instances"].as_array(); }
  JsonObject& thing(int64_t id);
  JsonObject& own() { return thing(request_.building); }
  JsonObject& building(std::string_view codename);  // the first of its kind
  void remove(int64_t id);
  void add(std::string_view codename, int64_t id, int32_t x, int32_t y);
  void place(JsonObject& thing, int32_t x, int32_t y);  // refuses where something stands
  Size sizeOf(const JsonObject& thing) const;
  const buildingsTableItem& rowOf(const JsonObject& building) const { return row(nameOf(building), levelOf(building)); }
  const buildingsTableItem& row(std::string_view codename, int32_t level) const;
  const buildingsTableItem* find(std::string_view codename, int32_t level) const;  // none: it is no building
  static std::string nameOf(const JsonObject& thing) { return jsonText(thing.at("codename")); }
  static int32_t levelOf(const JsonObject& thing) { return thing.at("level").to_number<int32_t>(); }

  // ---- Work at buildings
  static JsonObject* taskOf(JsonObject& thing, std::string_view name);  // none when it doesn't do that
  static void removeTask(JsonObject& thing, std::string_view name);
  void startWork(JsonObject& building, int32_t level);
  WallTime endOfWork(JsonObject& building);
  void finishWork(JsonObject& building, WallTime end);
  void resumeProduction(JsonObject& building, WallTime begun, WallTime ended);
  void finishOverdueWork();
  int32_t townHallLevel();
  int32_t featLevel() { return number(city_["userExInfoVO"].as_object(), "featLevel"); }
  void checkAllowed(const buildingsTableItem& wanted);

  const SpellTableItem& nextLevelOf(JsonObject& lab, std::string_view tactic);
  void addLevel(JsonObject& lab);  // to the tactic that was studied

  // ---- What the player has
  struct Need {
    std::string catalog, type;
    int32_t num = 0;
  };
  std::vector<Need> needs(std::string_view reqListID, int32_t percent = 100) const;
  static std::vector<Need> needs(const std::vector<rules::Price>& prices);
  void pay(const std::vector<Need>& needs);
  JsonArray gain(const std::vector<Need>& needs);
  Json addInstance(const Need& need);  // a hero, a soldier or a piece of equipment, which has a number of its own
  int32_t change(const Need& need, int32_t sign);  // how much really came or went
  int32_t capacity(const Need& need);
  void addExperience(int32_t points);
  void changePoints(const Need& need, int32_t sign);
  void refillPoints();
  void beginDay();                                // when it is another one than at the last login
  rules::Raise raiseOf(std::string_view action);  // by the player's talents
  rules::SpeedUp speedUpOf(const JsonObject& building, WallTime since) const;
  void setAttribute(JsonObject& building, std::string_view name, Json value);
  int64_t attribute(const JsonObject& building, std::string_view name) const;  // 0 when there is none
  void trade(const std::string& good, int32_t num);
  void drawGoods();
  JsonObject& timesOf(std::string_view name);  // how often it was done
  int32_t privilege(std::string_view name);    // that the player's VIP level gives
  std::string anyHero(const rules::Recruiting& way, Random& chance);
  const rules::Recruiting& recruitingOf(HeroRecruitKind kind, int32_t heroes);  // and room for them
  void needRoomFor(int32_t heroes);
  bool tryIt(const rules::NextStep& step) const;  // whether it works
  rules::HeroGrowth growth() const { return rules::HeroGrowth(tables_); }
  rules::GearGrowth gearGrowth() const { return rules::GearGrowth(tables_); }
  static Json entryOf(const Need& need, int32_t num);

  Json asTheLoginTellsIt();
  void tell(std::string_view message, Json data);
  void tellLoss(const char* catalog, const std::string& codeName, int64_t id);

  const GameTables& tables_;
  JsonObject& city_;
  const Request& request_;
  JsonArray replies_;
  Json data_;  // of the reply
};

}  // namespace Ostra
