#include "layout/EditIndexChooseItem.h"

#include "core/WEFTHelper.h"
#include "ground/Ground.h"
#include "layout/EditModelBuildItem.h"
#include "ui/Screens.h"

namespace Ostra {

void EditIndexChooseItem::RefreshInfo() {
  for (const Ref<Object>& badge : {Image_Using, Image_Editing, Image_EmptyBG}) badge->setActive(false);
  Text_Index->text = textOf("UI_EditModel_28", {Index + 1});
  const bool isInUse = Index == Layouts::InUse();
  if (isInUse) label(Image_Using, Text_Using, "UI_EditModel_25");

  std::optional<Layouts::Layout> shown = Layouts::Saved(Index);
  if (Layouts::HasChanges(Index)) {
    shown = Layouts::Edited(Index);
    label(Image_Editing, Text_Editing, "UI_EditModel_26");
  } else if (!shown) {
    Image_EmptyBG->setActive(true);
    label(Image_Editing, Text_Editing, "UI_EditModel_16");
  }

  showBuildings(shown.value_or(Layouts::Layout()));
}

void EditIndexChooseItem::showBuildings(const Layouts::Layout& layout) {
  constexpr float kGrown = 1.7f;  // scale of the icons, so that the player can recognise them
  size_t icon = 0;
  for (const Layouts::Building& each : Layouts::Movable()) {
    const std::optional<ivec2> place = Layouts::PositionIn(layout, *each);
    if (!place) continue;
    const vec2 size(each->gridW, each->gridH), iconSize = kGrown * glm::abs(getPos(size) - getPos(vec2(0)));
    // Largest distance from the centre; further outside, the icon would be cut off.
    const vec2 farthest = (BuildIconList->size() - iconSize) * 0.5f;
    const Ref<Image> tiny =
        WEFTHelper::GetChildComponentAndAddChild<Image>(&BuildIconList->object(), BuildTinyIcon, icon++);
    tiny->sprite = EditModelBuildItem::IconOf(*each);
    RectTransform& rect = RectTransform::of(tiny->object());
    rect.setAnchoredPosition(glm::clamp(getPos(vec2(*place) + size * 0.5f), -farthest, farthest));
    rect.setSizeDelta(iconSize);
  }
  WEFTHelper::SetChildActive(&BuildIconList->object(), icon, false);
}

void EditIndexChooseItem::label(Ref<Object> badge, Ref<Text> text, const char* id) {
  badge->setActive(true);
  text->text = textOf(id);
}

// Returns the position of a cell relative to the centre of the small map. The map is oriented like the view of the
// camera: x points up, y to the left.
vec2 EditIndexChooseItem::getPos(vec2 cell) const {
  const vec2 part = cell / vec2(ground().Grid_X, ground().Grid_Y) - 0.5f;
  return vec2(-part.y, part.x) * BuildIconList->size();
}

void EditIndexChooseItem::SetCopyState(bool state, int32_t source) {
  const bool isSource = Index == source;
  Image_Source->setActive(state && isSource);
  Button_Paste->object().setActive(state && !isSource);
  // Shows the saved layout, because unsaved changes aren't copied.
  if (state && isSource) showBuildings(Layouts::Saved(Index).value_or(Layouts::Layout()));
  if (state && !isSource) label(Image_Editing, Text_Editing, "UI_EditModel_27");
}

const MemberTable<EditIndexChooseItem> kEditIndexChooseItem = Members<&EditIndexChooseItem::Index,
    &EditIndexChooseItem::Button_Choose, &EditIndexChooseItem::Button_Paste, &EditIndexChooseItem::Text_Index,
    &EditIndexChooseItem::Text_Using, &EditIndexChooseItem::Text_Editing, &EditIndexChooseItem::Image_EmptyBG,
    &EditIndexChooseItem::Image_Checkmark, &EditIndexChooseItem::Image_Using, &EditIndexChooseItem::Image_Editing,
    &EditIndexChooseItem::Image_Source, &EditIndexChooseItem::BuildIconList, &EditIndexChooseItem::BuildTinyIcon>{};

}  // namespace Ostra
