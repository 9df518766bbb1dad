#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "values/Json.h"

// What the server says in pushes and in more than one reply.

namespace Ostra {

namespace ServerDataSynchronize {

// Something that was gained or spent.
struct ReqVO {
  std::string catalog;  // "Gold", "Her", "Ite" ...
  std::string type;     // its ListID or code
  int32_t num = 0;
  std::string extend;   // by catalogue: a hero or soldier that it belongs to, or a time at which it ends
  std::string extend2;  // the id of the instance
  Json extendinfo;      // of a new soldier or piece of equipment
};

struct ReqPushVO {
  std::string mgsId;  // what caused it
  std::vector<ReqVO> data;

  // Throws when an entry lacks a key: then none counts.
  static void check(const Json& message);
};

}  // namespace ServerDataSynchronize

struct RememberedTime {  // a counter of the city, all as texts
  std::string type, key, value;
};

namespace GameModel::ProtocolStructure {

struct SoldierSpeciality {
  std::string codeName;
  int32_t id = 0;
  int32_t status = 0;
};

struct ProduceLost {
  int64_t id = 0;  // of the building
  int32_t remain = 0;
};

// An attack on the player's city: that it began, or what it took.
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
  int64_t sheild = 0;  // until when the city is safe
  bool start = false;
  int64_t userId = 0;
};

struct Goods {
  std::string codeName;
  int32_t num = 0;
};

}  // namespace GameModel::ProtocolStructure
}  // namespace Ostra
