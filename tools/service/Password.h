#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "world/FrameClock.h"

namespace Ostra {

// Returns a salted hash of a password. To store a new password, leave `stored` empty. To check a password, pass its
// stored hash as `stored`: the password is right if the result is equal.
std::string hashPassword(std::string_view password, std::string_view stored = {});
bool isPasswordHash(std::string_view text);

// Limits the number of wrong passwords for an account to a few per minute.
class PasswordAttempts {
public:
  // Returns the hash of a password for an account with the hash `stored`. Returns none without hashing if there were
  // too many wrong passwords in the last minute.
  std::optional<std::string> check(
      const std::string& account, std::string_view password, std::string_view stored, WallTime now);

private:
  bool isBlocked(const std::string& account, WallTime now) const;
  void countWrong(const std::string& account, WallTime now);

  struct FailedTries {
    int wrong = 0;
    WallTime first;
  };
  std::map<std::string, FailedTries> byAccount_;
};

}  // namespace Ostra
