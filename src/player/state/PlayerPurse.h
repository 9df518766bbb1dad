#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "values/Event.h"
#include "values/OrderedMap.h"

namespace Ostra::GameData {

// Gold and food, of which the city holds only so much, gems, and what else is merely counted.
class PlayerPurse {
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
  void AddGold(int32_t num);  // a gain may go beyond the capacity once
  void AddFood(int32_t num);
  void AddGem(int32_t num);

  static bool IsCounter(std::string_view code);     // "Tok_1" and its like
  void SetTok(std::string_view code, int32_t num);  // of a counter; others have setters of their own
  const OrderedMap<std::string, int32_t>& tokens() const { return tokens_; }

  Event<> OnFoodChange, OnGoldChange;
  Event<> OnTokenChange;                             // any number of the player
  Event<std::string, double> OnGemReceived;          // from where, how many
  Event<std::string, int32_t, double> OnGemConsume;  // for what, its group, how many

protected:
  void clear();

  OrderedMap<std::string, int32_t> tokens_;

private:
  struct Store {
    int32_t num = 0, max = 0;
  };
  void addToStore(Store& store, int32_t num, const Event<>& onChange);

  Store gold_, food_;
  int32_t gem_ = 0;
};

}  // namespace Ostra::GameData
