#pragma once

#include "tables/Table.h"

namespace Ostra {

// Whoever has the configuration tables: the running client, or a program without a world. For rules that both reckon
// by.
class TableSource {
public:
  virtual ~TableSource() = default;

  template <class Row>
  Table<Row> get() const {
    return Table<Row>(rows({Row::TableName, typeOf<Row>(), sizeof(Row), Row::FieldCount}));
  }

private:
  virtual const TableRows* rows(const TableClass& table) const = 0;
};

const TableSource& loadedTables();  // the client's

}  // namespace Ostra
