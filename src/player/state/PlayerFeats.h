#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "state/PlayerFeatModel.h"
#include "state/ReqsData.h"
#include "values/Value.h"
#include "world/Event.h"

namespace Ostra::GameData {

// The player's official rank, and the functions that it gives. These are the laws that the player can use each day, the
// question of the day, and a choice of rewards for each new rank.
class PlayerFeats {
public:
  int32_t FeatLevel() const { return feat_.PlayerFeatLevel; }
  const PlayerFeatModel& FeatModel() const { return feat_; }
  void SetFeatLevel(int32_t level);
  void AddFeatLevel(int32_t levels);
  int32_t LawCount = 0;       // laws that were used today
  int32_t GetLawNum() const;  // number of laws that can still be used today

  std::string Event_Id;                       // id of the question of the day in the table Feat_event_word
  std::vector<ReqBaseData> Event_Bonus_List;  // the reward for each answer to the question of the day
  bool Is_Change_Answer = false;
  // Sets a new question and the rewards of its two answers. If `id` is empty, chooses a random question.
  void SetFeatEventInfo(const std::string& id, const Json& reward1, const Json& reward2, bool isChangeAnswer = false);

  const std::vector<FeatSelectHeroModel>& SelectDataList() const { return selectDataList_; }
  void InitSelectHeroListData();
  void SetSelectHeroData(std::string_view index, const std::string& select);
  bool CheckHasSelectHero() const;

  Event<> OnFeatLevelUp;

protected:
  void clear();

private:
  void sortSelectHeroList();

  PlayerFeatModel feat_;
  std::vector<FeatSelectHeroModel> selectDataList_;
};

}  // namespace Ostra::GameData
