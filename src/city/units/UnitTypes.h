#pragma once

#include <cstdint>

// What tables, scripts and records say of units, in these numbers.
namespace Ostra::GameLib::KvUnit {

enum class ObjType : int32_t { Hero = 1, Zabing, Building, Base, Child, Bullet, People, Spell };  // Zabing: soldiers
enum class UnitCamp : int32_t { Enemy, Self, All };

}  // namespace Ostra::GameLib::KvUnit
