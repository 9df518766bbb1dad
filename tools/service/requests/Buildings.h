#pragma once

#include "../City.h"

// What stands in the city and where, and the work at buildings.
namespace Ostra {

void add(City& city, std::string_view codename, int64_t id, int32_t x, int32_t y);
void remove(City& city, int64_t id);
void place(City& city, JsonObject& thing, int32_t x, int32_t y);  // refuses where something stands
bool canBeMoved(const City& city, const JsonObject& thing);
void moveTo(City& city, JsonObject& thing, int32_t x, int32_t y);  // refuses what can't be moved, too
void needFreeCell(City& city, int32_t x, int32_t y);               // for a defender

JsonObject* taskOf(JsonObject& thing, std::string_view name);                            // none when it doesn't do that
inline bool isAtWork(JsonObject& building) { return taskOf(building, "TaskBuilding"); }  // built, or raised
void finishOverdueWork(City& city);

}  // namespace Ostra
