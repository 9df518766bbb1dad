#pragma once

#include <istream>
#include <optional>
#include <ostream>
#include <string>
#include <string_view>

namespace Ostra::GenUtil::Crypto {

struct Cipher {
  const char* name;
  size_t smallestKey, usualKey, largestKey, block;  // in bytes
};

// Encrypts and decrypts with a block cipher in CBC mode with PKCS #7 padding. What fails is logged, and the answer is
// none or false. Used by one thread at a time.
//
// Key and start value made from texts are the same on all devices. They hide, but they keep no secret.
class BlockCrypter {
public:
  ~BlockCrypter() { Dispose(); }
  BlockCrypter(const BlockCrypter&) = delete;
  BlockCrypter& operator=(const BlockCrypter&) = delete;

  const std::string& Key() const { return key_; }
  const std::string& IV() const { return iv_; }
  void RandomKey();
  void SetKey(std::string key, std::string iv);  // bytes; throws when a length doesn't fit the cipher
  void SetKeyText(std::string_view key, std::string_view iv);

  // The length of the data comes along inside.
  std::optional<std::string> Encrypt(std::string_view data) const;
  std::optional<std::string> Decrypt(std::string_view data) const;
  // These bring no length.
  bool Encrypt(std::istream& input, std::ostream& output) const;
  bool Decrypt(std::istream& input, std::ostream& output) const;

  void Dispose();  // wipes the key; nothing works from then on

protected:
  explicit BlockCrypter(const Cipher& cipher) : cipher_(cipher) { RandomKey(); }

private:
  class Transform;
  bool pass(bool encrypt, std::istream& input, std::ostream& output) const;

  const Cipher& cipher_;
  std::string key_, iv_;
};

extern const Cipher kAes, kDes;

template <const Cipher& cipher>
class Crypter : public BlockCrypter {
public:
  Crypter() : BlockCrypter(cipher) {}
  Crypter(std::string key, std::string iv) : BlockCrypter(cipher) { SetKey(std::move(key), std::move(iv)); }
};

using CrypterAES = Crypter<kAes>;
using CrypterDES = Crypter<kDes>;

}  // namespace Ostra::GenUtil::Crypto
