#pragma once

#include <string>
#include <vector>

#include "net/messages/ServerRecords.h"
#include "values/Callback.h"
#include "viewmodels/Offer.h"
#include "world/FrameClock.h"

// The workshop, the research of tactics, spoils and the market, as data for screens.
namespace Ostra {

struct BuildingBuffData;

struct WorkshopViewModel {
  static std::vector<Offer> products();
  static void make(const std::string& tid);
  static std::vector<Work> jobs();  // in the order of production; a product is finished if `left` is 0
  static void takeProducts();       // claims all finished products
};

struct StudyViewModel {
  static std::vector<Offer> tactics();
  static void study(const std::string& tid);
  static Work studied();
};

struct SpoilViewModel {  // chests that take time to open; the script module stores them
  static Offer spoil(const std::string& type, bool isAltarInUse);
  static Work opening(const std::string& type, WallTime end);
  static WallTime open(int64_t id, const std::string& type);  // returns the time at which the chest will be open
  // Returns the new time at which a chest will be open, after a speed-up was applied to it.
  static WallTime sooner(WallTime end, const BuildingBuffData& speedUp);
  static void take(int64_t id, Callback<> done);  // claims the content of the opened chest
};

struct ShopViewModel {
  static std::vector<Offer> goods(const std::string& shop);  // `shop` is "Item" or "Honor"
  static void buy(const std::string& tid, Callback<> done);

  // Requests the goods that the travelling merchant has today. If `areOthers` is true, the player pays for new goods.
  static void askRarities(bool areOthers, Callback<std::vector<GameModel::ProtocolStructure::Goods>> answer);
  static std::vector<Offer> rarities(const std::vector<GameModel::ProtocolStructure::Goods>& today);
  static void buyRarity(const std::string& tid, Callback<> done);
};

}  // namespace Ostra
