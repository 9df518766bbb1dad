#include "state/PlayerData.h"

#include "core/EventHelper.h"
#include "rules/Purse.h"
#include "rules/RefillingPoints.h"
#include "state/CityPropertyValueData.h"
#include "state/HintSystemManager.h"
#include "state/PlayerDataReset.h"
#include "state/PlayerItemData.h"
#include "state/RecoverManager.h"
#include "state/UserBuffManager.h"
#include "tables/ExcelData.h"
#include "tables/att_recover_autoTableItem.h"
#include "ui/widgets/NumHelper.h"

namespace Ostra::GameData {

namespace {

const PlayerDataReset kPlayer({
    .clear = [] { player().Clear(); },
    .beginDay =
        [] {
          player().LawCount = 0;
          HintSystemManager::Instance().CheckFeatLawHint();
        },
});

}  // namespace

void PlayerData::SetLoginStatus(bool isLogin) {
  session().setLogin(isLogin);
  if (isLogin) return;
  ServerInfo::Leave();
  session().setUserId(0);
  session().setLevel(0);
  tokens_.clear();
  name_.clear();
  Vip_Level(0);
  CityPropertyValueData::Instance().SetLongValue(CityPropertyValueType::CreateTime, 0);
}

void PlayerData::Clear() {
  PlayerProfile::clear();
  PlayerExperience::clear();
  PlayerFeats::clear();
  PlayerCurrencies::clear();
  ap_ = ep_ = fp_ = {};
}

// --- Amounts by code.

int32_t PlayerData::GetTok(std::string_view code) const {
  if (code == TokenType::Gold) return gold();
  if (code == TokenType::Elixir) return food();
  if (code == TokenType::Gem) return Gem();
  if (code == TokenType::Medal) return Honor();
  if (code == TokenType::Pnt_AP) return ap();
  if (code == TokenType::Pnt_EP) return ep();
  if (code == TokenType::Pnt_FP) return fp();
  if (code == TokenType::Exp_City) return exp();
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

void PlayerData::AddTok(std::string_view code, int32_t num) {
  if (code == TokenType::Gold) return AddGold(num);
  if (code == TokenType::Elixir) return AddFood(num);
  if (code == TokenType::Gem) return AddGem(num);
  if (code == TokenType::Pnt_AP) return AddAp(num);
  if (code == TokenType::Pnt_EP) return AddEp(num);
  if (code == TokenType::Pnt_FP) return AddFp(num);
  if (code == TokenType::Exp_City) return AddExp(num);
  if (code == TokenType::Exp_Vip) return AddVipExp(num);
  if (code == TokenType::Medal) return SetHonor(rules::changed(Honor(), num));
  if (!IsCounter(code)) return;
  SetTok(code, rules::changed(GetTok(code), num));
  EventHelper::Do(OnTokenChange);
}

void PlayerData::AddTokMax(std::string_view code, int32_t num) {
  if (code == TokenType::Gold) AddGoldMaxNum(num);
  if (code == TokenType::Elixir) AddFoodMaxNum(num);
  EventHelper::Do(OnTokenChange);
}

// --- Points that refill over time.

PlayerData::Points& PlayerData::points(std::string_view code) {
  if (code == TokenType::Pnt_AP) return ap_;
  if (code == TokenType::Pnt_EP) return ep_;
  if (code == TokenType::Pnt_FP) return fp_;
  throw Error("Unknown points '{}'. Use Pnt_AP, Pnt_EP or Pnt_FP.", code);
}
const PlayerData::Points& PlayerData::GetPoints(std::string_view code) const {
  return const_cast<PlayerData*>(this)->points(code);
}
void PlayerData::SetPoints(std::string_view code, const Points& held) { points(code) = held; }
void PlayerData::SetRecovered(std::string_view code, WallTime time) { points(code).recovered = time; }

void PlayerData::addPoints(std::string_view code, int32_t num) {
  if (num < 0) RecoverManager::Of(code)->RefillDue();
  Points& held = points(code);
  held.num = rules::changed(held.num, num);
  RecoverManager::Of(code)->CheckRecoverState(false);
  EventHelper::Do(OnTokenChange);
}
void PlayerData::AddEp(int32_t num) { addPoints(TokenType::Pnt_EP, num); }
void PlayerData::AddFp(int32_t num) { addPoints(TokenType::Pnt_FP, num); }
void PlayerData::AddAp(int32_t num) {
  if (num < 0) RecoverManager::Of(TokenType::Pnt_AP)->RefillDue();  // otherwise the next check could fail wrongly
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

const MemberTable<PlayerData> kPlayerData = Members<&PlayerData::Instance, &PlayerData::IsLogin, &PlayerData::userId,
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

const MemberTable<TokenType> kTokenType = Members<&TokenType::HeroSoul, &TokenType::Wood, &TokenType::Stone,
    &TokenType::SoulJade, &TokenType::SoulCrystal, &TokenType::Honor, &TokenType::Prestige, &TokenType::LegionPoints,
    &TokenType::TechLabPoints, &TokenType::MagicStone, &TokenType::Tok_11, &TokenType::Tok_12,
    &TokenType::Tok_CityBattle_2, &TokenType::Tok_Banquet_1, &TokenType::Tok_Mastery, &TokenType::Tok_Expedition,
    &TokenType::Gold, &TokenType::Elixir, &TokenType::Gem, &TokenType::Medal, &TokenType::Shield, &TokenType::Pnt_AP,
    &TokenType::Pnt_EP, &TokenType::Pnt_FP, &TokenType::UpStarStone, &TokenType::Exp_City, &TokenType::Exp_Vip,
    &TokenType::BattleValue, &TokenType::Talent>{};

const MemberTable<PlayerData::Points> kPoints =
    Members<&PlayerData::Points::num, &PlayerData::Points::max, &PlayerData::Points::recovered>{};

}  // namespace Ostra::GameData
