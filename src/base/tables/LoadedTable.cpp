#include "tables/LoadedTable.h"

#include "core/EventHelper.h"
#include "tables/TableItemBase.h"

namespace Ostra {

void LoadedTable::read(const TableFile& file) {
  auto rows = std::make_shared<const TableRows>(table_, file);
  const std::scoped_lock lock(mutex_);
  current_.store(&kept_.emplace_back(std::move(rows)), std::memory_order_release);
}

void LoadedTable::dropReplaced() {
  std::deque<Rows> replaced;  // ends after the lock
  const std::scoped_lock lock(mutex_);
  for (; kept_.size() > 1; kept_.pop_front()) replaced.push_back(std::move(kept_.front()));
}

std::shared_ptr<const TableRows> LoadedTable::rows() const {
  const Rows* rows = current();
  return rows ? *rows : nullptr;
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
