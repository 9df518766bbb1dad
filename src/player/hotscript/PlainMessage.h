#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// Shows a message while no script module is loaded, for example the error that the module is damaged. The box is the
// module's message box. Returns false if `message` isn't a Dialog_MessageUIParam.
bool showPlainMessage(KvLib::BaseWidget& box, const Value& message);

}  // namespace Ostra
