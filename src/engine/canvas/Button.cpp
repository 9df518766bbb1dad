#include "canvas/Button.h"

namespace Ostra {

const MemberTable<Button> kButton = Members<&Button::onClick>{};

}  // namespace Ostra
