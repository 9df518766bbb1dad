#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "values/OrderedMap.h"
#include "world/Event.h"

namespace Ostra::GameData {

// Gold and food with their capacities, gems, and tokens.
class PlayerCurrencies {
public:
  int32_t gold() const { return gold_.num; }
  int32_t max_gold() const { return gold_.max; }
  int32_t food() const { return food_.num; }
  int32_t max_food() const { return food_.max; }
  int32_t Gem() const { return gem_; }
  bool IsGoldMax() const { return gold() >= max_gold(); }
  bool IsFoodMax() const { return food() >= max_food(); }
  void SetGold(int32_t num) { gold_.num = num; }
  void SetMaxGold(int32_t num) { gold_.max = num; }
  void AddGoldMaxNum(int32_t num) { gold_.max += num; }
  void SetFood(int32_t num) { food_.num = num; }
  void SetMaxFood(int32_t num) { food_.max = num; }
  void AddFoodMaxNum(int32_t num) { food_.max += num; }
  void SetGem(int32_t num) { gem_ = num; }
  // A gain may exceed the capacity. If the storage is already full, nothing is added.
  void AddGold(int32_t num);
  void AddFood(int32_t num);
  void AddGem(int32_t num);

  static bool IsCounter(std::string_view code);     // whether `code` is the code of a token, such as "Tok_1"
  void SetTok(std::string_view code, int32_t num);  // for tokens only
  const OrderedMap<std::string, int32_t>& tokens() const { return tokens_; }

  Event<> OnFoodChange, OnGoldChange;
  Event<> OnTokenChange;                     // raised after gains and costs, such as gold or experience; not for items
  Event<std::string, double> OnGemReceived;  // receives the name of the request, and the number of gems that it gave
  // Receives the name of the request, the number 1, and the number of gems that the request cost.
  Event<std::string, int32_t, double> OnGemConsume;

protected:
  void clear();

  OrderedMap<std::string, int32_t> tokens_;

private:
  struct StoredResource {
    int32_t num = 0, max = 0;
  };
  void addToStorage(StoredResource& resource, int32_t num, const Event<>& onChange);

  StoredResource gold_, food_;
  int32_t gem_ = 0;
};

}  // namespace Ostra::GameData
