#pragma once

#include <string_view>

#include "tables/TableRows.h"

namespace Ostra {

// A whole table. Its rows have the order of the file:
//
//   for (const heroTableItem& hero : ExcelData::GetheroDic())
//     if (hero.Quality == 5) return &hero;
template <class Row>
class Table {
public:
  explicit Table(const TableRows* rows) : rows_(rows) {}

  explicit operator bool() const { return rows_ != nullptr; }  // false until the table is loaded for the first time
  size_t size() const { return rows_ ? rows_->size() : 0; }
  bool empty() const { return size() == 0; }
  const Row* begin() const { return rows_ ? reinterpret_cast<const Row*>(rows_->row(0)) : nullptr; }
  const Row* end() const { return begin() + size(); }
  const Row* find(std::string_view listId) const {  // null if there is no such row
    return rows_ ? reinterpret_cast<const Row*>(rows_->find(listId)) : nullptr;
  }

private:
  const TableRows* rows_;
};

}  // namespace Ostra
