#pragma once

#include <string>
#include <vector>

#include "values/Json.h"

namespace Ostra {

// What a raid brought: first as the client has it, then as the service says.
struct PlunderResult {
  int32_t PlunderGoldNum = 0, PlunderFoodNum = 0, PlunderHonorNum = 0;
  int32_t PlunderExtraGoldNum = 0, PlunderExtraFoodNum = 0;  // of it, by buffs
  int32_t IsHaveBuff = 0, HeroMasteryExp = 0;
  std::string PlunderSpoID;  // a spoil, to be opened at the altar; empty: none
  std::vector<std::string> openSpoil;
  std::vector<std::string> spoilReqstype;  // what else: as many of each as stand in the next list
  std::vector<int32_t> spoilReqnum;
  std::vector<int32_t> PlunderArchievementList;

  static bool isResult(const Json& answer);
  void take(const Json& answer);
  void takeSpoils(const Json& answer);  // of a raid on monsters

private:
  void takeMore(const Json& answer);
};

}  // namespace Ostra
