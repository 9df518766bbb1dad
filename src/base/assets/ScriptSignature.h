#pragma once

#include <string>
#include <string_view>

namespace Ostra {

// Whether a script was signed with the private key that belongs to `publicKey` (64 hexadecimal digits): an Ed25519
// signature over its name, a line break and its text. False without a key.
bool isSignedScript(
    std::string_view name, std::string_view text, std::string_view signature, std::string_view publicKey);

}  // namespace Ostra
