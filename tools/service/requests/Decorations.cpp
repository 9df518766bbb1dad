#include <algorithm>

#include "../Handlers.h"
#include "Buildings.h"
#include "Tasks.h"
#include "net/messages/City.h"
#include "tables/decoratesTableItem.h"
#include "tables/obstaclesTableItem.h"

// Decorations, and obstacles that the player can clear.
namespace Ostra {

namespace {

void clear(City& city, const C2S_Obstacle_Complete&) {
  const JsonObject& obstacle = city.requestedBuilding();
  const std::string listID = nameOf(obstacle) + std::to_string(levelOf(obstacle));
  const auto* const kind = city.tables.get<obstaclesTableItem>().find(listID);
  if (!kind) throw Refusal("{} isn't an obstacle", nameOf(obstacle));
  city.require(*kind);
  city.requireFunction(rules::functionOf(*kind));
  const std::string first = fmt::format(";{};", kind->ClearCondition.view());
  for (const Json& each : city.things())
    if (first.find(fmt::format(";{};", nameOf(each))) != first.npos)
      throw Refusal("{} must be cleared before {}", nameOf(each), nameOf(obstacle));
  city.pay(kind->ClearCostReq);
  city.gain(kind->LootReq);
  countBountyAction(city, BountyAction::ClearObstacle);
  remove(city, idOf(obstacle));
}

void decorate(City& city, const C2S_Building_Decos& asked) {
  const auto* const wanted = city.tables.get<decoratesTableItem>().find(asked.codename + "1");
  if (!wanted) throw Refusal("Unknown decoration '{}'", asked.codename);
  city.require(*wanted);
  const auto isSuch = [&](const Json& each) { return nameOf(each) == asked.codename; };
  if (std::ranges::count_if(city.things(), isSuch) >= wanted->MaxCount)
    throw Refusal("The city has the maximum number of {}", asked.codename);
  city.pay(wanted->BuildCostReq);
  add(city, asked.codename, asked.instanceId, asked.x, asked.y);
}

void moveDecoration(City& city, const C2S_Building_Decos_Move& asked) {
  moveTo(city, city.requestedBuilding(), asked.x, asked.y);
}

JsonArray sell(City& city, const C2S_Building_Decos_Sell&) {
  const JsonObject& sold = city.requestedBuilding();
  const auto* const kind = city.tables.get<decoratesTableItem>().find(nameOf(sold) + "1");
  if (!kind) throw Refusal("{} isn't a decoration", nameOf(sold));
  remove(city, idOf(sold));
  return city.gain(kind->ClearRewardReq);
}

const Handlers kDecorations = {clear, decorate, moveDecoration, sell};

}  // namespace
}  // namespace Ostra
