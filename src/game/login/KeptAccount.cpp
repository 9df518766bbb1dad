#include "login/KeptAccount.h"

#include "core/AppPersistentDataPathFileHelper.h"
#include "core/Crypter.h"
#include "values/Type.h"
#include "world/Log.h"

namespace Ostra {

namespace {

using Files = AppPersistentDataPathFileHelper;

constexpr const char *kFolder = "Account", *kKey = "Account/key", *kAccount = "Account/last";

}  // namespace

void KeptAccount::keep() const {
  GenUtil::Crypto::CrypterAES crypter;  // its key is new each time
  const auto hidden = crypter.Encrypt(writeJson(Ops<KeptAccount>::write(*this)));
  if (!hidden) return;
  Files::CreateDir(kFolder);
  std::filesystem::permissions(Files::FullPath(kFolder), std::filesystem::perms::owner_all);
  Files::DeleteFile(kAccount);  // it would not fit the new key
  Files::CreateLocalFile(kKey, crypter.IV() + crypter.Key());
  Files::CreateLocalFile(kAccount, *hidden);
}

std::optional<KeptAccount> KeptAccount::find() {
  try {
    const auto key = Files::GetLocalFile(kKey), hidden = Files::GetLocalFile(kAccount);
    if (!key || !hidden) return std::nullopt;
    const size_t block = GenUtil::Crypto::kAes.block;
    if (key->size() <= block) throw Error("Its key is damaged");
    const auto text = GenUtil::Crypto::CrypterAES(key->substr(block), key->substr(0, block)).Decrypt(*hidden);
    if (!text) return std::nullopt;
    KeptAccount account;
    Reading reading(kAccount);
    Ops<KeptAccount>::read(parseJson(*text, kAccount), account, reading);
    return account;
  } catch (const std::exception& error) {
    Log::error("The kept account can't be read: {}", error.what());
    return std::nullopt;
  }
}

const Described<KeptAccount> kKeptAccount = Members<&KeptAccount::name, &KeptAccount::password>{};

}  // namespace Ostra
