#pragma once

#include <cstdint>
#include <string>
#include <system_error>

namespace Ostra {

// Error codes of the game connection, as they are shown and logged. kNoCode stands for errors without a code.
namespace SocketError {
constexpr int32_t kNoCode = -1;
constexpr int32_t kNotConnected = 10057;
}  // namespace SocketError

int32_t socketErrorCode(std::error_condition error);
// For example "ConnectionReset"; for an unknown code, the code itself as text.
std::string socketErrorName(int32_t code);

}  // namespace Ostra
