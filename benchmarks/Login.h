#pragma once

#include "net/ServerJsonPackage.h"

namespace Ostra::bench {

// Loads the configuration tables from packed/. The client needs them before a login.
void loadTables();
void login(const ServerJsonPackage& reply);  // processes the server's reply to a login

}  // namespace Ostra::bench
