#pragma once

namespace Ostra {

void startHudServices();  // registers the functions that show and control battles

}  // namespace Ostra
