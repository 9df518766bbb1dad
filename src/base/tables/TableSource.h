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

  // The row of that id. When it is missing the client reports that.
  template <class Row>
  const Row* row(std::string_view listId) const {
    const Row* const found = get<Row>().find(listId);
    if (!found) miss(Row::TableName, listId);
    return found;
  }

private:
  virtual const TableRows* rows(const TableClass& table) const = 0;
  virtual void miss(std::string_view table, std::string_view listId) const {}
};

const TableSource& loadedTables();  // the client's

}  // namespace Ostra
