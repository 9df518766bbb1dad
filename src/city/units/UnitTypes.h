#pragma once

#include <cstdint>

// Kinds and sides of units. Tables, scripts and records use the same numbers.
namespace Ostra::GameLib::KvUnit {

enum class ObjType : int32_t { Hero = 1, Zabing, Building, Base, Child, Bullet, People, Spell };  // Zabing: soldier
enum class UnitCamp : int32_t { Enemy, Self, All };

}  // namespace Ostra::GameLib::KvUnit
