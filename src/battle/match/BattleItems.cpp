#include "match/BattleItems.h"

#include <charconv>

#include "account/PlayerInfo.h"
#include "heroes/BuildingAddress.h"
#include "net/messages/Battles.h"
#include "tables/Globals.h"
#include "tables/ItemTableItem.h"
#include "tables/reqTableItem.h"

namespace Ostra {

BattleItem::BattleItem(const char* globalsKey) : key(globalsKey) {
  const std::string_view text = Globals::text(key);
  const size_t end = text.find(';');
  price = ExcelData::GetreqTableItem(text.substr(0, end));
  if (price) item = ExcelData::GetItemTableItem(price->ResType1);
  if (end != std::string_view::npos) std::from_chars(text.data() + end + 1, text.data() + text.size(), share);
}

int32_t BattleItem::ownedCount() const { return item ? PlayerInfo::HasNum("Ite", std::string(item->ListID)) : 0; }
bool BattleItem::isAvailable() const { return item && ownedCount() >= price->ResNum1; }
void BattleItem::use() const { BuildingAddress{BuildingAddress::townHall().group}.send(C2S_Battle_Use_Drug{key}); }

}  // namespace Ostra
