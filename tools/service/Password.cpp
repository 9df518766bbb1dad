#include "Password.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>
#include <span>

#include "values/Error.h"

namespace Ostra {

namespace {

constexpr std::string_view kMark = "scrypt$";
constexpr size_t kSalt = 16, kKey = 32;  // sizes of the salt and the hash in bytes

std::string hex(std::span<const unsigned char> bytes) { return fmt::format("{:02x}", fmt::join(bytes, "")); }

}  // namespace

bool isPasswordHash(std::string_view text) {
  return text.starts_with(kMark) && text.size() == kMark.size() + 2 * kSalt + 1 + 2 * kKey;
}

std::string hashPassword(std::string_view password, std::string_view stored) {
  constexpr uint64_t kCost = 1 << 14, kBlock = 8, kLanes = 1, kMemory = 64 << 20;
  std::string salt(stored.substr(isPasswordHash(stored) ? kMark.size() : stored.size(), 2 * kSalt));
  if (salt.empty()) {
    std::array<unsigned char, kSalt> bytes;
    if (RAND_bytes(bytes.data(), bytes.size()) != 1) throw Error("Creating the salt of a password failed");
    salt = hex(bytes);
  }
  std::array<unsigned char, kKey> key;
  if (EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()), salt.size(),
          kCost, kBlock, kLanes, kMemory, key.data(), key.size()) != 1)
    throw Error("Hashing a password failed");
  return fmt::format("{}{}${}", kMark, salt, hex(key));
}

constexpr int kTries = 5;
constexpr auto kPause = std::chrono::minutes(1);

bool PasswordAttempts::isBlocked(const std::string& account, WallTime now) const {
  const auto tries = byAccount_.find(account);
  // Uses the absolute difference, because the clock may have been set back after the first wrong password.
  return tries != byAccount_.end() && tries->second.wrong >= kTries &&
         std::chrono::abs(now - tries->second.first) < kPause;
}

void PasswordAttempts::countWrong(const std::string& account, WallTime now) {
  std::erase_if(byAccount_, [&](const auto& each) { return std::chrono::abs(now - each.second.first) >= kPause; });
  ++byAccount_.try_emplace(account, FailedTries{0, now}).first->second.wrong;
}

std::optional<std::string> PasswordAttempts::check(
    const std::string& account, std::string_view password, std::string_view stored, WallTime now) {
  if (isBlocked(account, now)) return std::nullopt;
  std::string hash = hashPassword(password, stored);
  if (hash == stored)
    byAccount_.erase(account);
  else
    countWrong(account, now);
  return hash;
}

}  // namespace Ostra
