#pragma once

#include <string>

#include "canvas/Image.h"
#include "canvas/Text.h"

namespace Ostra {

enum class IconType : int32_t;

// Shows a stat of a soldier and how much a new level changes it.
class SoldierLevelUpItem : public Component {
public:
  // Set by the template.
  Ref<Object> AttrBg, NumInfo;
  Ref<Image> Image_Icon, Image_UpArrow;
  Ref<Text> Text_Name, Text_CurNum, Text_ChangeNum;

  void InitEmpty();
  void InitInfo(IconType icontype, const std::string& icon, const std::string& name, float curNum, float changeNum);

private:
  void show(bool isShown);
};

}  // namespace Ostra
