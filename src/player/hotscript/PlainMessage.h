#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// Fills the message box of the module while no module is loaded. Otherwise the player couldn't be told of the fault, or
// asked whether to repair it. Returns false if `message` isn't a Dialog_MessageUIParam.
bool showPlainMessage(KvLib::BaseWidget& box, const Value& message);

}  // namespace Ostra
