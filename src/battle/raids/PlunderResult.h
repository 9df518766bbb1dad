#pragma once

#include <string>
#include <vector>

#include "values/Json.h"

namespace Ostra {

// The result of a raid. First the client calculates it. Later the answer of the service replaces it.
struct PlunderResult {
  int32_t PlunderGoldNum = 0, PlunderFoodNum = 0, PlunderHonorNum = 0;
  // Gold and food that the attacker gets through buffs, in addition to PlunderGoldNum and PlunderFoodNum.
  int32_t PlunderExtraGoldNum = 0, PlunderExtraFoodNum = 0;
  int32_t IsHaveBuff = 0, HeroMasteryExp = 0;
  std::string PlunderSpoID;  // the chest that the attacker wins, which can be opened at the altar; empty: no chest
  std::vector<std::string> openSpoil;
  std::vector<std::string> spoilReqstype;  // ids of further gains; their numbers are in `spoilReqnum`
  std::vector<int32_t> spoilReqnum;
  std::vector<int32_t> PlunderArchievementList;

  static bool isResult(const Json& answer);
  void take(const Json& answer);        // reads the service's answer after a raid on a city
  void takeSpoils(const Json& answer);  // reads the service's answer after a raid on a camp of monsters

private:
  void takeMore(const Json& answer);
};

}  // namespace Ostra
