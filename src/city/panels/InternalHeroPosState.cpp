#include "panels/InternalHeroPosState.h"

#include "ui/Screens.h"

namespace Ostra {

namespace {

// Position and scale of the icon on a locked slot of the lineup. The icon shows how the slot is unlocked.
struct LockedSlotIcon {
  vec3 position;
  float scale;
};
constexpr LockedSlotIcon kLockedSlotIcons[] = {
    {{3.97f, -4, -4.689f}, 1.5f},
    {{3.6f, -4.92f, -4.3f}, 1.7f},
    {{4.029f, -5.78f, -6.575f}, 1.25f},
    {{3.23f, -6.47f, -5.38f}, 1.6f},
    {{2.36f, -5.86f, -6.65f}, 1.2f},
    {{2.48f, -7.92f, -6.65f}, 1.4f},
    {{0.73f, -5.82f, -6.65f}, 1.2f},
    {{0.75f, -7.81f, -6.65f}, 1.35f},
};
constexpr vec3 kTurned{-46.918f, -30.46f, 38.841f};

}  // namespace

void InternalHeroPosState::SetPos(int32_t index) {
  for (size_t i = 0; i < Pos.size(); ++i) Pos[i]->setActive(static_cast<int32_t>(i) == index);
}

void InternalHeroPosState::SetPos(int32_t index, int32_t showIndex, bool isShow) {
  SetPos(index);
  const Ref<Object> sign = Pos.at(0)->child(0);
  if (isShow)
    sign->componentBelow<SpriteRenderer>(Search::All)->sprite =
        iconOf(IconType::UnLockIcon, fmt::format("UnLockIcon_{}", showIndex));
  if (showIndex >= 0 && static_cast<size_t>(showIndex) < std::size(kLockedSlotIcons)) {
    const auto& [position, scale] = kLockedSlotIcons[showIndex];
    sign->transform.setLocalPosition(position);
    sign->transform.setLocalScale({scale, scale, 1});
  }
  sign->transform.setLocalAngles(kTurned);
}

const MemberTable<InternalHeroPosState> kInternalHeroPosState = Members<&InternalHeroPosState::Pos>{};

}  // namespace Ostra
