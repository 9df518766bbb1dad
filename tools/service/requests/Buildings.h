#pragma once

#include "../City.h"

// Buildings of the city: their places, and work on them.
namespace Ostra {

void add(City& city, std::string_view codename, int64_t id, int32_t x, int32_t y);
void remove(City& city, int64_t id);
void place(City& city, JsonObject& thing, int32_t x, int32_t y);  // throws a Refusal if the place isn't free
bool canBeMoved(const City& city, const JsonObject& thing);
// Like place(), but also throws a Refusal if the thing can't be moved.
void moveTo(City& city, JsonObject& thing, int32_t x, int32_t y);
void needFreeCell(City& city, int32_t x, int32_t y);  // throws a Refusal if a defender can't stand on the cell

JsonObject* taskOf(JsonObject& thing, std::string_view name);                            // null: it has no such task
inline bool isAtWork(JsonObject& building) { return taskOf(building, "TaskBuilding"); }  // is being built or upgraded
void finishOverdueWork(City& city);

}  // namespace Ostra
