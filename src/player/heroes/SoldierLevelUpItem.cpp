#include "heroes/SoldierLevelUpItem.h"

#include "core/FormatText.h"
#include "core/GameColors.h"
#include "core/Hooks.h"

namespace Ostra {

void SoldierLevelUpItem::show(bool isShown) {
  AttrBg->setActive(isShown);
  NumInfo->setActive(isShown);
}

void SoldierLevelUpItem::InitEmpty() { show(false); }

void SoldierLevelUpItem::InitInfo(
    IconType icontype, const std::string& icon, const std::string& name, float curNum, float changeNum) {
  show(true);
  Image_Icon->sprite = hooks().iconSprite(icontype, icon);
  Text_Name->text = name;
  Text_CurNum->text = formatText("{0:#.#}", {curNum});

  const bool isMore = changeNum > 0;
  Image_UpArrow->object().setActive(changeNum != 0);
  Text_ChangeNum->object().setActive(changeNum != 0);
  Text_ChangeNum->text = isMore ? formatText("{0:#.#}", {changeNum}) : fmt::format("{:.7g}", changeNum);
  Text_ChangeNum->color = isMore ? *GameUtility::ColorGreen : *GameUtility::ColorRed;
}

const MemberTable<SoldierLevelUpItem> kSoldierLevelUpItem =
    Members<&SoldierLevelUpItem::AttrBg, &SoldierLevelUpItem::NumInfo, &SoldierLevelUpItem::Image_Icon,
        &SoldierLevelUpItem::Image_UpArrow, &SoldierLevelUpItem::Text_Name, &SoldierLevelUpItem::Text_CurNum,
        &SoldierLevelUpItem::Text_ChangeNum, &SoldierLevelUpItem::InitEmpty, &SoldierLevelUpItem::InitInfo>{};

}  // namespace Ostra
