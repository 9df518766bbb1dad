#pragma once

#include <sqlite3.h>

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "values/Json.h"

namespace Ostra {

// The service's database, with accounts, cities and rankings. Saved changes survive a power failure, and are written
// completely or not at all.
class ServiceDatabase {
public:
  // If the path is empty, the data is only in memory. If the file is missing or damaged, its copy from the last start
  // replaces it. Without a copy, the database starts empty. If the copy is damaged, too, the constructor throws and
  // leaves both files as they are.
  explicit ServiceDatabase(const std::filesystem::path& file);

  // An SQL statement. The values replace the question marks in their order:
  //
  //   ServiceDatabase::Query cities(database, "SELECT city FROM cities WHERE user = ?", user);
  //   while (cities.next()) read(cities.text(0));
  class Query {
  public:
    template <class... Values>
    Query(const ServiceDatabase& owner, std::string_view text, const Values&... values) {
      prepare(owner, text);
      int place = 0;
      (bind(++place, values), ...);
    }
    bool next();  // moves to the first or next row; false: there are no more
    int64_t number(int column) const { return sqlite3_column_int64(statement_.get(), column); }
    std::string_view text(int column) const;

  private:
    struct StatementRecycler {
      const ServiceDatabase* owner;
      void operator()(sqlite3_stmt* statement) const;
    };
    void prepare(const ServiceDatabase& owner, std::string_view text);
    void bind(int place, int64_t value) { sqlite3_bind_int64(statement_.get(), place, value); }
    void bind(int place, std::string_view text);

    std::unique_ptr<sqlite3_stmt, StatementRecycler> statement_;
  };
  template <class... Values>
  void run(std::string_view order, const Values&... values) {
    Query(*this, order, values...).next();
  }

  // A transaction. commit() saves all changes at once. Without it the destructor undoes them.
  class Transaction {
  public:
    // Transactions can be nested. Then only the outermost commit() saves the changes.
    explicit Transaction(ServiceDatabase& owner) : owner_(owner) { owner.run("SAVEPOINT change"); }
    ~Transaction();
    Transaction(const Transaction&) = delete;
    void commit();  // throws and saves nothing if writing fails

  private:
    ServiceDatabase& owner_;
    bool isOver_ = false;
  };

private:
  struct DatabaseCloser {
    void operator()(sqlite3* database) const { sqlite3_close(database); }
  };
  void open(const std::filesystem::path& file);
  void close();
  bool isSound() const;
  void copyTo(const std::filesystem::path& file) const;

  struct StatementDeleter {
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
  };
  std::unique_ptr<sqlite3, DatabaseCloser> database_;
  // Prepared statements for reuse: preparing one takes as long as running it.
  mutable std::multimap<std::string, std::unique_ptr<sqlite3_stmt, StatementDeleter>, std::less<>> known_;
};

}  // namespace Ostra
