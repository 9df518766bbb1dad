#include "tables/LoadedTable.h"

#include "core/EventHelper.h"
#include "tables/TableItemBase.h"

namespace Ostra {

void LoadedTable::read(const TableFile& file) {
  const TableRows* present = rows();
  if (present && present->file() == *file) return;
  auto rows = std::make_unique<const TableRows>(table_, file);
  const std::scoped_lock lock(mutex_);
  current_.store(all_.emplace_back(std::move(rows)).get(), std::memory_order_release);
}

void LoadedTable::reportMissing(std::string_view listId) const {
  if (listId.data())
    EventHelper::DoException("{}表未找到ListID:{}", table_.name, listId);
  else
    EventHelper::DoException("{}表 GetTableItem 参数id == null", table_.name);
}

size_t TableItemBase::familyIndex(int32_t index, size_t count, const char* family) {
  if (std::cmp_greater_equal(index, 0) && std::cmp_less(index, count)) return static_cast<size_t>(index);
  Log::error("属性{}的下标{}未找到", family, index);
  return 0;
}

}  // namespace Ostra
