#pragma once

#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "tables/TableRows.h"

namespace Ostra {

// A row that was handed out. It stays as it is when its table is loaded anew.
template <class Row>
using TableRow = std::shared_ptr<const Row>;

// A whole table, as it was when it was asked for. Its rows come in the order of the file:
//
//   for (const auto& hero : ExcelData::GetheroDic())
//     if (hero->Quality == 5) return hero;
template <class Row>
class Table {
public:
  // Walks the rows with one share of the table, so that a row can be kept and a walk costs nothing.
  class Iterator {
  public:
    using iterator_concept = std::input_iterator_tag;
    using value_type = TableRow<Row>;
    using difference_type = std::ptrdiff_t;

    Iterator() = default;
    explicit Iterator(TableRow<Row> row) : row_(std::move(row)) {}
    const TableRow<Row>& operator*() const { return row_; }
    const TableRow<Row>* operator->() const { return &row_; }
    Iterator& operator++() {
      const Row* next = row_.get() + 1;
      row_ = TableRow<Row>(std::move(row_), next);
      return *this;
    }
    void operator++(int) { ++*this; }
    friend bool operator==(const Iterator& a, const Iterator& b) { return a.row_.get() == b.row_.get(); }

  private:
    TableRow<Row> row_;
  };

  Table() = default;
  explicit Table(std::shared_ptr<const TableRows> rows) : rows_(std::move(rows)) {}

  explicit operator bool() const { return rows_ != nullptr; }  // false before the table was loaded for the first time
  size_t size() const { return rows_ ? rows_->size() : 0; }
  bool empty() const { return size() == 0; }
  Iterator begin() const { return Iterator(at(0)); }
  Iterator end() const { return Iterator(at(size())); }
  TableRow<Row> find(std::string_view listId) const { return rows_ ? typed(rows_, rows_->find(listId)) : nullptr; }

  static TableRow<Row> typed(const std::shared_ptr<const TableRows>& rows, const std::byte* row) {
    if (!row) return nullptr;
    return TableRow<Row>(rows, reinterpret_cast<const Row*>(row));
  }

private:
  TableRow<Row> at(size_t index) const {
    return empty() ? nullptr : TableRow<Row>(rows_, reinterpret_cast<const Row*>(rows_->row(index)));
  }

  std::shared_ptr<const TableRows> rows_;
};

}  // namespace Ostra
