#pragma once

#include <map>
#include <string>
#include <string_view>

#include "world/Clock.h"

namespace Ostra {

// What is kept of a password: a salt, and a key derived from both. With what is kept already the same password gives
// the same again.
std::string keptPassword(std::string_view password, std::string_view kept = {});
bool isKeptPassword(std::string_view text);

// Who guesses the password of an account has a few tries a minute.
class PasswordAttempts {
public:
  bool areRefused(const std::string& account, WallTime now) const;
  void hear(const std::string& account, bool isRight, WallTime now);

private:
  struct Tries {
    int wrong = 0;
    WallTime first;
  };
  std::map<std::string, Tries> byAccount_;
};

}  // namespace Ostra
