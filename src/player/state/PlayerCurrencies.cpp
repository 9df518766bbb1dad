#include "state/PlayerCurrencies.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptTotalPayRechargeData.h"
#include "rules/Purse.h"

namespace Ostra::GameData {

namespace {

constexpr const char* kTokens[] = {"Tok_1", "Tok_2", "Tok_3", "Tok_4", "Tok_5", "Tok_6", "Tok_7", "Tok_8", "Tok_9",
    "Tok_10", "Tok_11", "Tok_12", "Tok_CityBattle_2", "Tok_Banquet_1", "Tok_Mastery", "Tok_Expedition"};

}  // namespace

void PlayerCurrencies::addToStorage(StoredResource& resource, int32_t num, const Event<>& onChange) {
  resource.num = rules::changed(resource.num, num, resource.max);
  EventHelper::Do(onChange);
  EventHelper::Do(OnTokenChange);
}
void PlayerCurrencies::AddGold(int32_t num) { addToStorage(gold_, num, OnGoldChange); }
void PlayerCurrencies::AddFood(int32_t num) { addToStorage(food_, num, OnFoodChange); }

void PlayerCurrencies::AddGem(int32_t num) {
  const bool isCost = num < 0;
  num = std::max(num, -gem_);
  const auto& paid = HotScriptClassMapping::TotalPayRecharge;
  if (isCost && paid) {
    paid->CurPayValue(paid->CurPayValue() - num);
    paid->DoAct();
  }
  gem_ = rules::changed(gem_, num);
  EventHelper::Do(OnTokenChange);
  if (paid) paid->DoAct();
}

bool PlayerCurrencies::IsCounter(std::string_view code) {
  return std::ranges::find(kTokens, code) != std::end(kTokens);
}

void PlayerCurrencies::SetTok(std::string_view code, int32_t num) {
  if (IsCounter(code)) tokens_[std::string(code)] = num;
}

void PlayerCurrencies::clear() {
  gold_ = food_ = {};
  gem_ = 0;
  tokens_.clear();
}

}  // namespace Ostra::GameData
