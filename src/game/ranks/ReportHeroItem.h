#pragma once

#include <string>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "modes/arena/ArenaListModel.h"
#include "ranks/RankLists.h"
#include "record/LocalRecordModel.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

struct heroTableItem;
class ItemBoxScript;
class PlayerHeadItem;

// The entry of one player or one hero in a list, such as a rank list. A tap on a player of the arena raises
// "ReportHeroItem.OnClickTarget" with the player's id and rank. Entries that have a Button_Click and show this player
// are then highlighted.
class ReportHeroItem : public Component {
public:
  // The elements of the entry. Elements that its template doesn't have are null.
  Ref<Image> Image_Icon, Image_IconBottom, Image_IconTop, Image_Career, Image_StarBG;
  Ref<Object> StarLayout;
  Ref<Text> Text_Level, Text_Name, Text_RankNum;
  Ref<GameButton> Button_Click, Button_Click1, Button_Click2, Button_Help;
  Ref<Object> Image_Select;

  void InitReportHeroItem(const LocalRecordHero& hero);
  void InitRankHeroItem(const RankListHero& hero);
  // A tap on Button_Click2 raises an event. Its name is "FightRankListItemUI.OnClickEventBtn2" followed by the player's
  // id, and its argument is heroIndex.
  void InitRankHeroItem(const RankListHero& hero, int64_t heroUserID, int32_t heroIndex);
  void InitRankHeroItem(const ArenaHeroData& hero);
  // Shows a player. With `index` 1 or 2, the head icon is smaller than with other values.
  void InitRankHeroItem(const std::string& cityName, const std::string& activityTitle, const std::string& title,
      const std::string& head, int32_t index);
  void InitRankHeroItem(const ArenaListModel& player);

  void onCreated() override;

private:
  void OnClickGoBtn();
  void OnClickHelpBtn();
  void OnVisitPlayerHeroBtn();
  void OnSelectHeroId(const ValueList& arguments);
  void showHero(const std::string& codeName, int32_t stars, const std::string& level);
  Ref<PlayerHeadItem> showPlayer(
      const std::string& name, const std::string& title, const std::string& head, Callback<> tap);

  Subscription listening_;
  Ref<ItemBoxScript> box_;
  Ref<PlayerHeadItem> head_;
  ArenaListModel player_;  // the player that the entry shows; only for the arena's lists
  int64_t heroUserId_ = 0;
  int32_t heroIndex_ = 0;
};

}  // namespace Ostra
