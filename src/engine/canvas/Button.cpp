#include "canvas/Button.h"

namespace Ostra {

const Described<Button> kButton = Members<&Button::onClick>{};

}  // namespace Ostra
