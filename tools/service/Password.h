#pragma once

#include <map>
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
  bool isBlocked(const std::string& account, WallTime now) const;  // true: too many wrong passwords in the last minute
  void count(const std::string& account, bool isRight, WallTime now);  // counts a password that was tried

private:
  struct FailedTries {
    int wrong = 0;
    WallTime first;
  };
  std::map<std::string, FailedTries> byAccount_;
};

}  // namespace Ostra
