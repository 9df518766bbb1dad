#include "core/Session.h"

namespace Ostra {}
