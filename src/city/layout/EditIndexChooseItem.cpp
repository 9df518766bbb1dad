#include "layout/EditIndexChooseItem.h"

#include "account/PlayerInfo.h"
#include "camera/CameraMove.h"
#include "core/WEFTHelper.h"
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
  size_t icon = 0;
  for (const GameData::EditBuildData& entry : layout.EditBuildList) {
    const Layouts::Building building = city().GetByBuildID(entry.instanceId);
    if (!building) continue;
    const Ref<Image> tiny =
        WEFTHelper::GetChildComponentAndAddChild<Image>(&BuildIconList->object(), BuildTinyIcon, icon++);
    tiny->sprite = EditModelBuildItem::IconOf(*building);
    RectTransform::of(tiny->object()).setAnchoredPosition(getPos(entry.x, entry.y));
  }
  WEFTHelper::SetChildActive(&BuildIconList->object(), icon, false);
}

void EditIndexChooseItem::label(Ref<Object> badge, Ref<Text> text, const char* id) {
  badge->setActive(true);
  text->text = textOf(id);
}

// Returns the position of a cell in the small map. The map shows the city as the camera sees it: x points up, y to the
// left.
vec2 EditIndexChooseItem::getPos(int32_t x, int32_t y) {
  constexpr vec2 kFirstCell(115, 10);
  constexpr float kWidth = -150;  // from the first cell to the cell 40, 30
  const Camera& camera = *CameraMove::Instance()->GetCamera();
  const auto seen = [&](int32_t px, int32_t py) {
    const ScreenSize& screen = service<ScreenSize>();
    return vec2(camera.worldToScreen({px, 0, py})) / vec2(screen.width, screen.height);
  };
  const vec2 first = seen(0, 0);
  return kFirstCell + (seen(x, y) - first) * (kWidth / (seen(40, 30).x - first.x));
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
