#pragma once

#include <openssl/evp.h>
#include <openssl/pem.h>

#include <filesystem>
#include <string>

#include "core/Md5Util.h"
#include "values/Error.h"

// Signs scripts that clients download: see isSignedScript. Create a private key with
//
//   openssl genpkey -algorithm ed25519 -out key.pem
class ScriptSigner {
public:
  ScriptSigner() : key_(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519")) {}  // creates a new key
  explicit ScriptSigner(const std::filesystem::path& pem) {
    if (FILE* file = std::fopen(pem.c_str(), "r")) {
      key_ = PEM_read_PrivateKey(file, nullptr, nullptr, nullptr);
      std::fclose(file);
    }
    if (!key_ || EVP_PKEY_get_id(key_) != EVP_PKEY_ED25519)
      throw Ostra::Error("The file {} must contain a private key of type Ed25519", pem.string());
  }
  ScriptSigner(const ScriptSigner&) = delete;
  ~ScriptSigner() { EVP_PKEY_free(key_); }

  std::string publicKey() const {  // for `ScriptKey` in content/resources/GameConfig.json
    std::string bytes(32, 0);
    size_t size = bytes.size();
    EVP_PKEY_get_raw_public_key(key_, reinterpret_cast<unsigned char*>(bytes.data()), &size);
    return Ostra::GenUtil::Util::Md5Util::ToHexStr(bytes);
  }

  std::string sign(const std::string& name, const std::string& text) const {
    const std::string message = name + "\n" + text;
    std::string signature(64, 0);
    size_t size = signature.size();
    EVP_MD_CTX* context = EVP_MD_CTX_new();
    const bool isSigned = EVP_DigestSignInit(context, nullptr, nullptr, nullptr, key_) == 1 &&
                          EVP_DigestSign(context, reinterpret_cast<unsigned char*>(signature.data()), &size,
                              reinterpret_cast<const unsigned char*>(message.data()), message.size()) == 1;
    EVP_MD_CTX_free(context);
    if (!isSigned) throw Ostra::Error("Signing {} failed", name);
    return signature;
  }

private:
  EVP_PKEY* key_ = nullptr;
};
