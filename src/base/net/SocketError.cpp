#include "net/SocketError.h"

#include <algorithm>
#include <iterator>

namespace Ostra {

namespace {

struct Row {
  std::errc error;
  int32_t code;
  std::string_view name;
};

constexpr Row kErrors[] = {
    {std::errc::network_unreachable, 10051, "NetworkUnreachable"},
    {std::errc::connection_aborted, 10053, "ConnectionAborted"},
    {std::errc::connection_reset, 10054, "ConnectionReset"},
    {std::errc::broken_pipe, 10054, "ConnectionReset"},
    {std::errc::not_connected, SocketError::kNotConnected, "NotConnected"},
    {std::errc::timed_out, 10060, "TimedOut"},
    {std::errc::connection_refused, 10061, "ConnectionRefused"},
    {std::errc::host_unreachable, 10065, "HostUnreachable"},
};

}  // namespace

int32_t socketErrorCode(std::error_condition error) {
  const auto* found = std::ranges::find_if(kErrors, [&](const Row& row) { return error == row.error; });
  return found == std::end(kErrors) ? SocketError::kNoCode : found->code;
}

std::string_view socketErrorName(int32_t code) {
  const auto* found = std::ranges::find(kErrors, code, &Row::code);
  return found == std::end(kErrors) ? "SocketError" : found->name;
}

}  // namespace Ostra
