#pragma once

#include <optional>
#include <string>

namespace Ostra {

// The game account that was used or created last on this device, so that the player needn't type the password again. It
// is encrypted. The account and the key are separate files in a folder that only the device's user can open, so a copy
// of one file doesn't reveal the password.
struct KeptAccount {
  std::string name, password;
  bool isAssigned = false;  // The account centre chose the password, and the player may not know it.

  void save() const;
  static std::optional<KeptAccount> load();  // none: no account is saved, or it can't be read
  static bool exists();                      // true: an account is saved, even if it can't be read
  friend bool operator==(const KeptAccount&, const KeptAccount&) = default;
};

}  // namespace Ostra
