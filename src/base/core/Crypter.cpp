#include "core/Crypter.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

#include "core/Bytes.h"
#include "world/Log.h"

namespace Ostra::GenUtil::Crypto {

const CipherInfo kAes = {"AES", 16, 32, 32, 16};
const CipherInfo kDes = {"DES", 8, 8, 8, 8};

namespace {

constexpr std::string_view kSalt = "4e2b9d07f3a68c15e9b04d2a7f61c83e";

void wipe(std::string& secret) {
  OPENSSL_cleanse(secret.data(), secret.size());
  secret.clear();
}

std::string randomBytes(size_t count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(count)) != 1)
    throw Error("The crypto library couldn't create random numbers");
  return bytes;
}

std::string sha1(std::string_view bytes) {
  std::string digest(20, '\0');
  if (EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(digest.data()), nullptr, EVP_sha1(),
          nullptr) != 1)
    throw Error("The crypto library offers no SHA-1");
  return digest;
}

// PBKDF1 with SHA-1 and two iterations.
std::string deriveKey(std::string_view phrase, size_t count) {
  return sha1(sha1(std::string(phrase).append(kSalt))).substr(0, count);
}

}  // namespace

class BlockCrypter::Transform {
public:
  Transform(const BlockCrypter& crypter, bool encrypt) : context_(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free) {
    if (crypter.key_.empty()) throw Error("The encryption key was erased. Call SetKey() first.");
    std::string key = crypter.key_;
    if (&crypter.cipher_ == &kDes) key = key + key + key;  // triple DES with three equal keys is DES
    const EVP_CIPHER* const cipher = &crypter.cipher_ == &kDes ? EVP_des_ede3_cbc()
                                     : key.size() == 16        ? EVP_aes_128_cbc()
                                     : key.size() == 24        ? EVP_aes_192_cbc()
                                                               : EVP_aes_256_cbc();
    const int result =
        EVP_CipherInit_ex(context_.get(), cipher, nullptr, reinterpret_cast<const unsigned char*>(key.data()),
            reinterpret_cast<const unsigned char*>(crypter.iv_.data()), encrypt);
    wipe(key);
    if (result != 1) throw Error("The crypto library offers no {}", crypter.cipher_.name);
  }

  std::string add(std::string_view data) {
    std::string output(data.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    int length = 0;
    check(EVP_CipherUpdate(context_.get(), reinterpret_cast<unsigned char*>(output.data()), &length,
        reinterpret_cast<const unsigned char*>(data.data()), static_cast<int>(data.size())));
    output.resize(static_cast<size_t>(length));
    return output;
  }

  std::string finish() {
    std::string output(EVP_MAX_BLOCK_LENGTH, '\0');
    int length = 0;
    check(EVP_CipherFinal_ex(context_.get(), reinterpret_cast<unsigned char*>(output.data()), &length));
    output.resize(static_cast<size_t>(length));
    return output;
  }

private:
  static void check(int result) {
    if (result != 1) throw Error("data corrupted.");
  }
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context_;
};

void BlockCrypter::RandomKey() {
  key_ = randomBytes(key_.empty() ? cipher_.usualKey : key_.size());
  iv_ = randomBytes(cipher_.block);
}

void BlockCrypter::SetKey(std::string key, std::string iv) {
  if (key.size() < cipher_.smallestKey || key.size() > cipher_.largestKey || key.size() % 8 != 0)
    throw Error("{} doesn't support keys of {} bytes", cipher_.name, key.size());
  if (iv.size() != cipher_.block)
    throw Error("{} needs an IV of {} bytes, not {}", cipher_.name, cipher_.block, iv.size());
  key_ = std::move(key);
  iv_ = std::move(iv);
}

void BlockCrypter::SetKeyText(std::string_view key, std::string_view iv) {
  SetKey(deriveKey(key, cipher_.smallestKey), deriveKey(iv, cipher_.block));
}

std::optional<std::string> BlockCrypter::Encrypt(std::string_view data) const {
  try {
    ByteWriter writer;
    writer.little<int32_t>(data.size());
    writer.bytes(data);
    Transform transform(*this, true);
    return transform.add(writer.written()) + transform.finish();
  } catch (const std::exception& error) {
    Log::exception("Encrypting", error);
    return std::nullopt;
  }
}

std::optional<std::string> BlockCrypter::Decrypt(std::string_view data) const {
  try {
    Transform transform(*this, false);
    const std::string plain = transform.add(data) + transform.finish();
    ByteReader reader(plain);
    if (reader.left() < 4) throw Error("data corrupted.");
    const auto length = reader.little<int32_t>();
    if (length < 0 || static_cast<size_t>(length) > reader.left()) throw Error("data corrupted.");
    return std::string(reader.bytes(length));
  } catch (const std::exception& error) {
    Log::exception("Decrypting", error);
    return std::nullopt;
  }
}

bool BlockCrypter::transformStream(bool encrypt, std::istream& input, std::ostream& output) const {
  try {
    Transform transform(*this, encrypt);
    for (char piece[16384]; input.read(piece, sizeof piece), input.gcount() > 0;)
      output << transform.add({piece, static_cast<size_t>(input.gcount())});
    output << transform.finish() << std::flush;
    return static_cast<bool>(output);
  } catch (const std::exception& error) {
    Log::exception(encrypt ? "Encrypting" : "Decrypting", error);
    return false;
  }
}

bool BlockCrypter::Encrypt(std::istream& input, std::ostream& output) const {
  return transformStream(true, input, output);
}
bool BlockCrypter::Decrypt(std::istream& input, std::ostream& output) const {
  return transformStream(false, input, output);
}

void BlockCrypter::Dispose() {
  wipe(key_);
  wipe(iv_);
}

}  // namespace Ostra::GenUtil::Crypto
