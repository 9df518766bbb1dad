#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "state/PlayerFeatModel.h"
#include "state/ReqsData.h"
#include "values/Event.h"
#include "values/Value.h"

namespace Ostra::GameData {

// The player's feats: their level and its laws, the question of the day, and the heroes that one may choose.
class PlayerFeats {
public:
  int32_t FeatLevel() const { return feat_.PlayerFeatLevel; }
  const PlayerFeatModel& FeatModel() const { return feat_; }
  void SetFeatLevel(int32_t level);
  void AddFeatLevel(int32_t levels);
  int32_t LawCount = 0;       // feat laws used today
  int32_t GetLawNum() const;  // that are left

  std::string Event_Id;
  std::vector<ReqBaseData> Event_Bonus_List;
  bool Is_Change_Answer = false;
  // A new question, with what each of its two answers brings. Without an id it is drawn here.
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
