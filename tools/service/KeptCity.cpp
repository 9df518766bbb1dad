#include "KeptCity.h"

#include "values/Type.h"

namespace Ostra {

constexpr std::string_view kSecrets = "secrets";

KeptCity::KeptCity(JsonObject all) : told_(std::move(all)) {
  constexpr size_t kMoreThanAll = 64;
  JsonObject& told = told_.get_object();
  told.reserve(told.size() + kMoreThanAll);
  const Json* const kept = told.if_contains(kSecrets);
  if (!kept) return;
  Reading reading("a kept city's secrets");
  Ops<Secrets>::read(*kept, secrets, reading);
  told.erase(kSecrets);
}

// The secrets are written behind the others: to put them among these, one would have to copy the city.
std::string KeptCity::text(std::string told) const {
  if (secrets == Secrets()) return told;
  told.pop_back();
  const std::string hidden = writeJson(Ops<Secrets>::write(secrets));
  return told + fmt::format(R"({}"{}":{}}})", this->told().empty() ? "" : ",", kSecrets, hidden);
}

const Described<Foes> kFoes = Members<&Foes::buildings, &Foes::heroes, &Foes::soldiers>{};
const Described<Met> kMet =
    Members<&Met::id, &Met::time, &Met::gold, &Met::food, &Met::surprise, &Met::report, &Met::foes>{};
const Described<OpenBattle> kOpenBattle =
    Members<&OpenBattle::mode, &OpenBattle::target, &OpenBattle::begun, &OpenBattle::price, &OpenBattle::tries,
        &OpenBattle::honour, &OpenBattle::level, &OpenBattle::gold, &OpenBattle::food, &OpenBattle::surprise>{};
const Described<Secrets> kSecretsOfCity =
    Members<&Secrets::time, &Secrets::day, &Secrets::week, &Secrets::seed, &Secrets::isForeseen, &Secrets::battle,
        &Secrets::met, &Secrets::lastMet, &Secrets::searches, &Secrets::raid, &Secrets::isSurprise, &Secrets::isTooLate,
        &Secrets::foes, &Secrets::raidsWon, &Secrets::duelStars, &Secrets::highestFloor, &Secrets::charged>{};

}  // namespace Ostra
