#include "login/KeptAccount.h"

#include "core/AppPersistentDataPathFileHelper.h"
#include "core/Crypter.h"
#include "reflection/Type.h"
#include "world/Log.h"

namespace Ostra {

namespace {

using Files = AppPersistentDataPathFileHelper;

constexpr const char *kFolder = "Account", *kKey = "Account/key", *kAccount = "Account/last";

using Crypter = GenUtil::Crypto::CrypterAES;

void createKey() {
  const Crypter crypter;
  Files::CreateDir(kFolder);
  std::filesystem::permissions(Files::FullPath(kFolder), std::filesystem::perms::owner_all);
  Files::CreateLocalFile(kKey, crypter.IV() + crypter.Key());
}

std::unique_ptr<const Crypter> loadKey() {  // null: no key was created yet
  const auto key = Files::GetLocalFile(kKey);
  if (!key) return nullptr;
  const size_t block = GenUtil::Crypto::kAes.block;
  if (key->size() <= block) throw Error("the key in the file '{}' is damaged", kKey);
  return std::make_unique<Crypter>(key->substr(block), key->substr(0, block));
}

}  // namespace

// Creates a new key only if no saved account can be read. Otherwise, a crash between saving the key and saving the
// account would make the old account unreadable.
void KeptAccount::save() const {
  const std::optional<KeptAccount> before = load();
  if (before == *this) return;
  if (!before) createKey();
  if (const auto hidden = loadKey()->Encrypt(writeJson(TypeConverter<KeptAccount>::write(*this))))
    Files::CreateLocalFile(kAccount, *hidden);
}

std::optional<KeptAccount> KeptAccount::load() {
  try {
    const auto hidden = Files::GetLocalFile(kAccount);
    const auto key = hidden ? loadKey() : nullptr;
    if (!key) return std::nullopt;
    const auto text = key->Decrypt(*hidden);
    if (!text) return std::nullopt;
    KeptAccount account;
    ReadContext reading(kAccount);
    TypeConverter<KeptAccount>::read(parseJson(*text, kAccount), account, reading);
    return account;
  } catch (const std::exception& error) {
    Log::error("The saved account can't be read: {}", error.what());
    return std::nullopt;
  }
}

bool KeptAccount::exists() { return Files::ExistsFile(kAccount); }

const MemberTable<KeptAccount> kKeptAccount =
    Members<&KeptAccount::name, &KeptAccount::password, &KeptAccount::isAssigned>{};

}  // namespace Ostra
