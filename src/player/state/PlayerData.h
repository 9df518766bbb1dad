#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/Session.h"
#include "core/Singletons.h"
#include "net/ServerInfo.h"
#include "state/PlayerFeatModel.h"
#include "state/ReqsData.h"
#include "values/OrderedMap.h"
#include "values/Value.h"

namespace Ostra {

// Codes of what the player has in numbers, for GetTok.
struct TokenType {
  static constexpr const char* HeroSoul = "Tok_1";
  static constexpr const char* Wood = "Tok_2";
  static constexpr const char* Stone = "Tok_3";
  static constexpr const char* SoulJade = "Tok_4";
  static constexpr const char* SoulCrystal = "Tok_5";
  static constexpr const char* Honor = "Tok_6";
  static constexpr const char* Prestige = "Tok_7";
  static constexpr const char* LegionPoints = "Tok_8";
  static constexpr const char* TechLabPoints = "Tok_9";
  static constexpr const char* MagicStone = "Tok_10";
  static constexpr const char* Tok_11 = "Tok_11";
  static constexpr const char* Tok_12 = "Tok_12";
  static constexpr const char* Tok_CityBattle_2 = "Tok_CityBattle_2";
  static constexpr const char* Tok_Banquet_1 = "Tok_Banquet_1";
  static constexpr const char* Tok_Mastery = "Tok_Mastery";
  static constexpr const char* Tok_Expedition = "Tok_Expedition";
  static constexpr const char* Gold = "Gold";
  static constexpr const char* Elixir = "Elixir";  // food
  static constexpr const char* Gem = "Gem";
  static constexpr const char* Medal = "Honor";
  static constexpr const char* Shield = "Shield";
  static constexpr const char* Pnt_AP = "Pnt_AP";
  static constexpr const char* Pnt_EP = "Pnt_EP";
  static constexpr const char* Pnt_FP = "Pnt_FP";
  static constexpr const char* UpStarStone = "Ite_hero_adv";
  static constexpr const char* Exp_City = "Exp_City";
  static constexpr const char* Exp_Vip = "Exp_Vip";
  static constexpr const char* BattleValue = "BattleValue";
  static constexpr const char* Talent = "Talent";
};

namespace GameData {

// The player: who that is, how far, and what he has in numbers. Who it is, on which server and at what time there, the
// stories below know as well: it stands in the Session.
//
// Set... stores what the server says and tells nobody; Add... is a gain or, below 0, a cost, and tells everybody.
// Nothing ever falls below 0.
class PlayerData : public Singleton<PlayerData> {
public:
  // ---- Who ----

  bool IsLogin() const { return session().isLogin(); }
  int64_t userId() const { return session().userId(); }
  int64_t UserLongId() const { return session().userLongId(); }  // as the game servers know the player
  int64_t oUserId = 0;                                           // the account's other id
  const std::string& ChannelId() const { return session().channelId(); }
  const ServerInfo* CurServerInfo() const { return ServerInfo::Current(); }  // none until one was chosen
  const std::string& name() const { return name_; }
  const std::string& Head() const { return head_; }
  const std::string& Title() const { return title_; }
  const std::string& ActivityTitle() const { return activityTitle_; }  // empty: none
  const PlayerHeadModel& HeadModel();
  WallTime createTime, LoginTime, lastLoginTime, lastProtectTime;
  int64_t UserTodayOnlinTime = 0, UserOnlinTime = 0;  // milliseconds before this login
  int64_t unionId = 0;
  std::string legion;
  int32_t legionRanklevel = 0, levelProgress = 0, ArenaRank = 0, IsFirstLogin = 0;

  void SetUserID(int64_t id);
  void ChannelId(std::string id) { session().setChannelId(std::move(id)); }
  void CurServerInfo(ServerInfo server);
  void SetName(std::string name);
  void SetHead(const std::string& head);    // empty: the first one
  void SetTitle(const std::string& title);  // empty: that of the feat level
  void SetActivityTitle(std::string title);
  void SetLegion(std::string name) { legion = std::move(name); }
  void SetLegionRanklevel(int32_t level) { legionRanklevel = level; }
  // A logout forgets who was there.
  void SetLoginStatus(bool isLogin);
  void Clear();  // before the next player's things are read; who that is stays

  // ---- How far ----

  int32_t level() const { return session().level(); }
  int32_t exp() const { return exp_; }               // since the first level
  int32_t GetExp() const;                            // since the present one
  int32_t GetMaxExp() const;                         // that the present one takes
  static int32_t GetTotalMaxExpByLv(int32_t level);  // that all levels up to this one take
  int32_t BeginLevel = 0, EndLevel = 0;              // of the last rise
  bool IsLevelUp() const { return LevelUpNum > 0; }  // whether the last experience raised the level
  int32_t LevelUpNum = 0;
  void SetLevel(int32_t level) { session().setLevel(level); }
  void SetExp(int32_t exp) { exp_ = exp; }
  void AddExp(int32_t num);

  int32_t FeatLevel() const { return feat_.PlayerFeatLevel; }
  const PlayerFeatModel& FeatModel() const { return feat_; }
  void SetFeatLevel(int32_t level);
  void AddFeatLevel(int32_t levels);
  int32_t LawCount = 0;       // feat laws used today
  int32_t GetLawNum() const;  // that are left

  int32_t privilege() const { return privilege_; }
  void SetPrivilege(int32_t privilege);
  int32_t Vip_Level() const;
  void Vip_Level(int32_t level);
  int32_t Exp_Vip() const;
  void Exp_Vip(int32_t exp);
  void AddVipExp(int32_t num);

  // Kept among the city's properties.
  int32_t Honor() const;
  void SetHonor(int32_t honor);
  int32_t HonorSection() const { return honorSection_; }
  void SetHonorSection(int32_t honor);
  int32_t GetHonorRank() const;
  void SetHonorRank(int32_t rank);  // only a higher one counts
  int32_t ClanTask() const;
  void SetClanTask(int32_t tasks);
  int32_t onlineTime() const;
  void onlineTime(int32_t time);

  // ---- How much ----

  int32_t gold() const { return gold_.num; }
  int32_t max_gold() const { return gold_.max; }
  int32_t food() const { return food_.num; }
  int32_t max_food() const { return food_.max; }
  int32_t Gem() const { return gem_; }
  bool IsGoldMax() const { return gold() >= max_gold(); }
  bool IsFoodMax() const { return food() >= max_food(); }
  void SetGold(int32_t num) { gold_.num = num; }
  void SetMaxGold(int32_t num) { gold_.max = num; }
  void AddGoldMaxNum(int32_t num) { gold_.max += num; }
  void SetFood(int32_t num) { food_.num = num; }
  void SetMaxFood(int32_t num) { food_.max = num; }
  void AddFoodMaxNum(int32_t num) { food_.max += num; }
  void SetGem(int32_t num) { gem_ = num; }
  void AddGold(int32_t num);  // a gain may go beyond the capacity once
  void AddFood(int32_t num);
  void AddGem(int32_t num);

  // Any of them by its code, see TokenType; 0 for an unknown one.
  int32_t GetTok(std::string_view code) const;
  int32_t GetTokMax(std::string_view code) const;  // 0: it has no limit
  std::string GetTokText(std::string_view code) const;
  static bool IsCounter(std::string_view code);     // "Tok_1" and its like
  void SetTok(std::string_view code, int32_t num);  // of a counter; others have setters of their own
  void AddTok(std::string_view code, int32_t num);  // of whatever GetTok knows; false codes change nothing
  void AddTokMax(std::string_view code, int32_t num);
  const OrderedMap<std::string, int32_t>& tokens() const { return tokens_; }

  // Points that come back with time: "Pnt_AP", "Pnt_EP", "Pnt_FP".
  struct Points {
    int32_t num = 0, max = 0;
    WallTime recovered;  // when they last did
  };
  int32_t ap() const { return ap_.num; }
  int32_t max_ap() const { return ap_.max; }
  int32_t ep() const { return ep_.num; }
  int32_t max_ep() const { return ep_.max; }
  int32_t fp() const { return fp_.num; }
  int32_t max_fp() const { return fp_.max; }
  const Points& GetPoints(std::string_view code) const;  // throws for what is no point
  void SetPoints(std::string_view code, const Points& points);
  void SetRecovered(std::string_view code, WallTime time);
  void AddAp(int32_t num);  // what is spent is experience of the city
  void AddEp(int32_t num);
  void AddFp(int32_t num);
  void RefreshApMax();  // the capacities anew, from levels and buffs
  void RefreshEPMax();
  void RefreshFPMax();

  // ---- Feats: the question of the day, and the heroes that one may choose ----

  std::string Event_Id;
  std::vector<ReqBaseData> Event_Bonus_List;
  bool Is_Change_Answer = false;
  // A new question, with what each of its two answers brings. Without an id it is drawn here.
  void SetFeatEventInfo(const std::string& id, const Json& reward1, const Json& reward2, bool isChangeAnswer = false);
  const std::vector<FeatSelectHeroModel>& SelectDataList() const { return selectDataList_; }
  void InitSelectHeroListData();
  void SetSelectHeroData(std::string_view index, const std::string& select);
  bool CheckHasSelectHero() const;

  // ---- News ----

  Event<> OnFoodChange, OnGoldChange, OnTokenChange, OnLevelup, OnExpChange, OnPrivilegeChange, OnFeatLevelUp;
  Event<> OnHeadChange, OnTitleChange;
  Event<int64_t> OnChangeUserID;
  Event<std::string> OnChangeServer;  // its name
  Event<> OnChangePlayerName;
  Event<std::string, double> OnGemReceived;          // from where, how many
  Event<std::string, int32_t, double> OnGemConsume;  // for what, its group, how many
  // For the analysis of how people play: a label, and what belongs to it.
  Event<std::string, ValueMap> OnCustomizeEvent;

private:
  struct Store {
    int32_t num = 0, max = 0;
  };
  Points& points(std::string_view code);
  void addToStore(Store& store, int32_t num, const Event<>& changed);
  void addPoints(std::string_view code, int32_t num);
  void refreshMax(std::string_view code, const char* buff);
  int32_t baseCapacity(std::string_view code) const;
  void levelUp(int32_t levels);
  void sortSelectHeroList();

  std::string name_, head_, title_, activityTitle_;
  PlayerHeadModel headModel_;
  PlayerFeatModel feat_;
  int32_t exp_ = 0, gem_ = 0, privilege_ = 0, honorSection_ = 0;
  Store gold_, food_;
  Points ap_, ep_, fp_;
  OrderedMap<std::string, int32_t> tokens_;
  std::vector<FeatSelectHeroModel> selectDataList_;
};

}  // namespace GameData

inline GameData::PlayerData& player() { return GameData::PlayerData::Instance(); }

}  // namespace Ostra
