#pragma once

#include <string>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "state/PlayerFeatModel.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

struct head_iconTableItem;
struct title_iconTableItem;

struct PlayerHeadHelper {
  // Returns the title from an activity if there is one, otherwise the player's own title.
  static std::string GetTitle(const std::string& activityTitle, const std::string& title) {
    return activityTitle.empty() ? title : activityTitle;
  }
};

// A player's portrait in the frame of the player's title. Example:
//
//   PlayerHeadItem::GetPlayerIcon(row)->InitHeadIcon(record.title, record.head, true, record.level)->SetScale(0.8f);
class PlayerHeadItem : public Component {
public:
  // Set by the template.
  Ref<Image> Image_HeadFrame, Image_HeadFrameName, Image_HeadIcon;
  Ref<GameButton> Button_HeadEvent;
  Ref<Object> Go_Level;
  Ref<Text> Text_Level;
  Ref<Object> EffectPos;  // some titles have an effect; it is added to this object

  static Ref<PlayerHeadItem> GetPlayerIcon(Ref<Object> parent);

  // Shows the portrait `headID` in the frame of the title `titleID`. An unknown id shows the first portrait or title of
  // the tables. If `isMySelf` is true, the item is updated when the player changes the portrait or the title.
  Ref<PlayerHeadItem> InitHeadIcon(const std::string& titleID, const std::string& headID, bool isShowLevel = false,
      int32_t level = 0, bool isMySelf = false, Callback<> clickAction = {});
  Ref<PlayerHeadItem> InitHeadIcon(const title_iconTableItem& title, const head_iconTableItem& head, bool isShowLevel,
      int32_t level, bool isMySelf, Callback<> clickAction);
  Ref<PlayerHeadItem> InitHeadIcon(const PlayerFeatModel& feat, const PlayerHeadModel& head, bool isShowLevel,
      int32_t level, bool isMySelf, Callback<> clickAction);
  Ref<PlayerHeadItem> SetScale(float scale);
  void SetFrame();

  void onStart() override;
  void onDestroyed() override;

private:
  void show(const title_iconTableItem& title, const head_iconTableItem& head);
  void SetEffect(const title_iconTableItem& title);

  Callback<> onClickHead_;
  bool isActionMySelf_ = false;
};

}  // namespace Ostra
