#pragma once

#include <optional>
#include <string>

namespace Ostra {

// The account that logged in last on this device. The player types the password only once per device. The account is
// encrypted with a key in a second file, in a folder that only the user can open, so a copy of one file doesn't reveal
// the password.
struct KeptAccount {
  std::string name, password;
  bool isAssigned = false;  // The account centre chose the password, and the player may not know it.

  void keep() const;
  static std::optional<KeptAccount> find();  // none: no account is saved, or it can't be read
  static bool isThere();                     // true even if the account can't be read
  friend bool operator==(const KeptAccount&, const KeptAccount&) = default;
};

}  // namespace Ostra
