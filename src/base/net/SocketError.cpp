#include "net/SocketError.h"

#include <algorithm>
#include <iterator>

namespace Ostra {

namespace {

struct SocketErrorMapping {
  std::errc error;
  int32_t code;
};

constexpr SocketErrorMapping kErrors[] = {
    {std::errc::network_unreachable, 10051},
    {std::errc::connection_aborted, 10053},
    {std::errc::connection_reset, 10054},
    {std::errc::broken_pipe, 10054},
    {std::errc::not_connected, SocketError::kNotConnected},
    {std::errc::timed_out, 10060},
    {std::errc::connection_refused, 10061},
    {std::errc::host_unreachable, 10065},
};

struct CodeName {
  int32_t code;
  std::string_view name;
};

constexpr CodeName kNames[] = {
    {SocketError::kNoCode, "SocketError"},
    {0, "Success"},
    {995, "OperationAborted"},
    {997, "IOPending"},
    {10004, "Interrupted"},
    {10013, "AccessDenied"},
    {10014, "Fault"},
    {10022, "InvalidArgument"},
    {10024, "TooManyOpenSockets"},
    {10035, "WouldBlock"},
    {10036, "InProgress"},
    {10037, "AlreadyInProgress"},
    {10038, "NotSocket"},
    {10039, "DestinationAddressRequired"},
    {10040, "MessageSize"},
    {10041, "ProtocolType"},
    {10042, "ProtocolOption"},
    {10043, "ProtocolNotSupported"},
    {10044, "SocketNotSupported"},
    {10045, "OperationNotSupported"},
    {10046, "ProtocolFamilyNotSupported"},
    {10047, "AddressFamilyNotSupported"},
    {10048, "AddressAlreadyInUse"},
    {10049, "AddressNotAvailable"},
    {10050, "NetworkDown"},
    {10051, "NetworkUnreachable"},
    {10052, "NetworkReset"},
    {10053, "ConnectionAborted"},
    {10054, "ConnectionReset"},
    {10055, "NoBufferSpaceAvailable"},
    {10056, "IsConnected"},
    {10057, "NotConnected"},
    {10058, "Shutdown"},
    {10060, "TimedOut"},
    {10061, "ConnectionRefused"},
    {10064, "HostDown"},
    {10065, "HostUnreachable"},
    {10067, "ProcessLimit"},
    {10091, "SystemNotReady"},
    {10092, "VersionNotSupported"},
    {10093, "NotInitialized"},
    {10101, "Disconnecting"},
    {10109, "TypeNotFound"},
    {11001, "HostNotFound"},
    {11002, "TryAgain"},
    {11003, "NoRecovery"},
    {11004, "NoData"},
};

}  // namespace

int32_t socketErrorCode(std::error_condition error) {
  const auto* found = std::ranges::find_if(kErrors, [&](const SocketErrorMapping& row) { return error == row.error; });
  return found == std::end(kErrors) ? SocketError::kNoCode : found->code;
}

std::string socketErrorName(int32_t code) {
  const auto* found = std::ranges::find(kNames, code, &CodeName::code);
  return found == std::end(kNames) ? std::to_string(code) : std::string(found->name);
}

}  // namespace Ostra
