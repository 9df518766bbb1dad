#pragma once

#include "canvas/Text.h"
#include "objects/Component.h"

namespace Ostra {

class PlayerHeadItem;

struct PerformingXeonItemModel {
  std::string Titleid, Headid, Name;
  int32_t Level = 0;
};

// One of the drill's best, in a list: his head and his name.
class PerformingXeonItemScript : public Component {
public:
  float ScaleValue = 1;  // of the head
  Ref<Object> HeadTransform;
  Ref<Text> Text_Name;

  void Init(const PerformingXeonItemModel& player);

private:
  Ref<PlayerHeadItem> head_;
};

}  // namespace Ostra
