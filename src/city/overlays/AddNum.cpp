#include "overlays/AddNum.h"

#include "ui/Screens.h"
#include "world/World.h"

namespace Ostra {

void AddNum::PlayAni(IconType iconType, const std::string& icon, int32_t num) {
  if (!IsShow()) {
    place_ = transform().localPosition();
    age_ = 0;
  }
  Image_Icon->sprite = iconOf(iconType, icon);
  Text_Num->text = fmt::format("+{}", num);
  object().setActive(true);
}

void AddNum::onFrame() {
  constexpr float kSeconds = 2, kRise = 60;
  age_ += World::current().clock.delta();
  transform().setLocalPosition(place_ + vec3(0, kRise * std::min(1.0f, age_ / kSeconds), 0));
  if (age_ < kSeconds) return;
  transform().setLocalPosition(place_);
  object().setActive(false);
}

const MemberTable<AddNum> kAddNum = Members<&AddNum::Image_Icon, &AddNum::Text_Num>{};

}  // namespace Ostra
