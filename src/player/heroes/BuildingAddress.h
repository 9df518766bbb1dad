#pragma once

#include <cstdint>
#include <string>

#include "net/Messages.h"

namespace Ostra {

// The building of the player's city to which a request is sent. Most requests that don't concern a particular building
// go to the town hall:
//
//   BuildingAddress::townHall().send(C2S_Hanger_Remove_Lineup{1, heroId});
struct BuildingAddress {
  static BuildingAddress townHall();
  static BuildingAddress heroTraining();
  static BuildingAddress techLab();

  std::string group;
  int64_t id = 0;

  template <class Request>
  void send(const Request& request, std::optional<WallTime> time = {}) const {
    Ostra::send(request, group, id, time);
  }
  template <class Reply, class Request>
  void ask(const Request& request, Callback<const Reply&> handler, std::optional<WallTime> time = {}) const {
    Ostra::ask<Reply>(request, group, id, std::move(handler), time);
  }
};

}  // namespace Ostra
