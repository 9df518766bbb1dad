#pragma once

#include "net/ServerJsonPackage.h"

namespace Ostra::bench {

// Loads the data that the client has before a login from packed/.
void loadTables();
void login(const ServerJsonPackage& reply);

}  // namespace Ostra::bench
