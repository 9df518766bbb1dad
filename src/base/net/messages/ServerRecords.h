#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "values/Json.h"

// Records that occur in pushes and in several replies.

namespace Ostra {

namespace ServerDataSynchronize {

// A gain or a cost.
struct ReqVO {
  std::string catalog;  // kind of thing, a code of GameResType: "Gold", "Her" (hero), "Ite" (item) ...
  std::string type;     // ListID or code name of what is gained or paid
  int32_t num = 0;
  // For a new hero: the id of its first soldier. For a new soldier: the id of the hero that it joins. For a title: its
  // end in milliseconds since 1970 in UTC; negative: it never ends. Else empty.
  std::string extend;
  std::string extend2;  // id of the hero, soldier, equipment, armour or chest; empty for other things
  Json extendinfo;      // details of a new soldier or piece of equipment
};

struct ReqPushVO {
  // Type of the request that caused the gains or costs. S2C_City_Attacked: another player has raided the city.
  std::string mgsId;
  std::vector<ReqVO> data;

  // Throws if the list of entries is missing, or if an entry lacks a key. Then no entry is processed.
  static void check(const Json& message);
};

}  // namespace ServerDataSynchronize

struct CityValueMessage {  // a value that the server stores for the city, e.g. a point in time; sent as text
  std::string type, key, value;
};

namespace GameModel::ProtocolStructure {

struct SoldierSpeciality {
  std::string codeName;
  int32_t id = 0;
  int32_t status = 0;
};

struct ProduceLost {
  int64_t id = 0;  // id of the building
  int32_t remain = 0;
};

// The start of an attack on the player's city, or the losses after it.
struct MyCityStatus {
  int64_t attackEnd = 0;
  std::string attackName;
  int64_t attackTime = 0;
  int64_t gateEndTime = 0;
  int32_t gold = 0;
  int32_t honor = 0;
  int32_t oil = 0;
  std::vector<ProduceLost> produceLost;
  int32_t sessionId = 0;
  int64_t sheild = 0;  // the time until which the city is protected
  bool start = false;
  int64_t userId = 0;
};

struct Goods {
  std::string codeName;
  int32_t num = 0;
};

}  // namespace GameModel::ProtocolStructure
}  // namespace Ostra
