#include "heroes/FeatServerMessage.h"

#include "core/EventHelper.h"
#include "core/Session.h"
#include "heroes/BuildingAddress.h"
#include "net/messages/ServerRecords.h"
#include "state/BuffContainer.h"
#include "state/DefInstance.h"
#include "state/Gains.h"
#include "state/HintSystemManager.h"
#include "state/PlayerData.h"
#include "tables/BuffTableItem.h"
#include "tables/ExcelData.h"
#include "tables/Feat_talentTableItem.h"

namespace Ostra {

namespace {

using Gains = std::vector<ServerDataSynchronize::ReqVO>;

constexpr int64_t kBuffOfLaw = -999;  // the id of a law's buff until the server sends the real one

}  // namespace

void FeatServerMessage::SendC2S_Feat_Event_Answer(const std::string& select_id) {
  BuildingAddress::townHall().ask<QuestionRewards>(
      C2S_USEREXINFO_REWARD_GET{select_id}, {this, &FeatServerMessage::handleAnswer});
}

void FeatServerMessage::handleAnswer(const QuestionRewards& answer) {
  GameData::PlayerData::Instance().SetFeatEventInfo("", answer.answer1Req, answer.answer2Req);
  if (!answer.req.is_null()) showGains(QDNWDef::DefInstance::createDefReqs(answer.req));
  EventHelper::Do(OnC2S_Feat_Event_AnswerResponse);
}

void FeatServerMessage::SendOnC2S_Feat_Select_Hero(const std::string& index, int32_t hero_index) {
  const std::string choice = fmt::format_int(hero_index + 1).str();
  BuildingAddress::townHall().ask<Gains>(
      C2S_USEREXINFO_REWARD{index, choice}, [this, index, choice](const Gains& gains) {
        GameData::PlayerData::Instance().SetSelectHeroData(index, choice);
        showRewards(gains);
        EventHelper::Do(OnC2S_Feat_Select_HeroResponse);
      });
}

void FeatServerMessage::SendOnC2S_Feat_SetTalent(FeatTalentModel& talent_data) {
  const std::string level = fmt::format_int(talent_data.CurLevel + 1).str();
  const Feat_talentTableItem* const next = talent_data.GetNextTalent();
  BuildingAddress::townHall().send(C2S_USEREXINFO_TALENT_LIGNTEN{talent_data.TalentName, level});
  FeatTalentData::Instance().SetTalentLevelInfo(talent_data.TalentName, level);
  if (next && next->Type != FeatTalentModel::FEAT_TALENT_TYPE_TALENT) HintSystemManager::Instance().CheckFeatLawHint();
}

void FeatServerMessage::SendOnC2S_Feat_Law_Use(FeatTalentModel& talent_data) {
  const Feat_talentTableItem& law = talent_data.GetCurTalent();
  const WallTime now = session().serverNow();
  BuildingAddress::townHall().send(C2S_USEREXINFO_LAW_USE{law.ListID}, now);
  ++GameData::PlayerData::Instance().LawCount;
  HintSystemManager::Instance().CheckFeatLawHint();

  const BuffTableItem* const row = ExcelData::GetBuffDic().find(law.Buff_ID);
  if (!row) return;
  auto& running = GameData::ServerBuffData::Instance();
  // The player may renew a buff that is still active. The new buff then replaces the old one.
  for (const Feat_talentTableItem* const level : talent_data.data_list)
    while (const auto before = running.GetByBuffListID(level->Buff_ID)) running.RemoveBuff(before);
  const auto buff = std::make_shared<BuffData>();
  buff->instanceId = kBuffOfLaw;
  buff->startTime = TimeHelper::DateTimeToJavaLongTime(now);
  buff->endTime = law.Time == -1 ? 0 : buff->startTime + int64_t{law.Time} * 1000;
  buff->codename = row->Action;
  buff->buffId = row->ListID;
  running.AddBuff(buff);
}

const MemberTable<FeatServerMessage> kFeatServerMessage = Members<&FeatServerMessage::Instance,
    &FeatServerMessage::OnC2S_Feat_Event_AnswerResponse, &FeatServerMessage::OnC2S_Feat_Select_HeroResponse,
    &FeatServerMessage::SendC2S_Feat_Event_Answer, &FeatServerMessage::SendOnC2S_Feat_Select_Hero,
    &FeatServerMessage::SendOnC2S_Feat_SetTalent, &FeatServerMessage::SendOnC2S_Feat_Law_Use>{};

}  // namespace Ostra
