#include "state/Panel_PlayerActivityItem.h"

#include "core/EventHelper.h"
#include "tables/LanguageManager.h"
#include "tables/Texts.h"
#include "tables/TimeHelper.h"

namespace Ostra {

void Panel_PlayerActivityItem::Inite(const BaseACTData& activity) {
  activity_ = activity;
  const bool ends = activity.displayEndTime != 0;
  Text_Date->text =
      ends ? textOf("activity_rank_06", {TimeHelper::ShowM_D_H_M(activity.displayBeginTime, activity.displayEndTime)})
           : "";
  Text_Title->text = textOf(activity.info.substr(0, activity.info.find('#')));
  Text_Enter->text = textOf("activity_rank_02");
  Button_Enter->onClick = Callback<>(this, &Panel_PlayerActivityItem::handleOnClick);
}

void Panel_PlayerActivityItem::handleOnClick() { EventHelper::Do(activity_.OnClickFacade, activity_); }

void Panel_PlayerActivityItem::onFrame() {
  if (activity_.endTime == 0) return void(Text_Time->text.clear());
  const int32_t left = std::max(0, toInt(TimeHelper::AllSecs(activity_.endTime)));
  Text_Time->text = textOf("Panel_PlayerActivity_shengyushijian") + TimeHelper::ToTimeText4(left);
}

const MemberTable<BaseACTData> kBaseACTData = Members<&BaseACTData::ID, &BaseACTData::IconURL,
    &BaseACTData::OnClickFacade, &BaseACTData::beginTime, &BaseACTData::endTime, &BaseACTData::displayBeginTime,
    &BaseACTData::displayEndTime, &BaseACTData::info, &BaseACTData::CodeName>{};
const MemberTable<Panel_PlayerActivityItem> kPanel_PlayerActivityItem = Members<&Panel_PlayerActivityItem::Text_Time,
    &Panel_PlayerActivityItem::Text_Date, &Panel_PlayerActivityItem::Text_Enter, &Panel_PlayerActivityItem::Text_Title,
    &Panel_PlayerActivityItem::Text_Info, &Panel_PlayerActivityItem::Image_Icon,
    &Panel_PlayerActivityItem::Button_Enter, &Panel_PlayerActivityItem::Inite>{};

}  // namespace Ostra
