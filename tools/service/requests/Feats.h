#pragma once

#include "../City.h"

namespace Ostra {

void askQuestion(City& city);  // when the people have none open

}  // namespace Ostra
