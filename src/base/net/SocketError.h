#pragma once

#include <cstdint>
#include <string>
#include <system_error>

namespace Ostra {

// Why the game connection broke, in the numbers that the client shows and logs. -1: anything else.
namespace SocketError {
constexpr int32_t kNoCode = -1;
constexpr int32_t kNotConnected = 10057;
}  // namespace SocketError

int32_t socketErrorCode(std::error_condition error);
std::string socketErrorName(int32_t code);  // "ConnectionReset"; the number itself when it has no name

}  // namespace Ostra
