#pragma once

#include <string>
#include <vector>

#include "values/Json.h"

namespace Ostra {

// The result of a raid. It is computed by the client first, then replaced by the answer of the service.
struct PlunderResult {
  int32_t PlunderGoldNum = 0, PlunderFoodNum = 0, PlunderHonorNum = 0;
  int32_t PlunderExtraGoldNum = 0, PlunderExtraFoodNum = 0;  // the part of gold and food that comes from buffs
  int32_t IsHaveBuff = 0, HeroMasteryExp = 0;
  std::string PlunderSpoID;  // a chest that can be opened at the altar; empty: none
  std::vector<std::string> openSpoil;
  std::vector<std::string> spoilReqstype;  // further gains; their numbers are in `spoilReqnum`
  std::vector<int32_t> spoilReqnum;
  std::vector<int32_t> PlunderArchievementList;

  static bool isResult(const Json& answer);
  void take(const Json& answer);
  void takeSpoils(const Json& answer);  // for raids on monsters

private:
  void takeMore(const Json& answer);
};

}  // namespace Ostra
