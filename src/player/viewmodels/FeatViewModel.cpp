#include "viewmodels/FeatViewModel.h"

#include "account/PlayerInfo.h"
#include "heroes/BuildingAddress.h"
#include "heroes/FeatServerMessage.h"
#include "heroes/FeatTalentData.h"
#include "heroes/LineupHelper.h"
#include "rules/Feats.h"
#include "state/BuffContainer.h"
#include "state/Gains.h"
#include "state/GameRules.h"
#include "tables/BuffTableItem.h"
#include "tables/ExcelData.h"
#include "tables/Feat_event_wordTableItem.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Feat_talentTableItem.h"
#include "tables/TimeHelper.h"
#include "tables/title_iconTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

using Talent = std::shared_ptr<FeatTalentModel>;

FeatTalentData& tree() { return FeatTalentData::Instance(); }

int32_t levelOf(std::string_view talent) {
  const Talent found = tree().Find(std::string(talent));
  return found ? found->CurLevel : 0;
}

const Feat_levelTableItem* rankOf(int32_t level) { return ExcelData::GetFeat_levelDic().find(std::to_string(level)); }

rules::OfficialRankProgress progress() {
  return {player().level(), LineupHelper::GetLineupBattleValue(BattleLineupType::Attack), player().Honor()};
}

// A requirement of an official rank, with the player's progress.
struct NextRankRequirement {
  const char* text;
  int32_t have, need;
};
std::vector<NextRankRequirement> requirementsOf(const Feat_levelTableItem& rank) {
  const rules::OfficialRankProgress have = progress(), need = rules::neededFor(rank);
  std::vector<NextRankRequirement> requirements = {
      {"UI_Feat_CityLevel", have.level, need.level},
      {"UI_Feat_Might", have.might, need.might},
      {"UI_Feat_Honor", have.honour, need.honour},
  };
  std::erase_if(requirements, [](const NextRankRequirement& requirement) { return requirement.need <= 0; });
  return requirements;
}

std::string coloured(const std::string& text, bool isGood) {
  return fmt::format("<color={}>{}</color>", isGood ? "#87FF7E" : "#FF6161", text);
}

// Returns the bonus as text, such as "+4%" or "+5".
std::string effectOf(const Feat_talentTableItem& row) {
  constexpr std::string_view kRate = "2";
  const BuffTableItem* const buff = ExcelData::GetBuffDic().find(row.Buff_ID);
  if (!buff) return "";
  return buff->ModifyType == kRate ? fmt::format("{:+.0f}%", buff->ModifyValue * 100)
                                   : fmt::format("{:+.0f}", buff->ModifyValue);
}

Offer offerOf(const FeatTalentModel& talent, const Feat_talentTableItem& row) {
  return {.tid = talent.TalentName,
      .name = textOf(row.NameTextID),
      .info = textOf(row.InfoTextID, {DisplayItems::duration(row.Time)}),  // laws name their duration
      .icon = iconOf(IconType::FeatTalentIcon, std::string(row.Icon)),
      .level = talent.CurLevel};
}

Offer nextLevelOf(const Talent& talent) {
  const Feat_talentTableItem* const next = talent->GetNextTalent();
  Offer offer = offerOf(*talent, next ? *next : talent->GetCurTalent());
  offer.time = textOf("UI_Feat_TalentLevel", {talent->CurLevel, talent->GetMaxLevel()});
  const std::string now = talent->CurLevel > 0 ? effectOf(talent->GetCurTalent()) + (next ? " → " : "") : "";
  offer.info += "  " + now + (next ? effectOf(*next) : "");
  offer.needs(next != nullptr, "UI_BuildingUpgrade_03");
  if (!next) return offer;
  offer.time += textOf("UI_Feat_TalentPrice", {next->Talent_cost});
  offer.costs = CostLine::ofReq(next->Talent_cost_req);
  const Feat_levelTableItem* const rank = rankOf(next->Feat_level);
  const rules::MissingTalentConditions obstacles =
      rules::missingConditions(*next, player().FeatLevel(), tree().GetTalentPoint(), &levelOf);
  offer.needs(!obstacles.rank, "UI_Feat_NeedRank", {rank ? textOf(rank->NameTextID) : ""});
  if (obstacles.talent >= 0)
    if (const Talent first = tree().Find(std::string(next->GetUnlock_talent_ID_ByIndex(obstacles.talent))))
      offer.needs(false, "UI_Feat_NeedTalent",
          {textOf(first->GetCurTalent().NameTextID), next->GetUnlock_talent_level_ByIndex(obstacles.talent)});
  offer.needs(!obstacles.points, "UI_Feat_NeedPoints", {next->Talent_cost});
  offer.needsCosts();
  return offer;
}

const FeatSelectHeroModel* openChoice() {
  const auto& choices = player().SelectDataList();
  const auto open =
      std::ranges::find_if(choices, [](const auto& choice) { return choice.IsCanGet() && !choice.IsGetOver(); });
  return open == choices.end() ? nullptr : &*open;
}

// Calls `done` only for the next answer, because the screen may be closed before a later answer.
void callOnce(Callback<>& answered, Callback<> done) {
  answered = [&answered, done = std::move(done)] {
    const Callback<> waiting = done;
    answered = {};  // deletes this callback, so the next line can only use local variables
    waiting();
  };
}

}  // namespace

// --- Ranks.

Offer FeatViewModel::rank() {
  const Feat_levelTableItem* const next = rankOf(player().FeatLevel() + 1);
  const Feat_levelTableItem* const shown = next ? next : rankOf(player().FeatLevel());
  if (!shown) return {};
  Offer offer{.tid = next ? std::string(next->ListID) : "",
      .name = textOf(shown->NameTextID),
      .info = textOf(shown->PowerTextID),
      .level = player().FeatLevel()};
  if (const title_iconTableItem* const title = ExcelData::Gettitle_iconTableItem(shown->Title))
    offer.icon = iconOf(IconType::TitleIcon, std::string(title->BodyIcon));
  offer.needs(next != nullptr, "UI_Feat_LastRank");
  if (!next) return offer;
  offer.costs = CostLine::asGains(CostLine::ofReq(next->Reward_Fixed));
  for (const NextRankRequirement& requirement : requirementsOf(*next)) {
    const bool isMet = requirement.have >= requirement.need;
    offer.info += "\n" + coloured(textOf(requirement.text, {requirement.have, requirement.need}), isMet);
  }
  offer.needs(isReady(offer.tid), "UI_Feat_NotReady");
  return offer;
}

bool FeatViewModel::isReady(const std::string& rank) {
  const Feat_levelTableItem* const row = ExcelData::GetFeat_levelDic().find(rank);
  return row && progress().reaches(rules::neededFor(*row));
}

void FeatViewModel::rise(Callback<> done) {
  const Feat_levelTableItem* const next = rankOf(player().FeatLevel() + 1);
  if (!next || !rank().missing.empty()) return;
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  GameUtility::CheckResIsFullByReq(next->Reward_Fixed, [done](bool yes) {
    if (!yes) return done();
    BuildingAddress::townHall().ask<Gains>(C2S_USEREXINFO_UPGRADE(), [done](const Gains& gains) {
      player().AddFeatLevel(1);
      done();
      showRewards(gains);
    });
  });
}

std::vector<CostLine> FeatViewModel::rewards() {
  std::vector<CostLine> rewards;
  if (const auto* const choice = openChoice())
    for (int32_t i = 0; i < Feat_levelTableItem::Reward_Select_Count(); ++i) {
      const std::vector<CostLine> gains =
          DisplayItems::gains(QDNWDef::DefInstance::getReqList(choice->LevelData->GetReward_Select_ByIndex(i)));
      if (gains.empty()) break;
      rewards.push_back(gains.front());
    }
  return rewards;
}

void FeatViewModel::chooseReward(int32_t place, Callback<> done) {
  const auto* const choice = openChoice();
  if (!choice) return;
  const std::string rank(choice->LevelData->ListID);
  GameUtility::CheckResIsFullByReq(choice->LevelData->GetReward_Select_ByIndex(place - 1), [=](bool yes) {
    if (!yes) return done();
    FeatServerMessage& server = FeatServerMessage::Instance();
    callOnce(server.OnC2S_Feat_Select_HeroResponse, done);
    server.SendOnC2S_Feat_Select_Hero(rank, place - 1);
  });
}

// --- Talents and laws.

std::vector<Offer> FeatViewModel::talents() {
  std::vector<Offer> offers;
  for (const auto& [name, talent] : tree().All()) offers.push_back(nextLevelOf(talent));
  return offers;
}

void FeatViewModel::learn(const std::string& tid) {
  if (const Talent talent = tree().Find(tid); talent && nextLevelOf(talent).missing.empty())
    FeatServerMessage::Instance().SendOnC2S_Feat_SetTalent(*talent);
}

int32_t FeatViewModel::points() { return tree().GetTalentPoint(); }

namespace {

// A law that is in force can't be issued again, because that would waste one of the day's uses. A higher level can
// replace a lower one.
Offer lawOffer(const FeatTalentModel& law) {
  const Feat_talentTableItem& row = law.GetCurTalent();
  Offer offer = offerOf(law, row);
  offer.info += "  " + effectOf(row);
  offer.time = row.Time > 0 ? DisplayItems::duration(row.Time) : "";
  offer.needs(law.CurLevel > 0, "UI_Feat_LawUnknown");
  if (const auto running = GameData::ServerBuffData::Instance().GetByBuffListID(row.Buff_ID)) {
    const int32_t left = toInt(TimeHelper::GetCurrentToTarget(running->endTime));
    if (running->endTime > 0) offer.time = textOf("UI_Feat_LawLeft", {DisplayItems::duration(std::max(0, left))});
    offer.missing = coloured(textOf("UI_Feat_LawInForce"), true);
  }
  offer.needs(player().GetLawNum() > 0, "UI_Feat_NoLaws");
  return offer;
}

}  // namespace

std::vector<Offer> FeatViewModel::laws() {
  std::vector<Offer> offers;
  for (const auto& [name, law] : tree().FeatLawtDic) offers.push_back(lawOffer(*law));
  return offers;
}

void FeatViewModel::useLaw(const std::string& tid) {
  const Talent law = tree().Find(tid);
  if (law && lawOffer(*law).missing.empty()) FeatServerMessage::Instance().SendOnC2S_Feat_Law_Use(*law);
}

// --- Questions of the people.

Offer FeatViewModel::question() {
  const Feat_event_wordTableItem* const row = ExcelData::GetFeat_event_wordDic().find(player().Event_Id);
  Offer question{.costs = CostLine::ofReq("req_feat_event")};
  if (row) question.name = textOf(row->Problem);
  question.needs(row && !player().Event_Bonus_List.empty(), "UI_Feat_NoQuestion");
  question.needs(question.canPay(), "UI_Feat_Later");
  return question;
}

std::vector<DisplayItem> FeatViewModel::answers() {
  std::vector<DisplayItem> answers;
  const Feat_event_wordTableItem* const row = ExcelData::GetFeat_event_wordDic().find(player().Event_Id);
  const auto& bonuses = player().Event_Bonus_List;
  for (size_t i = 0; row && i < bonuses.size(); ++i)
    answers.push_back({.tid = std::to_string(i + 1),
        .name = textOf(i == 0 ? row->Answer_A : row->Answer_B),
        .icon = iconOf(bonuses[i].IconType, bonuses[i].Icon),
        .num = bonuses[i].Num});
  return answers;
}

void FeatViewModel::answer(int32_t place, Callback<> done) {
  const auto& bonuses = player().Event_Bonus_List;
  if (!question().missing.empty() || place < 1 || place > std::ssize(bonuses)) return;
  const std::string& gain = bonuses[static_cast<size_t>(place - 1)].ResType;
  const Callback<bool> go = [place, done](bool yes) {
    if (!yes) return done();
    FeatServerMessage& server = FeatServerMessage::Instance();
    callOnce(server.OnC2S_Feat_Event_AnswerResponse, done);
    server.SendC2S_Feat_Event_Answer(std::to_string(place));
  };
  if (GameUtility::IsNeedCheckResIsFull(gain))
    GameUtility::CheckResIsFull(gain, go);
  else
    go(true);
}

const MemberTable<FeatViewModel> kFeatViewModel = Members<&FeatViewModel::rank, &FeatViewModel::isReady,
    &FeatViewModel::rise, &FeatViewModel::rewards, &FeatViewModel::chooseReward, &FeatViewModel::talents,
    &FeatViewModel::learn, &FeatViewModel::points, &FeatViewModel::laws, &FeatViewModel::useLaw,
    &FeatViewModel::question, &FeatViewModel::answers, &FeatViewModel::answer>{};

}  // namespace Ostra
