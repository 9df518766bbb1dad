#pragma once

#include <istream>
#include <optional>
#include <ostream>
#include <string>
#include <string_view>

namespace Ostra::GenUtil::Crypto {

struct CipherInfo {
  const char* name;
  size_t smallestKey, usualKey, largestKey, block;  // sizes in bytes
};

// Encrypts and decrypts with a block cipher in CBC mode with PKCS #7 padding. Failures are logged; the result is then
// none or false. Use each object from one thread at a time.
//
// Keys and IVs that are derived from built-in texts are the same on all devices. They obfuscate data, but don't protect
// it.
class BlockCrypter {
public:
  ~BlockCrypter() { Dispose(); }
  BlockCrypter(const BlockCrypter&) = delete;
  BlockCrypter& operator=(const BlockCrypter&) = delete;

  const std::string& Key() const { return key_; }
  const std::string& IV() const { return iv_; }
  void RandomKey();
  void SetKey(std::string key, std::string iv);  // raw bytes; throws if the cipher doesn't support their lengths
  void SetKeyText(std::string_view key, std::string_view iv);  // derives the key and the IV from texts

  // Encrypts or decrypts bytes. The encrypted data also contains the length of the original data.
  std::optional<std::string> Encrypt(std::string_view data) const;
  std::optional<std::string> Decrypt(std::string_view data) const;
  // Encrypts or decrypts a stream. The encrypted data doesn't contain the length of the original data.
  bool Encrypt(std::istream& input, std::ostream& output) const;
  bool Decrypt(std::istream& input, std::ostream& output) const;

  void Dispose();  // erases the key; nothing can be encrypted or decrypted until a new key is set

protected:
  explicit BlockCrypter(const CipherInfo& cipher) : cipher_(cipher) { RandomKey(); }

private:
  class Transform;
  bool transformStream(bool encrypt, std::istream& input, std::ostream& output) const;

  const CipherInfo& cipher_;
  std::string key_, iv_;
};

extern const CipherInfo kAes, kDes;

template <const CipherInfo& cipher>
class Crypter : public BlockCrypter {
public:
  Crypter() : BlockCrypter(cipher) {}
  Crypter(std::string key, std::string iv) : BlockCrypter(cipher) { SetKey(std::move(key), std::move(iv)); }
};

using CrypterAES = Crypter<kAes>;
using CrypterDES = Crypter<kDes>;

}  // namespace Ostra::GenUtil::Crypto
