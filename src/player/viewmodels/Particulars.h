#pragma once

#include <memory>
#include <string>

#include "drawing/Texture.h"
#include "tables/TableHelper.h"

namespace Ostra {

// The description of a thing, such as an item or a hero, for details dialogs.
struct Particulars {
  std::string name, info;
  std::string source;  // the place where the player gets it, as text; empty: no place is known
  std::shared_ptr<Sprite> icon;
  int32_t quality = 0;
  int32_t held = -1;  // the number that the player has; -1: things of this kind aren't counted

  static Particulars of(ShowItemType kind, const std::string& listID);
};

}  // namespace Ostra
