#pragma once

#include <openssl/evp.h>

#include <string>

#include "core/Md5Util.h"

namespace Ostra {

// Signs scripts as the maker of the client would.
class ScriptSigner {
public:
  ScriptSigner() : key_(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519")) {}
  ~ScriptSigner() { EVP_PKEY_free(key_); }

  std::string publicKey() const {
    std::string bytes(32, 0);
    size_t size = bytes.size();
    EVP_PKEY_get_raw_public_key(key_, reinterpret_cast<unsigned char*>(bytes.data()), &size);
    return GenUtil::Util::Md5Util::ToHexStr(bytes);
  }
  std::string sign(const std::string& name, const std::string& text) const {
    const std::string message = name + "\n" + text;
    std::string signature(64, 0);
    size_t size = signature.size();
    EVP_MD_CTX* context = EVP_MD_CTX_new();
    EVP_DigestSignInit(context, nullptr, nullptr, nullptr, key_);
    EVP_DigestSign(context, reinterpret_cast<unsigned char*>(signature.data()), &size,
        reinterpret_cast<const unsigned char*>(message.data()), message.size());
    EVP_MD_CTX_free(context);
    return signature;
  }

private:
  EVP_PKEY* key_;
};

}  // namespace Ostra
