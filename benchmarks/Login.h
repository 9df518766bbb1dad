#pragma once

#include "net/ServerJsonPackage.h"

namespace Ostra::bench {

// What the client has before a login, from packed/, and the login itself.
void loadTables();
void login(const ServerJsonPackage& reply);

}  // namespace Ostra::bench
