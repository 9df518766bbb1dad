#pragma once

#include <map>
#include <string>
#include <string_view>

#include "world/Clock.h"

namespace Ostra {

// Returns a salted hash of a password, for storing. `kept` is an earlier result, whose salt is used again: the
// same password then gives the same text.
std::string keptPassword(std::string_view password, std::string_view kept = {});
bool isKeptPassword(std::string_view text);

// Limits the number of wrong passwords for an account to a few per minute.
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
