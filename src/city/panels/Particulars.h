#pragma once

#include <memory>
#include <string>

#include "drawing/Texture.h"
#include "tables/TableHelper.h"

namespace Ostra {

// What a thing is, for whoever wants to read about it.
struct Particulars {
  std::string name, info;
  std::shared_ptr<Sprite> icon;
  int32_t quality = 0;
  int32_t held = -1;  // how many the player has; -1: such things aren't counted

  static Particulars of(ShowItemType kind, const std::string& listID);
};

}  // namespace Ostra
