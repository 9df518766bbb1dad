#pragma once

#include <string>
#include <vector>

#include "viewmodels/Offer.h"

// Adds the requirements of the next upgrade of a hero, a soldier or a piece of equipment to its offer. If there is no
// further upgrade, `tid` becomes empty.
namespace Ostra {

void offerUpgrade(Offer& offer, const rules::NextUpgrade& step, int32_t ownLevel, int32_t ownStars);

// statLine returns "生命  820  +41", with the increase in green. gainOf returns only "生命 +41", or an empty text
// without an increase.
std::string statLine(std::string_view property, float now, float next);
std::string gainOf(std::string_view property, float now, float next);
// Returns the bonuses of a row of the table Effect, such as "攻击 +5%".
std::string effectText(const std::string& effectListID);

}  // namespace Ostra
