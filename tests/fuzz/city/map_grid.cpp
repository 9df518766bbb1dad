#include "FuzzTarget.h"
#include "ground/GameMapData.h"

// A map grid that can be read must stay the same after writing and reading.
void Ostra::tryBytes(std::string_view bytes) {
  using MapGridEdit::GameMapData;
  const std::string once = GameMapData::ParseFromJsonString("fuzz", std::string(bytes))->EncodeToJson();
  if (GameMapData::ParseFromJsonString("fuzz", once)->EncodeToJson() != once) __builtin_trap();
}
