#include "state/PlayerPurse.h"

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

void PlayerPurse::addToStore(Store& store, int32_t num, const Event<>& onChange) {
  store.num = rules::changed(store.num, num, store.max);
  EventHelper::Do(onChange);
  EventHelper::Do(OnTokenChange);
}
void PlayerPurse::AddGold(int32_t num) { addToStore(gold_, num, OnGoldChange); }
void PlayerPurse::AddFood(int32_t num) { addToStore(food_, num, OnFoodChange); }

void PlayerPurse::AddGem(int32_t num) {
  num = std::max(num, -gem_);
  const auto& paid = HotScriptClassMapping::TotalPayRecharge;
  if (num < 0 && paid) {
    paid->CurPayValue(paid->CurPayValue() - num);
    paid->DoAct();
  }
  gem_ = rules::changed(gem_, num);
  EventHelper::Do(OnTokenChange);
  if (paid) paid->DoAct();
}

bool PlayerPurse::IsCounter(std::string_view code) { return std::ranges::find(kTokens, code) != std::end(kTokens); }

void PlayerPurse::SetTok(std::string_view code, int32_t num) {
  if (IsCounter(code)) tokens_[std::string(code)] = num;
}

void PlayerPurse::clear() {
  gold_ = food_ = {};
  gem_ = 0;
  tokens_.clear();
}

}  // namespace Ostra::GameData
