#pragma once

#include <string>

#include "canvas/Image.h"
#include "canvas/ScrollView.h"
#include "canvas/Text.h"
#include "layout/EditModelItemTouch.h"

namespace Ostra {

class BuildingData;

// A place in the tray, with all buildings of a kind that wait there. Its picture lifts when it is pulled.
class EditModelBuildItem : public Component {
public:
  Ref<Object> ObjectBG;  // all that is seen of it
  Ref<Image> Image_Icon;
  Ref<Text> Text_Num, Text_Name, Text_Level;

  Ref<ScrollView> ParentScrollView;
  // The first comes with each movement of a finger that pulls something out.
  Callback<Ref<EditModelBuildItem>, const PointerEvent&> OnTouch_ItemDragOut, OnButton_ItemClickUp;

  const std::string& Kind() const { return kind_; }  // empty: nothing waits here
  void InitInfo(const std::string& kind, const BuildingData& building, size_t num);
  void initEmpyInfo();
  static std::shared_ptr<Sprite> IconOf(const BuildingData& building);  // of an altar, its hero

  void onCreated() override;

private:
  void OnButtonPointDown(const PointerEvent& event);
  void OnDragItem(const PointerEvent& event);
  void OnDragItemOut(const PointerEvent& event);
  void OnDragItemHorizontal(const PointerEvent& event);
  void OnButtonPointUp(const PointerEvent& event);
  void sinkBack();

  std::string kind_;
  vec3 initialPos_{0};
  bool isDragHorizontal_ = false;  // the finger scrolls the tray
};

}  // namespace Ostra
