#include "Schema.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <fstream>
#include <map>
#include <optional>
#include <sstream>
#include <utility>

namespace {

using Words = std::vector<std::string>;

constexpr std::array kTypes = {"string", "int32", "float32", "bool", "uint8"};

std::optional<int> number(const std::string& word) {
  int value = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  if (error != std::errc() || end != word.data() + word.size()) return std::nullopt;
  return value;
}

// Lines of the schema that each define several columns. For example, below the line `each 1..5`, the column
// `RecoverItem*` stands for RecoverItem1 to RecoverItem5.
struct RepeatedColumnBlock {
  Words words;
  bool numbers = true;
  std::vector<Column> columns;
};

class SchemaReader {
public:
  explicit SchemaReader(const std::filesystem::path& file) : file_(file) {}

  std::vector<Table> read() {
    std::ifstream input(file_);
    if (!input) fail("can't be read");
    for (std::string line; std::getline(input, line);) {
      ++line_;
      readLine(line);
    }
    endEach();
    for (const Table& table : tables_)
      for (const Column& column : table.columns)
        if (column.refers()) checkReference(column);
    return std::move(tables_);
  }

private:
  [[noreturn]] void fail(const std::string& what) const {
    throw std::runtime_error(file_.string() + ":" + std::to_string(line_) + ": " + what);
  }

  void readLine(const std::string& line) {
    const size_t start = line.find_first_not_of(" \t\r");
    if (start == std::string::npos) {
      note_.clear();
      return;
    }
    const size_t mark = line.find('#');
    if (mark != std::string::npos) {
      std::string note = line.substr(std::min(mark + 2, line.size()));
      note_ += note_.empty() ? note : "\n" + note;
    }
    if (mark == start) return;

    std::istringstream parts(line.substr(0, mark));
    Words words;
    for (std::string word; parts >> word;) words.push_back(word);

    if (start == 0)
      startBlock(words);
    else if (tables_.empty())
      append(lists_[list_], words);
    else if (words[0] == "each")
      startEach(words);
    else
      addColumn(words, start);
    note_.clear();
  }

  void startBlock(const Words& words) {
    if (words[0] == "list" && words.size() > 1 && tables_.empty()) {
      list_ = words[1];
      append(lists_[list_], Words(words.begin() + 2, words.end()));
    } else if (words[0] == "table" && words.size() == 2) {
      endEach();
      if (find(words[1])) fail("there are two tables " + words[1]);
      Table& table = tables_.emplace_back();
      table.name = words[1];
      table.note = note_;
      table.line = line_;
    } else {
      fail("expected 'table NAME', or 'list NAME WORDS' before the first table");
    }
  }

  void startEach(const Words& words) {
    endEach();
    each_.emplace();
    for (size_t i = 1; i < words.size(); ++i) {
      const std::string& word = words[i];
      if (const auto list = lists_.find(word); list != lists_.end()) {
        append(each_->words, list->second);
      } else if (const size_t dots = word.find(".."); dots != std::string::npos) {
        const auto from = number(word.substr(0, dots)), to = number(word.substr(dots + 2));
        if (!from || !to) fail("A range must look like 1..3, not " + word);
        for (int n = *from, step = *from <= *to ? 1 : -1;; n += step) {
          each_->words.push_back(std::to_string(n));
          if (n == *to) break;
        }
      } else {
        each_->words.push_back(word);
      }
    }
    each_->numbers = std::all_of(each_->words.begin(), each_->words.end(), [](const auto& w) { return number(w); });
  }

  void addColumn(const Words& words, size_t indent) {
    Column column;
    column.name = words[0];
    column.note = note_;
    column.line = line_;
    if (words.size() < 2 || std::find(kTypes.begin(), kTypes.end(), words[1]) == kTypes.end())
      fail("A line must have a column and its type: string, int32, float32, bool or uint8");
    column.type = words[1];
    for (size_t i = 2; i < words.size(); i += 2) {
      if (words[i] == "needed") {
        column.isNeeded = true;
        --i;  // "needed" is a single word; the other options have a value behind them
      } else if (i + 1 < words.size() && words[i] == "->") {
        const size_t dot = words[i + 1].find('.');
        column.table = words[i + 1].substr(0, dot);
        column.column = dot == std::string::npos ? "ListID" : words[i + 1].substr(dot + 1);
      } else if (i + 1 < words.size() && words[i] == "family") {
        column.family = words[i + 1];
      } else {
        fail("expected 'needed', '-> TABLE' or 'family NAME', not " + words[i]);
      }
    }
    if (indent <= 2) {
      endEach();
      add(column);
    } else if (each_ && column.name.find('*') != std::string::npos) {
      each_->columns.push_back(column);
    } else {
      fail("A column below 'each' needs a name with *");
    }
  }

  void endEach() {
    if (!each_) return;
    const RepeatedColumnBlock each = *std::exchange(each_, std::nullopt);
    for (const std::string& word : each.words)
      for (Column column : each.columns) {
        const size_t star = column.name.find('*');
        if (each.numbers) column.family = std::string(column.name).erase(star, 1);
        column.name.replace(star, 1, word);
        add(column);
      }
  }

  void add(const Column& column) {
    Table& table = tables_.back();
    if (table.columns.empty() && (column.name != "ListID" || column.type != "string"))
      fail("the first column of " + table.name + " must be 'ListID string'");
    if (table.column(column.name)) fail(table.name + " has two columns " + column.name);
    table.columns.push_back(column);
    if (column.family.empty()) return;
    auto& families = table.families;
    auto family =
        std::find_if(families.begin(), families.end(), [&](const ColumnFamily& f) { return f.name == column.family; });
    if (family == families.end())
      family = families.insert(families.end(), ColumnFamily{column.family, column.type, {}});
    if (family->type != column.type) fail("the family " + family->name + " has members of different types");
    family->columns.push_back(column.name);
  }

  void checkReference(const Column& column) {
    line_ = column.line;
    const Table* target = find(column.table);
    if (!target || !target->column(column.column)) fail("there is no column " + column.table + "." + column.column);
  }

  const Table* find(const std::string& name) const {
    const auto found = std::find_if(tables_.begin(), tables_.end(), [&](const Table& t) { return t.name == name; });
    return found == tables_.end() ? nullptr : &*found;
  }

  static void append(Words& to, const Words& more) { to.insert(to.end(), more.begin(), more.end()); }

  std::filesystem::path file_;
  int line_ = 0;
  std::string note_;
  std::map<std::string, Words> lists_;
  std::string list_;
  std::vector<Table> tables_;
  std::optional<RepeatedColumnBlock> each_;
};

}  // namespace

const Column* Table::column(std::string_view wanted) const {
  const auto found = std::find_if(columns.begin(), columns.end(), [&](const Column& c) { return c.name == wanted; });
  return found == columns.end() ? nullptr : &*found;
}

size_t hashOf(const std::vector<Table>& tables) {
  std::string all;
  for (const Table& table : tables) {
    all += table.name + '\n';
    for (const Column& column : table.columns) all += column.name + ' ' + column.type + '\n';
  }
  return std::hash<std::string>()(all);
}

std::vector<Table> readSchema(const std::filesystem::path& file) { return SchemaReader(file).read(); }
