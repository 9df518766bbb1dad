#pragma once

#include <string>
#include <vector>

#include "viewmodels/Offer.h"

// What the next step of a hero, a soldier or a piece of equipment needs, in its offer. An offer without a `tid` is at
// the last one.
namespace Ostra {

void offerStep(Offer& offer, const rules::NextUpgrade& step, int32_t ownLevel, int32_t ownStars);

// "生命  820  +41", the difference in green. Or only that, and nothing when there is none: "生命 +41".
std::string statLine(std::string_view property, float now, float next);
std::string gainOf(std::string_view property, float now, float next);
std::string effectText(const std::string& effectListID);  // what a row of the table Effect adds: "攻击 +5%"

}  // namespace Ostra
