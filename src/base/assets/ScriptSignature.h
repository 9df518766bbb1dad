#pragma once

#include <string>
#include <string_view>

namespace Ostra {

// Returns whether a script was signed with the private key for `publicKey` (64 hexadecimal digits). The Ed25519
// signature covers the script's name, a line break and the script's text. Returns false without a key.
bool isSignedScript(
    std::string_view name, std::string_view text, std::string_view signature, std::string_view publicKey);

}  // namespace Ostra
