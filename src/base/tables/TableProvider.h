#pragma once

#include "tables/Table.h"

namespace Ostra {

// Access to the configuration tables for rules that client and service share. The client has its loaded tables; other
// programs read their own.
class TableProvider {
public:
  virtual ~TableProvider() = default;

  template <class Row>
  Table<Row> get() const {
    return Table<Row>(rows({Row::TableName, typeOf<Row>(), sizeof(Row), Row::FieldCount}));
  }

  // Returns the row with this id. If there is none, returns null; the client also reports that.
  template <class Row>
  const Row* row(std::string_view listId) const {
    const Row* const found = get<Row>().find(listId);
    if (!found) miss(Row::TableName, listId);
    return found;
  }

private:
  virtual const TableRows* rows(const TableDescription& table) const = 0;
  virtual void miss(std::string_view table, std::string_view listId) const {}
};

const TableProvider& loadedTables();  // the client's tables

}  // namespace Ostra
