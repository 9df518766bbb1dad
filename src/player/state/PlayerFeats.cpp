#include "state/PlayerFeats.h"

#include "core/EventHelper.h"
#include "core/StableSort.h"
#include "state/DefInstance.h"
#include "state/HintSystemManager.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "world/Random.h"

namespace Ostra::GameData {

void PlayerFeats::SetFeatLevel(int32_t level) {
  feat_.InitByLevel(level);
  player().RefreshFPMax();
}

void PlayerFeats::AddFeatLevel(int32_t levels) {
  const Feat_levelTableItem* const before = feat_.PlayerFeatLevelTableItem;
  const bool hadItsTitle = before && before->Title == player().Title();
  SetFeatLevel(FeatLevel() + levels);
  player().RefreshApMax();
  player().RefreshEPMax();
  if (hadItsTitle) player().SetTitle("");
  if (session().isMyCityShown) EventHelper::Do(OnFeatLevelUp);
  sortSelectHeroList();
  HintSystemManager::Instance().CheckFeatLawHint();
}

int32_t PlayerFeats::GetLawNum() const {
  return (feat_.PlayerFeatLevelTableItem ? feat_.PlayerFeatLevelTableItem->LawDailyTimes : 0) - LawCount;
}

void PlayerFeats::SetFeatEventInfo(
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

void PlayerFeats::InitSelectHeroListData() {
  selectDataList_.clear();
  const auto levels = static_cast<int32_t>(ExcelData::GetFeat_levelDic().size());
  for (int32_t level = 0; level <= levels; ++level) {  // the first row of the table has the id 0 or 1
    FeatSelectHeroModel choice(level);
    const Feat_levelTableItem* const row = choice.LevelData;
    if (row && !row->RewardSelectTitleTextID.empty() && !row->Reward_Select_1.empty())
      selectDataList_.push_back(std::move(choice));
  }
  sortSelectHeroList();
}

void PlayerFeats::SetSelectHeroData(std::string_view index, const std::string& select) {
  for (FeatSelectHeroModel& choice : selectDataList_)
    if (choice.LevelData->ListID == index) {
      choice.SelectIndex = select;
      break;
    }
  sortSelectHeroList();
}

// Sorts the choices of rewards. First come the choices that the player can make now, then those that need a higher
// rank, then those that were made.
void PlayerFeats::sortSelectHeroList() {
  const auto rank = [](const FeatSelectHeroModel& choice) {
    return (choice.IsGetOver() ? 2 : 0) + (choice.IsCanGet() ? 0 : 1);
  };
  stableSort(
      selectDataList_, [&](const FeatSelectHeroModel& a, const FeatSelectHeroModel& b) { return rank(a) < rank(b); });
  HintSystemManager::Instance().CheckFeatSelectHeroHint();
}

bool PlayerFeats::CheckHasSelectHero() const {
  return std::ranges::any_of(
      selectDataList_, [](const FeatSelectHeroModel& choice) { return choice.IsCanGet() && !choice.IsGetOver(); });
}

void PlayerFeats::clear() {
  feat_ = {};
  LawCount = 0;
  Event_Id.clear();
  Event_Bonus_List.clear();
  Is_Change_Answer = false;
  selectDataList_.clear();
}

}  // namespace Ostra::GameData
