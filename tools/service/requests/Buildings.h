#pragma once

#include "../City.h"

// The buildings of a city: their positions, construction and upgrades.
namespace Ostra {

void add(City& city, std::string_view codename, int64_t id, int32_t x, int32_t y);
void remove(City& city, int64_t id);
// Sets the position of a building or decoration; throws a Refusal if it can't stand there.
void place(City& city, JsonObject& thing, int32_t x, int32_t y);
bool canBeMoved(const City& city, const JsonObject& thing);
// Like place(), but also throws a Refusal if the building can't be moved.
void moveTo(City& city, JsonObject& thing, int32_t x, int32_t y);
void requireFreeCell(City& city, int32_t x, int32_t y);  // throws a Refusal if a defender can't stand on the cell

// Returns a task, such as "TaskBuilding"; null: the building has no such task.
JsonObject* taskOf(JsonObject& thing, std::string_view name);
inline bool isAtWork(JsonObject& building) { return taskOf(building, "TaskBuilding"); }  // is being built or upgraded
void finishOverdueWork(City& city);
int32_t harvestOf(City& city, JsonObject& building);  // the resources that a mine or a farm holds now

}  // namespace Ostra
