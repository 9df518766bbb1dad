#include "canvas/Button.h"

namespace Ostra {

const Described<Button> kButton = {{"onClick", &Button::onClick}};

}  // namespace Ostra
