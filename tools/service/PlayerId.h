#pragma once

#include <compare>
#include <cstdint>
#include <cstdlib>
#include <string>
#include <string_view>

namespace Ostra {

// A player on one of the servers.
struct PlayerId {
  int64_t user = 0, server = 0;
  friend auto operator<=>(const PlayerId&, const PlayerId&) = default;

  static constexpr int64_t kServers = 10'000'000;
  static PlayerId of(int64_t longId) { return {longId / kServers, longId % kServers}; }
  static int64_t read(std::string_view longId) { return std::atoll(std::string(longId).c_str()); }
  int64_t longId() const { return user * kServers + server; }  // the id that other players see
};

}  // namespace Ostra
