#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "tables/TableText.h"

namespace Ostra {

// Base of all row classes. A row class has a field per column, and GetValue for access by column name. Numbered
// columns, such as Rank1 and Rank2, also have functions for their count (RankCount) and for access by index
// (GetRankByIndex).
struct TableItemBase {
protected:
  // Returns `index` if it is valid for a group of numbered columns, such as Rank1 to Rank3. Otherwise logs an error and
  // returns 0.
  static size_t familyIndex(int32_t index, size_t count, const char* family);
};

// Returns the row with this id from the table of this row class. Throws if there is no such row.
const void* rowOfTable(const Type& rowType, std::string_view listId);

// Lets a field of a record point to a table row. In JSON, the field is written as the row's ListID, and can't be read.
// Scripts get a copy of the row. If a script passes the copy back, it converts to the original row.
template <std::derived_from<TableItemBase> Row>
struct TypeConverter<const Row*> : ConverterWithoutHandles {
  static void read(const Json&, const Row*&, ReadContext& reading) {
    reading.fault("a table row can't be read from JSON");
  }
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
  void take(const Value& from) { TypeConverter<const Row*>::fromValue(from, row); }
  const Row*& get() { return row; }
};
template <std::derived_from<TableItemBase> Row>
struct Argument<const Row&> : Argument<const Row*> {
  void take(const Value& from) {
    Argument<const Row*>::take(from);
    if (!this->row) throw Error("The script passed null instead of a {}", readableTypeName(typeid(Row)));
  }
  const Row& get() { return *this->row; }
};

}  // namespace Ostra
