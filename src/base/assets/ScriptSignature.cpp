#include "assets/ScriptSignature.h"

#include <openssl/evp.h>

#include <charconv>
#include <memory>

namespace Ostra {

namespace {

constexpr size_t kKeyLength = 32;

std::string bytesOfHex(std::string_view hex) {
  std::string bytes;
  for (size_t i = 0; i + 1 < hex.size(); i += 2) {
    unsigned char byte = 0;
    if (std::from_chars(hex.data() + i, hex.data() + i + 2, byte, 16).ptr != hex.data() + i + 2) return {};
    bytes += static_cast<char>(byte);
  }
  return bytes;
}

const unsigned char* raw(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }

}  // namespace

bool isSignedScript(
    std::string_view name, std::string_view text, std::string_view signature, std::string_view publicKey) {
  const std::string key = bytesOfHex(publicKey);
  if (publicKey.size() != 2 * kKeyLength || key.size() != kKeyLength) return false;
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> verifier(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, raw(key), key.size()), &EVP_PKEY_free);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  if (!verifier || !context || EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, verifier.get()) != 1)
    return false;
  const std::string message = std::string(name) + '\n' + std::string(text);
  return EVP_DigestVerify(context.get(), raw(signature), signature.size(), raw(message), message.size()) == 1;
}

}  // namespace Ostra
