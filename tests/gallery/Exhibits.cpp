#include "Gallery.h"
#include "ui/UIManager.h"

namespace Ostra {

const std::vector<Exhibit>& exhibits() {
  static const std::vector<Exhibit> all = {
      {"缓动", "Tweens"},
  };
  return all;
}

}  // namespace Ostra
