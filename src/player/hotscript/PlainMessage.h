#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// Fills the message dialog while no script module is loaded, for example to report that the module is damaged.
// Otherwise the module itself fills this dialog. Returns false if `message` isn't a Dialog_MessageUIParam.
bool showPlainMessage(KvLib::BaseWidget& box, const Value& message);

}  // namespace Ostra
