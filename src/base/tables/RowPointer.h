#pragma once

#include <concepts>
#include <memory>

#include "tables/TableItemBase.h"
#include "values/Type.h"

namespace Ostra {

// Records that point to a row describe the pointer as any field. In JSON it is the row's ListID. Scripts get a copy of
// the row, since rows never change.
template <std::derived_from<TableItemBase> Row>
struct Ops<const Row*> : PlainOps {
  static void read(const Json&, const Row*&, Reading& reading) { reading.fault("a row can't be read"); }
  static Json write(const Row* const& from) { return from ? Json(from->ListID.view()) : Json(); }
  static Value toValue(const Row* const& from) { return from ? Value(std::make_shared<Row>(*from)) : Value(); }
  static void fromValue(const Value&, const Row*&) { throw Error("A row can't be set"); }
};

}  // namespace Ostra
