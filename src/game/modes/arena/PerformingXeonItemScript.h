#pragma once

#include "canvas/Text.h"
#include "objects/Component.h"

namespace Ostra {

class PlayerHeadItem;

struct PerformingXeonItemModel {
  std::string Titleid, Headid, Name;
  int32_t Level = 0;
};

// One of the best players of the drill in a list, with head icon and name.
class PerformingXeonItemScript : public Component {
public:
  float ScaleValue = 1;  // scale of the head icon
  Ref<Object> HeadTransform;
  Ref<Text> Text_Name;

  PerformingXeonItemScript() = default;
  PerformingXeonItemScript(const PerformingXeonItemScript&) = delete;

  void Init(const PerformingXeonItemModel& player);

private:
  Ref<PlayerHeadItem> head_;
};

}  // namespace Ostra
