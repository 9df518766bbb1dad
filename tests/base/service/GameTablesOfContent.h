#pragma once

#include <gmock/gmock.h>

#include "service/GameTables.h"

namespace Ostra {

// The game's tables. Reading them takes a while, so all tests share them.
inline const GameTables& tablesOfContent() {
  static const GameTables tables("content");
  return tables;
}

}  // namespace Ostra
