#pragma once

#include <string>

#include "canvas/Image.h"
#include "canvas/ScrollView.h"
#include "canvas/Text.h"
#include "layout/EditModelItemTouch.h"
#include "widgets/ItemBoxScript.h"

namespace Ostra {

class BuildingData;

// A slot in the list of unplaced buildings. It contains all buildings of one kind.
class EditModelBuildItem : public Component {
public:
  Ref<Object> ObjectBG;  // contains all visible parts
  Ref<Image> Image_Icon;
  Ref<Text> Text_Num, Text_Name, Text_Level;
  Ref<Object> ItemBoxPos;  // parent of the box that shows the hero of an altar, instead of the icon and the texts

  Ref<ScrollView> ParentScrollView;
  // OnTouch_ItemDragOut is called for each movement while the player drags a building out of the list.
  Callback<Ref<EditModelBuildItem>, const PointerEvent&> OnTouch_ItemDragOut, OnButton_ItemClickUp;

  const std::string& Kind() const { return kind_; }  // empty: the slot is empty
  void InitInfo(const std::string& kind, const BuildingData& building, size_t num);
  void initEmpyInfo();
  // Returns the icon of a building. For an altar, returns the icon of its hero.
  static std::shared_ptr<Sprite> IconOf(const BuildingData& building);

  void onCreated() override;

private:
  void OnButtonPointDown(const PointerEvent& event);
  void OnDragItem(const PointerEvent& event);
  void OnDragItemOut(const PointerEvent& event);
  void OnDragItemHorizontal(const PointerEvent& event);
  void OnButtonPointUp(const PointerEvent& event);
  void returnPicture();

  std::string kind_;
  vec3 initialPos_{0};
  bool isDragHorizontal_ = false;  // the player is scrolling the list
  bool isOut_ = false;             // the finger has pulled the building out of the list
  Ref<ItemBoxScript> itemBox_;
};

}  // namespace Ostra
