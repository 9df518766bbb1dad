#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "tables/TableText.h"

namespace Ostra {

// Base of all row classes. Each has a field per column and GetValue for access by name. For each numbered group of
// columns it has their count and an access function by index.
struct TableItemBase {
protected:
  // Returns the index in a group of columns. If there is no such column, reports that and returns the first.
  static size_t familyIndex(int32_t index, size_t count, const char* family);
};

// Finds a row of a loaded table by the class of its rows. Throws if there is none.
const void* rowOfTable(const Type& rowType, std::string_view listId);

// Records can have described fields that point to a row. In JSON the value is the row's ListID. Scripts get a copy of
// the row; if they pass it back, it converts to the original row.
template <std::derived_from<TableItemBase> Row>
struct Ops<const Row*> : PlainOps {
  static void read(const Json&, const Row*&, ReadContext& reading) { reading.fault("a row can't be read"); }
  static Json write(const Row* const& from) { return from ? Json(from->ListID.view()) : Json(); }
  static Value toValue(const Row* const& from) { return from ? Value(std::make_shared<Row>(*from)) : Value(); }
  static void fromValue(const Value& from, const Row*& to) {
    to = from ? static_cast<const Row*>(rowOfTable(typeOf<Row>(), from.held<Row>().ListID)) : nullptr;
  }
};

// Functions that scripts call can store a pointer to a row argument, because they get the original row.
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
    if (!this->row) throw Error("This argument must be a {}, but it is null", readableTypeName(typeid(Row)));
  }
  const Row& get() { return *this->row; }
};

}  // namespace Ostra
