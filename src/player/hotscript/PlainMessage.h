#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// Fills the message box of the module while there is no module: else nobody could be told of that, or asked whether to
// mend it. False when it was opened with anything else.
bool showPlainMessage(KvLib::BaseWidget& box, const Value& message);

}  // namespace Ostra
