#pragma once

#include "net/ServerJsonPackage.h"

namespace Ostra::bench {

// Loads the tables and other data that the client needs before a login. They come from packed/.
void loadTables();
void login(const ServerJsonPackage& reply);  // processes the server's reply to a login

}  // namespace Ostra::bench
