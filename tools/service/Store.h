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

// All that outlives the service, in one database: accounts, and the cities of the players. What was answered is there
// after a power cut, and what couldn't be written whole wasn't written at all.
class Store {
public:
  // Without a file it is gone with the service. When the file is damaged the one of the last start takes its place.
  // Where that is damaged, too, it throws, and both stay as they are.
  explicit Store(const std::filesystem::path& file);

  // A question or an order; its "?" are the values, in their order:
  //
  //   Store::Query cities(store, "SELECT city FROM cities WHERE user = ?", user);
  //   while (cities.next()) read(cities.text(0));
  class Query {
  public:
    template <class... Values>
    Query(const Store& store, std::string_view text, const Values&... values) {
      prepare(store, text);
      int place = 0;
      (bind(++place, values), ...);
    }
    bool next();  // to the first row, then on; false after the last one
    int64_t number(int column) const { return sqlite3_column_int64(statement_.get(), column); }
    std::string_view text(int column) const;

  private:
    struct GiveBack {
      const Store* store;
      void operator()(sqlite3_stmt* statement) const;
    };
    void prepare(const Store& store, std::string_view text);
    void bind(int place, int64_t value) { sqlite3_bind_int64(statement_.get(), place, value); }
    void bind(int place, std::string_view text);

    std::unique_ptr<sqlite3_stmt, GiveBack> statement_;
  };
  template <class... Values>
  void run(std::string_view order, const Values&... values) {
    Query(*this, order, values...).next();
  }

  // All that is written until the end comes into the file at once, or nothing does.
  class Change {
  public:
    explicit Change(Store& store) : store_(store) { store.run("SAVEPOINT change"); }  // may be part of a larger one
    ~Change();
    Change(const Change&) = delete;
    void keep();  // throws, and nothing is kept, when it can't be written

  private:
    Store& store_;
    bool isOver_ = false;
  };

private:
  struct Close {
    void operator()(sqlite3* database) const { sqlite3_close(database); }
  };
  void open(const std::filesystem::path& file);
  void close();
  bool isSound() const;
  void copyTo(const std::filesystem::path& file) const;

  struct Finalize {
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
  };
  std::unique_ptr<sqlite3, Close> database_;
  // To understand an order takes as long as to follow it, so each is kept for the next time.
  mutable std::multimap<std::string, std::unique_ptr<sqlite3_stmt, Finalize>, std::less<>> known_;
};

}  // namespace Ostra
