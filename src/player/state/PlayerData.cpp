#include "state/PlayerData.h"

#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "core/StableSort.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/faces/IHotScriptClanData.h"
#include "hotscript/faces/IHotScriptTotalPayRechargeData.h"
#include "rules/Daily.h"
#include "rules/Levels.h"
#include "rules/Points.h"
#include "rules/Purse.h"
#include "state/BattleHandOvers.h"
#include "state/CityPropertyValueData.h"
#include "state/DefInstance.h"
#include "state/HintSystemManager.h"
#include "state/PlayerItemData.h"
#include "state/PlayerRecord.h"
#include "state/RecoverManager.h"
#include "state/UserBuffManager.h"
#include "state/VipData.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/TableHelper.h"
#include "tables/att_recover_autoTableItem.h"
#include "tables/exp_levelsTableItem.h"
#include "ui/widgets/NumHelper.h"
#include "world/Random.h"

namespace Ostra::GameData {

namespace {

constexpr const char* kTokens[] = {"Tok_1", "Tok_2", "Tok_3", "Tok_4", "Tok_5", "Tok_6", "Tok_7", "Tok_8", "Tok_9",
    "Tok_10", "Tok_11", "Tok_12", "Tok_CityBattle_2", "Tok_Banquet_1", "Tok_Mastery", "Tok_Expedition"};

using rules::changed;

const exp_levelsTableItem* levelRow(int32_t level) { return ExcelData::Getexp_levelsTableItem(std::to_string(level)); }

bool isOwnCityShown() { return session().isMyCity && session().isMyCityShown; }

CityPropertyValueData& properties() { return CityPropertyValueData::Instance(); }

const PlayerRecord kPlayer({
    .clear = [] { PlayerData::Instance().Clear(); },
    .beginDay =
        [] {
          PlayerData::Instance().LawCount = 0;
          HintSystemManager::Instance().CheckFeatLawHint();
        },
});

}  // namespace

// ---- Who ----

void PlayerData::SetUserID(int64_t id) {
  session().setUserId(id);
  EventHelper::Do(OnChangeUserID, id);
}

void PlayerData::SetName(std::string name) {
  name_ = std::move(name);
  EventHelper::Do(OnChangePlayerName);
  const auto& clan = HotScriptClassMapping::ClanData;
  if (clan && clan->IsHaveClan() && clan->HasMyClan()) clan->SetMyClanMemInfoName(name_);
}

void PlayerData::CurServerInfo(ServerInfo server) {
  const std::string name = server.Name;
  ServerInfo::Choose(std::move(server));
  EventHelper::Do(OnChangeServer, name);
}

const PlayerHeadModel& PlayerData::HeadModel() {
  if (!headModel_.HeadTableItem) headModel_.UpdateHeadModel(head_);
  return headModel_;
}

void PlayerData::SetHead(const std::string& head) {
  head_ = head.empty() ? "1" : head;
  headModel_.UpdateHeadModel(head_);
  if (isOwnCityShown()) EventHelper::Do(OnHeadChange);
}

void PlayerData::SetTitle(const std::string& title) {
  const Feat_levelTableItem* const feat = feat_.PlayerFeatLevelTableItem;
  title_ = title.empty() && feat ? feat->Title.str() : title;
  if (isOwnCityShown()) EventHelper::Do(OnTitleChange);
}

void PlayerData::SetActivityTitle(std::string title) {
  activityTitle_ = std::move(title);
  if (isOwnCityShown()) EventHelper::Do(OnTitleChange);
}

void PlayerData::SetLoginStatus(bool isLogin) {
  session().setLogin(isLogin);
  if (isLogin) return;
  ServerInfo::Leave();
  session().setUserId(0);
  session().setLevel(0);
  tokens_.clear();
  name_.clear();
  Vip_Level(0);
  properties().SetLongValue(CityPropertyValueType::CreateTime, 0);
}

void PlayerData::Clear() {
  oUserId = UserTodayOnlinTime = UserOnlinTime = unionId = 0;
  createTime = LoginTime = lastLoginTime = lastProtectTime = {};
  legionRanklevel = levelProgress = ArenaRank = IsFirstLogin = 0;
  BeginLevel = EndLevel = LevelUpNum = LawCount = 0;
  exp_ = gem_ = privilege_ = honorSection_ = 0;
  head_ = title_ = activityTitle_ = legion = Event_Id = "";
  headModel_ = {};
  feat_ = {};
  gold_ = food_ = {};
  ap_ = ep_ = fp_ = {};
  tokens_.clear();
  selectDataList_.clear();
  Event_Bonus_List.clear();
  Is_Change_Answer = false;
}

// ---- How far ----

int32_t PlayerData::GetExp() const { return level() <= 1 ? exp_ : exp_ - GetTotalMaxExpByLv(level() - 1); }

int32_t PlayerData::GetMaxExp() const {
  if (level() < 1) return 0;  // after a logout, while the city can still be seen
  const auto row = levelRow(level());
  return row ? row->ExpPoints : 0;
}

int32_t PlayerData::GetTotalMaxExpByLv(int32_t level) {
  int32_t sum = 0;
  for (int32_t i = 1; i <= level; ++i)
    if (const auto row = levelRow(i)) sum += row->ExpPoints;
  return sum;
}

void PlayerData::AddExp(int32_t num) {
  if (num < 0 || level() < 1) return;  // what the server sent may arrive after a logout
  LevelUpNum = 0;
  exp_ = changed(exp_, num);
  const int32_t levels = rules::levelAfter(level(), exp_, ExcelData::Getexp_levelsDic()) - level();
  levelUp(levels);
  LevelUpNum = levels;
  EventHelper::Do(OnExpChange);
  EventHelper::Do(OnTokenChange);
}

void PlayerData::levelUp(int32_t levels) {
  if (levels <= 0) return;
  BeginLevel = level();
  battleHandOvers().unlocked("", level() + levels, level());
  session().setLevel(level() + levels);
  RefreshApMax();
  RefreshEPMax();
  EventHelper::Do(OnLevelup);
}

void PlayerData::SetFeatLevel(int32_t level) {
  feat_.InitByLevel(level);
  RefreshFPMax();
}

void PlayerData::AddFeatLevel(int32_t levels) {
  const Feat_levelTableItem* const before = feat_.PlayerFeatLevelTableItem;
  const bool hadItsTitle = before && before->Title == title_;
  SetFeatLevel(FeatLevel() + levels);
  RefreshApMax();
  RefreshEPMax();
  if (hadItsTitle) SetTitle("");
  if (session().isMyCityShown) EventHelper::Do(OnFeatLevelUp);
}

int32_t PlayerData::GetLawNum() const { return rules::lawsLeft(loadedTables(), FeatLevel(), LawCount); }

void PlayerData::SetPrivilege(int32_t privilege) {
  privilege_ = privilege;
  EventHelper::Do(OnPrivilegeChange);
}

int32_t PlayerData::Vip_Level() const { return VipData::Instance().VipLevel(); }
void PlayerData::Vip_Level(int32_t level) { VipData::Instance().RefreshVipLevel(level); }
int32_t PlayerData::Exp_Vip() const { return VipData::Instance().VipExp(); }
void PlayerData::Exp_Vip(int32_t exp) { VipData::Instance().RefreshVipExp(exp); }

void PlayerData::AddVipExp(int32_t num) {
  if (num < 0) return;
  Exp_Vip(changed(Exp_Vip(), num));
  Vip_Level(rules::vipLevel(Exp_Vip(), ExcelData::Getvip_levelsDic()));
  EventHelper::Do(OnTokenChange);
}

int32_t PlayerData::Honor() const { return properties().GetIntValue(CityPropertyValueType::Honor); }
void PlayerData::SetHonor(int32_t honor) {
  properties().SetIntValue(CityPropertyValueType::Honor, honor);
  SetHonorSection(honor);
  EventHelper::Do(OnTokenChange);
}
void PlayerData::SetHonorSection(int32_t honor) { honorSection_ = TableHelper::GetHonorSection(honor); }
int32_t PlayerData::GetHonorRank() const { return properties().GetIntValue(CityPropertyValueType::HonorRank); }
void PlayerData::SetHonorRank(int32_t rank) {
  if (rank >= 1 && rank > GetHonorRank()) properties().SetIntValue(CityPropertyValueType::HonorRank, rank);
}
int32_t PlayerData::ClanTask() const { return properties().GetIntValue(CityPropertyValueType::ClanTask); }
void PlayerData::SetClanTask(int32_t tasks) { properties().SetIntValue(CityPropertyValueType::ClanTask, tasks); }
int32_t PlayerData::onlineTime() const { return properties().GetIntValue(CityPropertyValueType::OnlineTime); }
void PlayerData::onlineTime(int32_t time) { properties().SetIntValue(CityPropertyValueType::OnlineTime, time); }

// ---- How much ----

void PlayerData::addToStore(Store& store, int32_t num, const Event<>& onChange) {
  store.num = changed(store.num, num, store.max);
  EventHelper::Do(onChange);
  EventHelper::Do(OnTokenChange);
}
void PlayerData::AddGold(int32_t num) { addToStore(gold_, num, OnGoldChange); }
void PlayerData::AddFood(int32_t num) { addToStore(food_, num, OnFoodChange); }

void PlayerData::AddGem(int32_t num) {
  num = std::max(num, -gem_);
  const auto& paid = HotScriptClassMapping::TotalPayRecharge;
  if (num < 0 && paid) {
    paid->CurPayValue(paid->CurPayValue() - num);
    paid->DoAct();
  }
  gem_ = changed(gem_, num);
  EventHelper::Do(OnTokenChange);
  if (paid) paid->DoAct();
}

int32_t PlayerData::GetTok(std::string_view code) const {
  if (code == TokenType::Gold) return gold();
  if (code == TokenType::Elixir) return food();
  if (code == TokenType::Gem) return gem_;
  if (code == TokenType::Medal) return Honor();
  if (code == TokenType::Pnt_AP) return ap();
  if (code == TokenType::Pnt_EP) return ep();
  if (code == TokenType::Pnt_FP) return fp();
  if (code == TokenType::Exp_City) return exp_;
  if (code == TokenType::UpStarStone) return PlayerItemData::Instance().GetNum(TokenType::UpStarStone);
  const int32_t* const token = tokens_.find(code);
  return token ? *token : 0;
}

int32_t PlayerData::GetTokMax(std::string_view code) const {
  if (code == TokenType::Gold) return max_gold();
  if (code == TokenType::Elixir) return max_food();
  if (code == TokenType::Pnt_AP) return max_ap();
  if (code == TokenType::Pnt_EP) return max_ep();
  if (code == TokenType::Pnt_FP) return max_fp();
  return 0;
}

std::string PlayerData::GetTokText(std::string_view code) const {
  const int32_t num = GetTok(code);
  return code == TokenType::Gem ? std::to_string(num) : NumHelper::ToNumberString(static_cast<float>(num));
}

bool PlayerData::IsCounter(std::string_view code) { return std::ranges::find(kTokens, code) != std::end(kTokens); }

void PlayerData::SetTok(std::string_view code, int32_t num) {
  if (IsCounter(code)) tokens_[std::string(code)] = num;
}

void PlayerData::AddTok(std::string_view code, int32_t num) {
  if (code == TokenType::Gold) return AddGold(num);
  if (code == TokenType::Elixir) return AddFood(num);
  if (code == TokenType::Gem) return AddGem(num);
  if (code == TokenType::Pnt_AP) return AddAp(num);
  if (code == TokenType::Pnt_EP) return AddEp(num);
  if (code == TokenType::Pnt_FP) return AddFp(num);
  if (code == TokenType::Exp_City) return AddExp(num);
  if (code == TokenType::Exp_Vip) return AddVipExp(num);
  if (code == TokenType::Medal) return SetHonor(changed(Honor(), num));
  if (!IsCounter(code)) return;
  SetTok(code, changed(GetTok(code), num));
  EventHelper::Do(OnTokenChange);
}

void PlayerData::AddTokMax(std::string_view code, int32_t num) {
  if (code == TokenType::Gold) AddGoldMaxNum(num);
  if (code == TokenType::Elixir) AddFoodMaxNum(num);
  EventHelper::Do(OnTokenChange);
}

PlayerData::Points& PlayerData::points(std::string_view code) {
  if (code == TokenType::Pnt_AP) return ap_;
  if (code == TokenType::Pnt_EP) return ep_;
  if (code == TokenType::Pnt_FP) return fp_;
  throw Error("'{}' are no points", code);
}
const PlayerData::Points& PlayerData::GetPoints(std::string_view code) const {
  return const_cast<PlayerData*>(this)->points(code);
}
void PlayerData::SetPoints(std::string_view code, const Points& held) { points(code) = held; }
void PlayerData::SetRecovered(std::string_view code, WallTime time) { points(code).recovered = time; }

void PlayerData::addPoints(std::string_view code, int32_t num) {
  Points& held = points(code);
  held.num = changed(held.num, num);
  RecoverManager::Of(code)->CheckRecoverState(false);
  EventHelper::Do(OnTokenChange);
}
void PlayerData::AddEp(int32_t num) { addPoints(TokenType::Pnt_EP, num); }
void PlayerData::AddFp(int32_t num) { addPoints(TokenType::Pnt_FP, num); }
void PlayerData::AddAp(int32_t num) {
  if (static_cast<int64_t>(ap()) + num < 0) {
    EventHelper::DoException("Ap值减成负了");
    num = -ap();
  }
  const auto row = num < 0 ? ExcelData::Getatt_recover_autoTableItem(TokenType::Pnt_AP) : nullptr;
  if (row) AddExp(-num * row->CityExp);
  addPoints(TokenType::Pnt_AP, num);
}

int32_t PlayerData::baseCapacity(std::string_view code) const {
  const auto row = ExcelData::Getatt_recover_autoTableItem(code);
  return row ? rules::pointCapacity(*row, level(), FeatLevel()) : 0;
}

void PlayerData::refreshMax(std::string_view code, const char* buff) {
  const float added = buff ? UserBuff::UserBuffManager::Instance().GetBuffItem(buff).AddValue : 0;
  points(code).max = baseCapacity(code) + toInt(added);
  RecoverManager::Of(code)->CheckRecoverState(false);
  EventHelper::Do(OnTokenChange);
}
void PlayerData::RefreshApMax() { refreshMax(TokenType::Pnt_AP, UserBuff::BuffAction::APMax); }
void PlayerData::RefreshEPMax() { refreshMax(TokenType::Pnt_EP, UserBuff::BuffAction::EPMax); }
void PlayerData::RefreshFPMax() { refreshMax(TokenType::Pnt_FP, nullptr); }

// ---- Feats ----

void PlayerData::SetFeatEventInfo(
    const std::string& id, const Json& reward1, const Json& reward2, bool isChangeAnswer) {
  const std::vector<std::string> questions = id.empty() ? ExcelData::GetFeat_event_wordDataKeys() : std::vector{id};
  const auto milliseconds = static_cast<uint64_t>(session().serverNowMilliseconds());
  const int32_t drawn = Random(milliseconds).whole(0, static_cast<int32_t>(questions.size()));
  Event_Id = questions.empty() ? "" : questions[static_cast<size_t>(drawn)];
  Is_Change_Answer = !id.empty() && isChangeAnswer;
  Event_Bonus_List.clear();
  for (const Json* const reward : {&reward1, &reward2}) {
    const auto reqs = QDNWDef::DefInstance::createDefReqs(*reward);
    if (!reqs.empty()) Event_Bonus_List.emplace_back(reqs[0].type, reqs[0].codename, reqs[0].num);
  }
}

void PlayerData::InitSelectHeroListData() {
  selectDataList_.clear();
  const auto levels = static_cast<int32_t>(ExcelData::GetFeat_levelDic().size());
  for (int32_t level = 0; level < levels; ++level) {
    FeatSelectHeroModel choice(level);
    const Feat_levelTableItem* const row = choice.LevelData;
    if (row && !row->RewardSelectTitleTextID.empty() && !row->Reward_Select_1.empty())
      selectDataList_.push_back(std::move(choice));
  }
  sortSelectHeroList();
}

void PlayerData::SetSelectHeroData(std::string_view index, const std::string& select) {
  for (FeatSelectHeroModel& choice : selectDataList_)
    if (choice.LevelData->ListID == index) {
      choice.SelectIndex = select;
      break;
    }
  sortSelectHeroList();
}

// First what is still to be chosen, and of that what may be chosen now.
void PlayerData::sortSelectHeroList() {
  const auto rank = [](const FeatSelectHeroModel& choice) {
    return (choice.IsGetOver() ? 2 : 0) + (choice.IsCanGet() ? 0 : 1);
  };
  stableSort(
      selectDataList_, [&](const FeatSelectHeroModel& a, const FeatSelectHeroModel& b) { return rank(a) < rank(b); });
  HintSystemManager::Instance().CheckFeatSelectHeroHint();
}

bool PlayerData::CheckHasSelectHero() const {
  return std::ranges::any_of(
      selectDataList_, [](const FeatSelectHeroModel& choice) { return choice.IsCanGet() && !choice.IsGetOver(); });
}

const Described<PlayerData> kPlayerData = Members<&PlayerData::Instance, &PlayerData::IsLogin, &PlayerData::userId,
    &PlayerData::UserLongId, &PlayerData::oUserId, taking<>(&PlayerData::ChannelId),
    taking<>(&PlayerData::CurServerInfo), &PlayerData::name, &PlayerData::Head, &PlayerData::Title,
    &PlayerData::ActivityTitle, &PlayerData::HeadModel, &PlayerData::createTime, &PlayerData::LoginTime,
    &PlayerData::lastLoginTime, &PlayerData::lastProtectTime, &PlayerData::UserTodayOnlinTime,
    &PlayerData::UserOnlinTime, &PlayerData::unionId, &PlayerData::legion, &PlayerData::legionRanklevel,
    &PlayerData::levelProgress, &PlayerData::ArenaRank, &PlayerData::IsFirstLogin, &PlayerData::SetUserID,
    taking<std::string>(&PlayerData::ChannelId), taking<ServerInfo>(&PlayerData::CurServerInfo), &PlayerData::SetName,
    &PlayerData::SetHead, &PlayerData::SetTitle, &PlayerData::SetActivityTitle, &PlayerData::SetLegion,
    &PlayerData::SetLegionRanklevel, &PlayerData::SetLoginStatus, &PlayerData::Clear, &PlayerData::level,
    &PlayerData::exp, &PlayerData::GetExp, &PlayerData::GetMaxExp, &PlayerData::GetTotalMaxExpByLv,
    &PlayerData::BeginLevel, &PlayerData::EndLevel, &PlayerData::IsLevelUp, &PlayerData::LevelUpNum,
    &PlayerData::SetLevel, &PlayerData::SetExp, &PlayerData::AddExp, &PlayerData::FeatLevel, &PlayerData::FeatModel,
    &PlayerData::SetFeatLevel, &PlayerData::AddFeatLevel, &PlayerData::LawCount, &PlayerData::GetLawNum,
    &PlayerData::privilege, &PlayerData::SetPrivilege, taking<>(&PlayerData::Vip_Level),
    taking<int32_t>(&PlayerData::Vip_Level), taking<>(&PlayerData::Exp_Vip), taking<int32_t>(&PlayerData::Exp_Vip),
    &PlayerData::AddVipExp, &PlayerData::Honor, &PlayerData::SetHonor, &PlayerData::HonorSection,
    &PlayerData::SetHonorSection, &PlayerData::GetHonorRank, &PlayerData::SetHonorRank, &PlayerData::ClanTask,
    &PlayerData::SetClanTask, taking<>(&PlayerData::onlineTime), taking<int32_t>(&PlayerData::onlineTime),
    &PlayerData::gold, &PlayerData::max_gold, &PlayerData::food, &PlayerData::max_food, &PlayerData::Gem,
    &PlayerData::IsGoldMax, &PlayerData::IsFoodMax, &PlayerData::SetGold, &PlayerData::SetMaxGold,
    &PlayerData::AddGoldMaxNum, &PlayerData::SetFood, &PlayerData::SetMaxFood, &PlayerData::AddFoodMaxNum,
    &PlayerData::SetGem, &PlayerData::AddGold, &PlayerData::AddFood, &PlayerData::AddGem, &PlayerData::GetTok,
    &PlayerData::GetTokMax, &PlayerData::GetTokText, &PlayerData::IsCounter, &PlayerData::SetTok, &PlayerData::AddTok,
    &PlayerData::AddTokMax, &PlayerData::tokens, &PlayerData::ap, &PlayerData::max_ap, &PlayerData::ep,
    &PlayerData::max_ep, &PlayerData::fp, &PlayerData::max_fp, &PlayerData::GetPoints, &PlayerData::SetPoints,
    &PlayerData::SetRecovered, &PlayerData::AddAp, &PlayerData::AddEp, &PlayerData::AddFp, &PlayerData::RefreshApMax,
    &PlayerData::RefreshEPMax, &PlayerData::RefreshFPMax, &PlayerData::Event_Id, &PlayerData::Event_Bonus_List,
    &PlayerData::Is_Change_Answer, &PlayerData::SetFeatEventInfo, &PlayerData::SelectDataList,
    &PlayerData::InitSelectHeroListData, &PlayerData::SetSelectHeroData, &PlayerData::CheckHasSelectHero,
    &PlayerData::OnFoodChange, &PlayerData::OnGoldChange, &PlayerData::OnTokenChange, &PlayerData::OnLevelup,
    &PlayerData::OnExpChange, &PlayerData::OnPrivilegeChange, &PlayerData::OnFeatLevelUp, &PlayerData::OnHeadChange,
    &PlayerData::OnTitleChange, &PlayerData::OnChangeUserID, &PlayerData::OnChangeServer,
    &PlayerData::OnChangePlayerName, &PlayerData::OnGemReceived, &PlayerData::OnGemConsume,
    &PlayerData::OnCustomizeEvent>{};

const Described<PlayerData::Points> kPoints =
    Members<&PlayerData::Points::num, &PlayerData::Points::max, &PlayerData::Points::recovered>{};

}  // namespace Ostra::GameData
