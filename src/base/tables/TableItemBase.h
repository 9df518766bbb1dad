#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "tables/TableText.h"

namespace Ostra {

// The base of all row classes. Each has one field a column, GetValue for columns by name, and for each numbered family
// of columns their count and a getter by index.
struct TableItemBase {
protected:
  // The place of a member in its family. One that doesn't exist is reported and gives the first.
  static size_t familyIndex(int32_t index, size_t count, const char* family);
};

// The row of a loaded table, found by the class of its rows. Throws when there is none.
const void* rowOfTable(const Type& rowType, std::string_view listId);

// Records that point to a row describe the pointer as any field. In JSON it is the row's ListID. Scripts get a copy of
// the row, since rows never change; when they hand one back, it stands for the row itself.
template <std::derived_from<TableItemBase> Row>
struct Ops<const Row*> : PlainOps {
  static void read(const Json&, const Row*&, Reading& reading) { reading.fault("a row can't be read"); }
  static Json write(const Row* const& from) { return from ? Json(from->ListID.view()) : Json(); }
  static Value toValue(const Row* const& from) { return from ? Value(std::make_shared<Row>(*from)) : Value(); }
  static void fromValue(const Value& from, const Row*& to) {
    to = from ? static_cast<const Row*>(rowOfTable(typeOf<Row>(), from.held<Row>().ListID)) : nullptr;
  }
};

// Who is given a row may keep it.
template <std::derived_from<TableItemBase> Row>
struct Argument<const Row*> {
  const Row* row = nullptr;
  void take(const Value& from) { Ops<const Row*>::fromValue(from, row); }
  const Row*& get() { return row; }
};
template <std::derived_from<TableItemBase> Row>
struct Argument<const Row&> : Argument<const Row*> {
  void take(const Value& from) {
    Argument<const Row*>::take(from);
    if (!this->row) throw Error("A {} is missing", readableTypeName(typeid(Row)));
  }
  const Row& get() { return *this->row; }
};

}  // namespace Ostra
