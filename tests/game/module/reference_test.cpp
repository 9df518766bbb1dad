#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "WorldTest.h"
#include "net/messages/MessageTable.h"
#include "objects/Component.h"
#include "world/Files.h"

// Checks that content/module/REFERENCE.md lists the classes that the client offers to scripts. If the page is out of
// date, the test writes a new one.
namespace Ostra {
namespace {

constexpr const char* kPage = "content/module/REFERENCE.md";
constexpr size_t kWidth = 140;

// Translates C++ types into words for script authors. For example, "std::vector<Ref<Door>, std::allocator<Ref<Door>>>
// const&" becomes {Door}.
class TypeTranslator {
public:
  explicit TypeTranslator(std::string_view type) : type_(type) {}

  std::string read() {
    std::string name;
    while (at_ < type_.size() && std::string_view("<>,()").find(type_[at_]) == std::string_view::npos)
      name += type_[at_++];
    std::vector<std::string> inside;
    if (eat('<')) {
      while (!eat('>')) {
        inside.push_back(read());
        eat(',');
      }
    }
    std::vector<std::string> takes;
    const bool isFunction = at_ < type_.size() && eat('(');
    while (isFunction && !eat(')')) {
      takes.push_back(read());
      eat(',');
    }
    while (at_ < type_.size() && std::string_view(" const&*").find(type_[at_]) != std::string_view::npos) ++at_;
    const std::string word = wordFor(trimmed(name), inside);
    return isFunction ? fmt::format("function({}){}", fmt::join(takes, ", "), word.empty() ? "" : ": " + word) : word;
  }

private:
  bool eat(char letter) {
    while (at_ < type_.size() && type_[at_] == ' ') ++at_;
    if (at_ >= type_.size()) return true;
    if (type_[at_] != letter) return false;
    ++at_;
    return true;
  }
  static std::string trimmed(std::string name) {
    for (const std::string_view part : {" const", "const ", "&", "*"})
      for (size_t at; (at = name.find(part)) != std::string::npos;) name.erase(at, part.size());
    const size_t start = name.find_first_not_of(' '), end = name.find_last_not_of(' ');
    return start == std::string::npos ? "" : name.substr(start, end - start + 1);
  }
  static std::string wordFor(const std::string& name, const std::vector<std::string>& inside) {
    static const std::set<std::string> kNumbers = {"int", "long", "float", "double", "short", "char", "signed char",
        "unsigned char", "unsigned int", "unsigned long", "unsigned short", "std::chrono::duration"};
    static const std::map<std::string, std::string> kWords = {{"void", ""}, {"bool", "bool"}, {"Value", "any"},
        {"boost::json::value", "any"}, {"std::string", "text"}, {"std::__cxx11::basic_string", "text"},
        {"std::basic_string_view", "text"}, {"TableText", "text"}, {"HotObject", "any"},
        {"std::chrono::time_point", "time"}, {"char const", "text"}, {"Color", "{r, g, b, a}"},
        {"Color32", "{r, g, b, a}"}, {"Rect", "{x, y, width, height}"}, {"Referable", "Object or Component"}};
    if (kNumbers.contains(name)) return "number";
    if (const auto known = kWords.find(name); known != kWords.end()) return known->second;
    if (name == "glm::vec") return inside.at(0) == "2" ? "{x, y}" : inside.at(0) == "3" ? "{x, y, z}" : "{x, y, z, w}";
    for (const char* const list : {"std::vector", "std::array", "std::span", "std::set", "ListSnapshot"})
      if (name == list) return "{" + inside.at(0) + "}";
    if (name == "std::pair") return fmt::format("{{{}, {}}}", inside.at(0), inside.at(1));
    if (name == "OrderedMap" || name == "std::map") return fmt::format("{{{} = {}}}", inside.at(0), inside.at(1));
    if (name == "Ref" || name == "NotNull" || name == "std::shared_ptr" || name == "Global" || name == "std::function")
      return inside.at(0);
    if (name == "std::optional") return inside.at(0) + " or nil";
    if (name == "Callback") return fmt::format("function({})", fmt::join(inside, ", "));
    if (name == "Event" || name == "TemplateBoundEvent") return fmt::format("event({})", fmt::join(inside, ", "));
    return inside.empty() ? name : fmt::format("{}<{}>", name, fmt::join(inside, ", "));
  }

  std::string_view type_;
  size_t at_ = 0;
};

std::string wordsOf(const std::type_info& type) {
  if (type == typeid(const char*)) return "text";
  return TypeTranslator(readableTypeName(type)).read();
}

// Returns the description of a member for script authors, such as "GetTok(text): number" or "Level: number".
std::string lineOf(const Member& member) {
  if (!member.isMethod()) return fmt::format("{}: {}", member.name, wordsOf(member.type().info()));
  std::vector<std::string> takes;
  for (int i = 1; i <= member.arguments; ++i) takes.push_back(wordsOf(*member.signature[i]));
  const std::string gives = wordsOf(*member.signature[0]);
  return fmt::format("{}({}){}", member.name, fmt::join(takes, ", "), gives.empty() ? "" : ": " + gives);
}

// Returns the headers and source files of the client, headers first, sorted by path.
std::vector<std::filesystem::path> sourceFiles() {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src"))
    if (entry.is_regular_file()) files.push_back(entry.path());
  std::ranges::sort(files, {}, [](const auto& file) { return std::pair(file.extension() != ".h", file); });
  return files;
}

// Returns the names of the classes in the sources, each with a sentence about it. This is the first sentence of the
// comment above the class. If a class in a header has no comment, the comment above its MemberTable or EnumTable
// counts. Nested classes have the name of the outer class, such as "CameraMoveParam::BezierPath".
std::map<std::string, std::string> classesOfSources() {
  std::map<std::string, std::string> classes;
  const std::regex kClass(R"(^(\s*)(?:class|struct|enum class) (\w+))");
  const std::regex kDescription(R"(^const (?:Member|Enum)Table<(?:\w+::)*?((?:\w+::)?\w+)[,>])");
  for (const std::filesystem::path& path : sourceFiles()) {
    std::ifstream file(path);
    std::string comment, outer;
    for (std::string line; std::getline(file, line);) {
      if (line.starts_with("// ")) {
        comment += (comment.empty() ? "" : " ") + line.substr(3);
        continue;
      }
      if (line == "//") {  // an example or another paragraph follows
        if (!comment.empty()) comment += ". ";
        continue;
      }
      std::smatch found;
      std::string name;
      if (std::regex_search(line, found, kClass)) {
        name = found[1].length() == 0 ? found[2].str() : outer + "::" + found[2].str();
        if (found[1].length() == 0 && !line.ends_with(';')) outer = name;
      } else if (!comment.empty() && std::regex_search(line, found, kDescription)) {
        name = found[1];
      }
      if (std::string& words = classes[name]; !name.empty() && words.empty() && !comment.ends_with(';')) {
        words = comment.substr(0, comment.find(". "));
        words.resize(words.find_last_not_of(".:") + 1);
      }
      comment.clear();
    }
  }
  return classes;
}

std::string wrapped(const std::string& text) {
  std::string lines;
  size_t length = 0;
  std::istringstream words(text);
  for (std::string word; words >> word; length += word.size() + 1) {
    if (length + word.size() > kWidth) {
      lines += "\n ";
      length = 1;
    }
    lines += (lines.empty() ? "" : " ") + word;
  }
  return lines + "\n";
}

std::string pageFromDescriptions() {
  enum Part { Services, Components, Records, Messages, Enums };
  std::map<Part, std::map<std::string, std::string>> parts;
  const std::map<std::string, std::string> classes = classesOfSources();
  for (const Type* type : Type::all()) {
    const std::string& name = type->name();
    const std::string plain = name.substr(0, name.find('<'));
    const size_t last = plain.rfind("::"), outer = last == std::string::npos ? last : plain.rfind("::", last - 1);
    auto words = classes.find(outer == std::string::npos ? plain : plain.substr(outer + 2));
    if (words == classes.end()) words = classes.find(plain.substr(plain.rfind(':') + 1));
    // Skips the classes of tests and the rows of tables.
    if (words == classes.end() || name.ends_with("TableItem")) continue;
    std::vector<std::string> lines;
    for (const EnumMember& member : type->enumMembers()) lines.emplace_back(member.name);
    bool isService = false;
    for (const Member& member : type->ownMembers()) {
      lines.push_back(lineOf(member));
      isService |= member.isStatic;
    }
    const std::string base = type->base() ? fmt::format(" (and all members of {})", type->base()->name()) : "";
    const Part part = !type->enumMembers().empty() ? Enums
                      : type->component()          ? Components
                      : findMessage(name)          ? Messages
                      : isService                  ? Services
                                                   : Records;
    parts[part][name] =
        wrapped(fmt::format("- **{}**{}{}: {}", name, base, words->second.empty() ? "" : ", " + words->second,
            lines.empty() ? "nothing" : "`" + fmt::format("{}", fmt::join(lines, "`, `")) + "`"));
  }

  std::string page = R"(# What the client offers

`game_tests --gtest_filter=Reference*` generates this page from the client's sources. `README.md` explains how to write a screen, and
`content/tables/schema.txt` explains the columns of the tables.

`native.PlayerInfo` is the class PlayerInfo. If the name of a class contains colons, write `native["GameData::LineupData"]`. `f(text, number): bool`
is a function that takes a text and a number and returns a bool. `{text}` is a list of texts. `{text = number}` is a table with texts as keys and
numbers as values. The keys of a table are always texts: `names["7"]`, also if they are described as numbers. A time is in milliseconds since 1970.
If a class has a function `Instance`, call its other functions on the object that `Instance` returns: `native.VipData.Instance():VipLevel()`.
`event:add(f)` calls `f` each time the event is raised.
)";
  const std::pair<Part, const char*> kTitles[] = {{Services, "Functions and services"}, {Components, "Components"},
      {Records, "Records"}, {Messages, "Messages, for native.Messages"}, {Enums, "Enumerations"}};
  for (const auto& [part, title] : kTitles) {
    page += fmt::format("\n## {}\n\n", title);
    for (const auto& [name, text] : parts[part]) page += text;
  }
  return page;
}

// Classes without an entry of their own in the reference. The texts say where scripts get their objects.
const std::map<std::string, const char*> kOnlyPassedOn = {
    {"Object", "the scene's: adaptor:object()"},
    {"Component", "of an object"},
    {"Texture", "an asset: native.Icons.Picture"},
    {"Material", "an asset, of a template"},
    {"Mesh", "an asset, of a template"},
    {"ShapeFile", "an asset, of a template"},
    {"AnimationClip", "an asset, of a template"},
    {"AudioClip", "an asset, of a template"},
    {"Font", "an asset, of a template"},
    {"Template", "an asset, of a template"},
    {"KvLib::SceneLoaderBase", "of a scene of the module: native.MapRawDataSceneLoader.Of"},
    {"WebServiceUrl", "native.ServerPath"},
};

// Returns the names of the classes that the type contains, without the words for simple types.
std::set<std::string> classesIn(const std::type_info& type) {
  static const std::set<std::string> kWords = {"number", "text", "bool", "any", "time", "event", "function", "or",
      "nil", "x", "y", "z", "w", "r", "g", "b", "a", "width", "height"};
  static const std::regex kName("[A-Za-z_][A-Za-z0-9_:<>]*");
  const std::string words = wordsOf(type);
  std::set<std::string> classes;
  for (std::sregex_iterator name(words.begin(), words.end(), kName), end; name != end; ++name)
    if (!kWords.contains(name->str())) classes.insert(name->str());
  return classes;
}

}  // namespace

// A released client can't get new functions. So scripts must be able to use every class that a member takes or returns.
TEST(Reference, ScriptsCanUseAllClassesOfParametersAndResults) {
  // `taken`: classes that scripts pass to the client. `given`: classes that scripts get from the client. Each value is
  // the name of a member that uses the class.
  std::map<std::string, std::string> taken, given;
  const auto note = [](std::map<std::string, std::string>& to, const std::type_info& type, const std::string& where) {
    for (const std::string& name : classesIn(type)) to.emplace(name, where);
  };
  const std::map<std::string, std::string> sources = classesOfSources();
  for (const Type* type : Type::all()) {
    const std::string& name = type->name();
    if (!sources.contains(name.substr(name.rfind(':') + 1))) continue;  // a class of a test
    for (const Member& member : type->ownMembers()) {
      const std::string where = fmt::format("{}.{}", name, member.name);
      if (!member.isMethod()) note(given, member.type().info(), where);
      for (int i = 0; member.isMethod() && i <= member.arguments; ++i)
        note(i == 0 ? given : taken, *member.signature[i], where);
    }
  }
  // A script that gets a derived class can also use it as its base class.
  for (const auto& [name, where] : std::map(given))
    for (const Type* type = Type::named(name); type && Type::named(type->name()); type = type->base())
      given.emplace(type->name(), where);
  std::map<std::string, std::string> all = taken;
  all.insert(given.begin(), given.end());
  for (const auto& [name, where] : all)
    EXPECT_TRUE(Type::named(name) || kOnlyPassedOn.contains(name))
        << where << " uses " << name << ", which scripts can't use";
  for (const auto& [name, where] : taken) {
    const Type* const type = Type::named(name);
    if (!type || type->component() || !type->enumMembers().empty() || given.contains(name)) continue;
    EXPECT_TRUE(type->copies() && type->make())
        << where << " takes a " << name << ", which scripts can't create or get";
  }
  for (const auto& [name, where] : kOnlyPassedOn)
    EXPECT_TRUE(all.contains(name)) << name << " is in kOnlyPassedOn, but no member uses it";
}

TEST(Reference, ReferencePageListsAllClassesForScripts) {
  const std::string page = pageFromDescriptions();
  if (readFile(kPage) == page) return;
  replaceFile(kPage, page);
  ADD_FAILURE() << kPage << " was out of date. The test has written it again: check the changes and commit them";
}

}  // namespace Ostra
