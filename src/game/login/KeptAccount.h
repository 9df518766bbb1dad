#pragma once

#include <optional>
#include <string>

namespace Ostra {

// The account that logged in last on this device, so that its password is typed only on a new one. It lies in a folder
// that only its user can open, encrypted with a key of its own: no copy of one of the two files tells the password.
struct KeptAccount {
  std::string name, password;
  bool isAssigned = false;  // the account centre chose the password: the player may not know it

  void keep() const;
  static std::optional<KeptAccount> find();  // none, too, when it can't be read
  static bool isThere();                     // readable or not
  friend bool operator==(const KeptAccount&, const KeptAccount&) = default;
};

}  // namespace Ostra
