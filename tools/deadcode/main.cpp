// Prints the functions of src/ that nothing uses: no program, no test, and no table that registers class members
// (MemberTable).
//
//   build/debug/deadcode build/debug
//
// It reads the object files of a build that compiles each source by itself, and follows all references from `main` and
// from code that runs at start-up. Functions that are private to a source count as reached, because calls to them leave
// no trace; the compiler warns if they are unused. Inline functions from headers are only in the objects if something
// uses them.

#include <cxxabi.h>
#include <elf.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

namespace {

// The functions and data of all object files, and what each of them refers to.
struct SymbolReferenceGraph {
  std::unordered_map<std::string, size_t> known;
  std::vector<std::vector<size_t>> refers;
  std::map<std::string, size_t> own;  // functions of src/ that other sources can call
  std::vector<size_t> starts;

  size_t add() {
    refers.emplace_back();
    return refers.size() - 1;
  }
  // Constructors and destructors have several symbols, which count as one.
  size_t named(std::string name) {
    for (const char* const variant : {"C2E", "D2E", "D0E"})
      if (const size_t at = name.find(variant); at != std::string::npos) name[at + 1] = '1';
    const auto [found, isNew] = known.emplace(name, 0);
    if (isNew) found->second = add();
    return found->second;
  }
};

class ElfReferenceReader {
public:
  ElfReferenceReader(const std::filesystem::path& path, SymbolReferenceGraph& graph) : graph_(graph) {
    std::ifstream file(path, std::ios::binary);
    bytes_.assign(std::istreambuf_iterator<char>(file), {});
    if (bytes_.size() < sizeof(Elf64_Ehdr) || std::memcmp(bytes_.data(), ELFMAG, SELFMAG) != 0) return;
    const auto& head = at<Elf64_Ehdr>(0);
    sections_ = &at<Elf64_Shdr>(head.e_shoff);
    count_ = head.e_shnum;
    isOwn_ = path.string().find(".dir/src/") != std::string::npos;
    for (size_t i = 0; i < count_; ++i)
      if (sections_[i].sh_type == SHT_SYMTAB) readSymbols(sections_[i]);
    for (size_t i = 0; i < count_; ++i)
      if (sections_[i].sh_type == SHT_RELA) readReferences(sections_[i]);
  }

private:
  struct SymbolRange {
    uint64_t begin, end;
    size_t node;
  };

  template <class T>
  const T& at(uint64_t place) const {
    return *reinterpret_cast<const T*>(bytes_.data() + place);
  }

  void readSymbols(const Elf64_Shdr& table) {
    const char* const names = &at<char>(sections_[table.sh_link].sh_offset);
    symbols_ = &at<Elf64_Sym>(table.sh_offset);
    for (size_t i = 0; i < table.sh_size / sizeof(Elf64_Sym); ++i) {
      const Elf64_Sym& symbol = symbols_[i];
      const std::string name = names + symbol.st_name;
      const bool isLocal = ELF64_ST_BIND(symbol.st_info) == STB_LOCAL;
      const bool isFunction = ELF64_ST_TYPE(symbol.st_info) == STT_FUNC;
      nodes_.push_back(isLocal || name.empty() ? graph_.add() : graph_.named(name));
      if (symbol.st_shndx == SHN_UNDEF || symbol.st_shndx >= SHN_LORESERVE) continue;
      if (symbol.st_size > 0)
        ranges_[symbol.st_shndx].push_back({symbol.st_value, symbol.st_value + symbol.st_size, nodes_.back()});
      if ((isFunction && isLocal) || name == "main") graph_.starts.push_back(nodes_.back());
      if (isFunction && isOwn_ && ELF64_ST_BIND(symbol.st_info) == STB_GLOBAL) graph_.own[name] = nodes_.back();
    }
    for (auto& [section, ranges] : ranges_) std::ranges::sort(ranges, {}, &SymbolRange::begin);
  }

  // Returns the graph's node for the function or data at this offset in a section of an object file. Code and data
  // without a name count as used.
  size_t nodeAt(uint32_t section, uint64_t place) {
    const auto& ranges = ranges_[section];
    auto found = std::ranges::upper_bound(ranges, place, {}, &SymbolRange::begin);
    if (found != ranges.begin() && place < (--found)->end) return found->node;
    const auto [start, isNew] = unnamed_.emplace(section, 0);
    if (isNew) graph_.starts.push_back(start->second = graph_.add());
    return start->second;
  }

  void readReferences(const Elf64_Shdr& references) {
    const Elf64_Shdr& from = sections_[references.sh_info];
    const std::string name = &at<char>(sections_[at<Elf64_Ehdr>(0).e_shstrndx].sh_offset) + from.sh_name;
    if (!(from.sh_flags & SHF_ALLOC) || name.starts_with(".eh_frame")) return;
    const auto* const all = &at<Elf64_Rela>(references.sh_offset);
    for (size_t i = 0; i < references.sh_size / sizeof(Elf64_Rela); ++i) {
      const Elf64_Sym& symbol = symbols_[ELF64_R_SYM(all[i].r_info)];
      const bool isSection = ELF64_ST_TYPE(symbol.st_info) == STT_SECTION;
      // For addresses relative to the instruction pointer, `r_addend` is 4 too low.
      const bool isRelative = ELF64_R_TYPE(all[i].r_info) != R_X86_64_64;
      const size_t to = isSection
                            ? nodeAt(symbol.st_shndx, static_cast<uint64_t>(all[i].r_addend + (isRelative ? 4 : 0)))
                            : nodes_[ELF64_R_SYM(all[i].r_info)];
      graph_.refers[nodeAt(references.sh_info, all[i].r_offset)].push_back(to);
    }
  }

  SymbolReferenceGraph& graph_;
  std::string bytes_;
  const Elf64_Shdr* sections_ = nullptr;
  const Elf64_Sym* symbols_ = nullptr;
  size_t count_ = 0;
  bool isOwn_ = false;
  std::vector<size_t> nodes_;
  std::map<uint32_t, std::vector<SymbolRange>> ranges_;
  std::map<uint32_t, size_t> unnamed_;
};

std::string readable(const std::string& name) {
  int status = 0;
  char* const text = abi::__cxa_demangle(name.c_str(), nullptr, nullptr, &status);
  const std::string result = status == 0 ? text : name;
  std::free(text);
  return result;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) {
    std::cerr << "Usage: deadcode BUILD_FOLDER\n";
    return 1;
  }
  SymbolReferenceGraph graph;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(argv[1]))
    if (entry.path().extension() == ".o") ElfReferenceReader(entry.path(), graph);

  std::vector<bool> isReached(graph.refers.size());
  std::vector<size_t> open = graph.starts;
  while (!open.empty()) {
    const size_t node = open.back();
    open.pop_back();
    if (isReached[node]) continue;
    isReached[node] = true;
    open.insert(open.end(), graph.refers[node].begin(), graph.refers[node].end());
  }
  std::set<std::string> left;
  for (const auto& [name, node] : graph.own)
    if (!isReached[node]) left.insert(readable(name));
  for (const std::string& name : left) std::cout << name << "\n";
}
