// content/tables/ -> GameAssets/ExcelData/<Table>.bytes

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <optional>
#include <regex>
#include <set>

#include "TsvTable.h"
#include "core/FormatText.h"
#include "rules/Stages.h"
#include "tables/SchemaHash.h"
#include "values/Error.h"
#include "world/Files.h"

namespace {

using TsvTables = std::map<std::string, std::shared_ptr<TsvTable>>;

// Returns the files in this order: hero.tsv, then hero.stats.tsv and so on.
std::vector<std::filesystem::path> textFiles(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::directory_iterator(folder))
    if (entry.path().extension() == ".tsv") files.push_back(entry.path());
  std::ranges::sort(files, {}, [](const auto& file) { return file.stem(); });
  return files;
}

bool isNone(const std::string& value) { return value.empty() || value == "-1" || value == "0"; }

// Reports a fault of a row, with its place. If `column` is given, that is the place of the row's cell in this column.
struct RowFaultReporter {
  Packing& packing;
  const TsvTable& table;
  std::string_view column = "ListID";

  template <class... A>
  void operator()(const TsvTable::Row& row, fmt::format_string<A...> what, A&&... arguments) const {
    packing.fault(fmt::format("{}: {} '{}': {}", table.placeOf(row, column), table.schema().name, row.cells[0],
        fmt::format(what, std::forward<A>(arguments)...)));
  }
};

void checkReferences(Packing& packing, const TsvTables& tables, const TsvTable& table) {
  for (size_t i = 0; i < table.schema().columns.size(); ++i) {
    const Column& column = table.schema().columns[i];
    if (!column.refers()) continue;
    const RowFaultReporter fault{packing, table, column.name};
    const TsvTable& target = *tables.at(column.table);
    for (const auto& row : table.rows())
      if (const std::string& value = row.cells[i]; !isNone(value) && !target.holds(column.column, value))
        fault(row, "{} is '{}', which is no {} of {}", column.name, value, column.column, column.table);
  }
}

void checkNeeded(Packing& packing, const TsvTable& table) {
  const RowFaultReporter fault{packing, table};
  for (size_t i = 0; i < table.schema().columns.size(); ++i) {
    if (!table.schema().columns[i].isNeeded) continue;
    const std::string file = std::filesystem::path(table.fileOf(i)).filename().string();
    for (const auto& row : table.rows()) {
      if (!isNone(row.cells[i])) continue;
      fault(row, "{} is missing, {}", table.schema().columns[i].name,
          file.empty() ? "as in all rows: no file has this column" : "it belongs in " + file);
      if (file.empty()) break;
    }
  }
}

// Checks the costs and rewards in the table req. Each entry has a catalogue, such as "Her", and an id. The catalogue
// determines the table that must have a row with this id, such as the table hero.
void checkEntries(Packing& packing, const TsvTables& tables) {
  static const std::map<std::string, std::string> kCatalogues = {{"Ite", "Item"}, {"Fra", "Fragment"}, {"Her", "hero"},
      {"Equ", "Equipment"}, {"Uni", "unit"}, {"Spo", "Spoil"}, {"Tit", "title_icon"}, {"Pst", "UserPreciousStone"},
      {"Arm", "UserArmor"}, {"Tok", "token"}, {"Res", "token"}, {"Gem", "token"}, {"Pnt", "token"}, {"Exp", "token"},
      {"Exp_City", "token"}, {"Exp_Vip", "token"}, {"Elixir", "token"}, {"Gold", "token"}};
  const TsvTable& req = *tables.at("req");
  const RowFaultReporter fault{packing, req};
  for (const auto& row : req.rows()) {
    const int count = std::atoi(req.cell(row, "ResTypeNum").c_str());
    for (int i = 1; i <= 20; ++i) {
      const std::string& catalogue = req.cell(row, fmt::format("ResCatalog{}", i));
      const std::string& id = req.cell(row, fmt::format("ResType{}", i));
      if (i > count) {
        if (!catalogue.empty()) fault(row, "has an entry {}, but its ResTypeNum is {}", i, count);
        continue;
      }
      if (const std::string& amount = req.cell(row, fmt::format("ResNum{}", i)); amount.starts_with('-'))
        fault(row, "entry {} has the amount {}, but no amount can be below 0", i, amount);
      const auto table = kCatalogues.find(catalogue);
      if (table == kCatalogues.end())
        fault(row, "entry {} has the catalogue '{}', which doesn't exist", i, catalogue);
      else if (!tables.at(table->second)->row(id))
        fault(row, "entry {} is '{}', which is no row of {}", i, id, table->second);
    }
  }
}

// Remembers an asset that the table names. Packing checks later that it exists.
void noteAsset(
    Packing& packing, const TsvTable& table, const TsvTable::Row& row, const std::string& column, const char* kind) {
  const std::string& name = table.cell(row, column);
  if (!isNone(name))
    packing.named.try_emplace(
        fmt::format("{}/{}", kind, name), fmt::format("{}: {} '{}': {} is '{}'", table.placeOf(row, column),
                                              table.schema().name, row.cells[0], column, name));
}

void checkFragments(Packing& packing, const TsvTables& tables) {
  // The things that can be made of a type of fragments: their table, the column with their ids, and their icon set.
  struct FragmentProductTable {
    const char *table, *column, *icons;
  };
  static const std::map<std::string, FragmentProductTable> kTargets = {{"1", {"hero", "ListID", "HeroIcon"}},
      {"2", {"unit", "ClientName", "SoldierIcon"}}, {"3", {"Equipment", "ListID", "EquipmentIcon"}},
      {"4", {"Item", "ListID", "ItemIcon"}}, {"5", {"UserArmor", "ListID", "UserArmor"}}};
  const TsvTable& fragments = *tables.at("Fragment");
  const RowFaultReporter fault{packing, fragments};
  for (const auto& row : fragments.rows()) {
    const std::string& type = fragments.cell(row, "FragmentType");
    const std::string& id = fragments.cell(row, "TargetID");
    const auto found = kTargets.find(type);
    if (found == kTargets.end()) {
      fault(row, "there is no FragmentType '{}'", type);
      continue;
    }
    const FragmentProductTable& target = found->second;
    if (!isNone(id) && !tables.at(target.table)->holds(target.column, id))
      fault(row, "TargetID is '{}', which is no {} of {}", id, target.column, target.table);
    noteAsset(packing, fragments, row, "Icon", target.icons);
  }
}

// Checks the tables that have a row for each level: no level may be missing.
void checkLevels(Packing& packing, const TsvTables& tables) {
  static const std::map<std::string, int> kFirstLevels = {
      {"exp_levels", 1}, {"hero_levels", 1}, {"townhall_levels", 1}, {"Feat_level", 1}, {"vip_levels", 0}};
  for (const auto& [name, first] : kFirstLevels) {
    int level = first;
    for (const auto& row : tables.at(name)->rows())
      if (row.cells[0] != std::to_string(level++)) {
        RowFaultReporter{packing, *tables.at(name)}(row, "the level in this row must be {}", level - 1);
        break;
      }
  }
}

// Ids that the game builds from the columns of a row. The table `target` must have rows with these ids. In `pattern`,
// {Name} stands for the value of the column Name. {1..5} stands for each number from 1 to 5, and {1..Name} for each
// number from 1 to the value of the column.
struct ComposedIdCheck {
  const char* table;
  const char* pattern;
  const char* target;
  const char* column = "ListID";  // column of the table `target` in which the ids must exist
};

constexpr ComposedIdCheck kComposedIdChecks[] = {
    {"hero", "{NormalSkills}1", "SkillBasic"},
    {"hero", "{ActiveSkills}{1..6}", "SkillBasic"},
    {"hero", "{PassiveSkills}{1..6}", "SkillBasic"},
    {"hero", "{ExtraSkills}1", "SkillBasic"},
    {"hero", "{Quality}{1..5}", "HeroTupo"},
    {"hero", "HeroAwaken_{AwakenTypeNum}_{1..AwakenMaxLevel}", "HeroAwaken"},
    {"hero", "FosterStair_{FosterTypeNum}_{1..FosterStairMax}", "FosterStair"},
    {"hero", "FosterSlot_{FosterTypeNum}_{1..FosterStairMax}_{1..5}", "FosterSlot"},
    {"unit", "{ClientName}{1..Level}", "unit"},
    {"MonsterBuild", "{BuildingCodenameClient}{1..Level}", "buildings"},
    {"hero", "{ListID}", "Sound", "TID"},
    {"buildings", "{BuildingCodenameClient}", "Sound", "TID"},
    {"buildings", "{TID}", "BuildUIButton"},
    {"Spell", "{ClientCodename}", "Sound", "TID"},
    {"buildings", "{ChangeTo1}{Level}", "buildings"},
    {"buildings", "{ChangeTo2}{Level}", "buildings"},
    {"buildings", "{ChangeTo3}{Level}", "buildings"},
    {"PVE_Challenge_Mission", "req_win_{ListID}", "req"},
    {"Spoil", "req_{ListID}", "req"},
};

std::vector<std::string> composedIds(const TsvTable& table, const TsvTable::Row& row, const std::string& pattern) {
  const size_t open = pattern.find('{');
  if (open == std::string::npos) return {pattern};
  const size_t close = pattern.find('}', open);
  std::string name = pattern.substr(open + 1, close - open - 1);
  const auto value = [&](const std::string& what) {
    return table.schema().column(what) ? table.cell(row, what) : what;
  };
  std::vector<std::string> values;
  if (name.starts_with("1.."))
    for (int i = 1, last = std::atoi(value(name.substr(3)).c_str()); i <= last; ++i)
      values.push_back(std::to_string(i));
  else if (const std::string& held = value(name); !isNone(held))
    values.push_back(held);
  std::vector<std::string> ids;
  for (const std::string& each : values)
    for (std::string& rest : composedIds(table, row, pattern.substr(close + 1)))
      ids.push_back(pattern.substr(0, open) + each + rest);
  return ids;
}

void checkComposedIds(Packing& packing, const TsvTables& tables) {
  for (const ComposedIdCheck& formed : kComposedIdChecks) {
    const TsvTable& table = *tables.at(formed.table);
    for (const auto& row : table.rows())
      for (const std::string& id : composedIds(table, row, formed.pattern))
        if (!tables.at(formed.target)->holds(formed.column, id))
          RowFaultReporter{packing, table}(row, "{} has no row '{}'{}", formed.target, id,
              formed.column == std::string_view("ListID") ? "" : fmt::format(" in the column {}", formed.column));
  }
}

// Each stage of the campaign needs rewards for a victory, and an object with its name in both templates of the world
// map. Each mission needs rewards for its chests.
void checkCampaign(Packing& packing, const TsvTables& tables) {
  std::map<std::string, std::string> templates;
  for (const char* const file :
      {"resources/World/Places.template.json", "GameAssets/GameUI/Panel_WorldMap.template.json"})
    templates[file] = packing.read(file);
  const TsvTable& stages = *tables.at("Stage");
  const RowFaultReporter fault{packing, stages};
  std::set<std::string> missions;
  for (const auto& row : stages.rows()) {
    const std::string &id = row.cells[0], &mission = stages.cell(row, "Mission");
    if (mission.empty()) continue;
    std::vector<std::string> rewards = {"req_win_" + id};
    if (missions.insert(mission).second)
      for (const int stars : Ostra::rules::kChestStars) rewards.push_back(fmt::format("req_{}_{}", mission, stars));
    for (const std::string& reward : rewards)
      if (!tables.at("req")->row(reward)) fault(row, "req has no row '{}'", reward);
    for (const auto& [file, text] : templates)
      if (!text.empty() && text.find('"' + id + '"') == std::string::npos)
        fault(row, "{} has no object with this name", file);
  }
}

// Lists of weights from which the service draws at random. Without a positive weight it could never draw anything.
// `count`: the column with the number of weights that count; empty: all do.
struct DrawnWeights {
  const char *table, *weights, *count;
};
constexpr DrawnWeights kDrawnWeights[] = {{"Unit_draft", "UintWeight", ""}, {"Unit_speciality", "EffectWeight", "Num"},
    {"Equipment_speciality", "EffectWeight", "Num"}};

void checkWeights(Packing& packing, const TsvTables& tables) {
  for (const DrawnWeights& drawn : kDrawnWeights) {
    const TsvTable& table = *tables.at(drawn.table);
    const auto family = std::ranges::find(table.schema().families, drawn.weights, &ColumnFamily::name);
    for (const auto& row : table.rows()) {
      const int all = static_cast<int>(family->columns.size());
      const int count = *drawn.count ? std::clamp(std::atoi(table.cell(row, drawn.count).c_str()), 0, all) : all;
      int64_t sum = 0;
      bool isNegative = false;
      for (int i = 0; i < count; ++i) {
        const int weight = std::atoi(table.cell(row, family->columns[static_cast<size_t>(i)]).c_str());
        isNegative |= weight < 0;
        sum += weight;
      }
      if (isNegative || sum == 0)
        RowFaultReporter{packing, table}(row, "{} must have a weight above 0, and none below 0", drawn.weights);
    }
  }
}

// Constants that must be at least 1, by the beginning of their name. Others can be 0, but not negative.
constexpr std::string_view kPositiveConstants[] = {
    "SPEED_UP_DIAMOND_DIVISOR_", "RESOURCE_DIAMOND_DIVISOR_", "LOOT_BATTLE_TIME", "ARENA_BATTLE_TIME"};

void checkConstants(Packing& packing, const TsvTables& tables) {
  const TsvTable& globals = *tables.at("globals");
  for (const auto& row : globals.rows()) {
    const bool isPositive = std::ranges::any_of(
        kPositiveConstants, [&](std::string_view start) { return row.cells[0].starts_with(start); });
    const int least = isPositive ? 1 : 0;
    if (std::atoi(globals.cell(row, "NumberValue").c_str()) < least)
      RowFaultReporter{packing, globals}(row, "NumberValue must be at least {}", least);
  }
}

// Each city of the expedition needs its own reward.
void checkExpedition(Packing& packing, const TsvTables& tables) {
  const TsvTable& globals = *tables.at("globals");
  const TsvTable::Row* const count = globals.row("EXPEDITION_CITIES");
  const int cities = count ? std::atoi(globals.cell(*count, "NumberValue").c_str()) : 0;
  for (int city = 1; city <= cities; ++city)
    if (const std::string reward = fmt::format("req_win_expedition_{}", city); !tables.at("req")->row(reward))
      RowFaultReporter{packing, globals}(*count, "req has no row '{}'", reward);
}

void checkBuildings(Packing& packing, const TsvTables& tables) {
  const TsvTable& buildings = *tables.at("buildings");
  const RowFaultReporter fault{packing, buildings};
  for (const auto& row : buildings.rows()) {
    const std::string& limit = buildings.cell(row, "NumType");
    if (!limit.empty() && !tables.at("townhall_levels")->schema().column(limit))
      fault(row, "NumType is '{}', which is no column of townhall_levels", limit);
    if (limit.empty() && !isNone(buildings.cell(row, "IsShop")))
      fault(row, "the shop offers it, but without a NumType no town hall allows it");
  }
}

// Columns with names of pictures, models and sounds. A * stands for any part of a column's name. If `kind` is no asset
// type, it is a set of icons.
struct AssetColumn {
  const char* table;
  const char* column;
  const char* kind;
};

constexpr AssetColumn kAssetColumns[] = {
    {"buildings", "Model", "BuildModel"},
    {"buildings", "HudIcon", "BuildingIcon"},
    {"BuildingsModelMapping", "MappingModel", "BuildModel"},
    {"BuildUIButton", "ButtonIcon*", "BuildOperatButton"},
    {"Career", "*Icon", "Career"},
    {"ClanBuild", "Model", "BuildModel"},
    {"ClanBuild", "HudIcon", "BuildingIcon"},
    {"decorates", "Model", "BuildModel"},
    {"decorates", "HudIcon", "BuildingIcon"},
    {"Equipment", "Icon", "EquipmentIcon"},
    {"Equipment", "Icon_List", "EquipmentList"},
    {"Equipment", "Pic", "EquipmentPic"},
    {"Feat_talent", "Icon", "FeatTalentIcon"},
    {"FosterSlot", "Icon", "HeroFosterIcon"},
    {"head_icon", "Icon", "HeadIcon"},
    {"hero", "Model", "HeroModel"},
    {"hero", "Pic", "HeroPic"},
    {"hero", "Icon", "HeroIcon"},
    {"hero", "Icon_List", "HeroList"},
    {"hero_fate", "Icon", "HeroFateIcon"},
    {"HeroAwaken", "Icon", "HeroAwakeInfo"},
    {"Item", "Icon", "ItemIcon"},
    {"item_buff", "LoopEffectsName", "ParticleForBattle/Building"},
    {"Mastery", "Icon", "Mastery"},
    {"MonsterBuild", "Model", "BuildModel"},
    {"MonsterBuild", "HudIcon", "BuildingIcon"},
    {"obstacles", "Model", "BuildModel"},
    {"pay", "Icon", "RmbShop"},
    {"Quality", "Effect_UI_*", "ParticleForUI"},
    {"Quality", "frame_item", "Quality"},
    {"Quality", "heroquality_*", "Quality"},
    {"Quality", "ItemBox*", "Quality"},
    {"Quality", "List_*", "Quality"},
    {"Random_task", "Icon", "TaskIcon"},
    {"SkillBasic", "Icon", "SkillTexture"},
    {"SkillBasic", "SpellSecondHintEffect", "ParticleForBattle"},
    {"Sound", "*Sound", "Sound"},
    {"Sound", "*Voice", "Voice"},
    {"Spell", "Icon", "SpellIcon"},
    {"Spoil", "Icon", "SpellIcon"},
    {"title_icon", "HeadIcon*", "TitleIcon"},
    {"title_icon", "UIEffect", "ParticleForUI"},
    {"token", "TokenIcon", "TokenIcon"},
    {"unit", "Model", "UnitModel"},
    {"unit", "Icon", "SoldierIcon"},
    {"unit", "Icon_List", "SoldierList"},
    {"Unit_draft", "Icon*", "UnitDraftIcon"},
    {"UserArmor", "*Icon", "UserArmor"},
    {"UserPreciousStone", "Icon", "Stone"},
    {"UserShenqi", "ShowModelHigh", "ParticleForBattle"},
    {"vip_levels", "IconVIP", "VipLevelIcon"},
    {"vip_levels", "IconEnter*", "VipEnter"},
};

bool fits(std::string_view name, std::string_view pattern) {
  const size_t star = pattern.find('*');
  if (star == std::string_view::npos) return name == pattern;
  return name.size() + 1 >= pattern.size() && name.starts_with(pattern.substr(0, star)) &&
         name.ends_with(pattern.substr(star + 1));
}

// Copies each row of the table `pay` for every edition of the game. The ids for the first edition have no suffix.
void sellInEachEdition(const TsvTables& tables) {
  TsvTable& pay = *tables.at("pay");
  const std::vector<TsvTable::Row> sold = pay.rows(), editions = tables.at("channel_config")->rows();
  for (const TsvTable::Row& edition : editions)
    for (const TsvTable::Row& row : sold) {
      const bool isFirst = &edition == &editions.front();
      const std::string id = isFirst ? row.cells[0] : row.cells[0] + "_" + edition.cells[0];
      if (!isFirst) pay.copy(row, id);
      pay.set(*pay.row(id), "ChannelID", edition.cells[0]);
    }
}

// Returns the number that a text refers to, such as "Item.Ite_sneak_1.SneakAttackSuccessRate"; none: there is no such
// cell, or it has no number. In a cell with several values, such as "req_heal_1;0.2", the number is the last one.
std::optional<double> numberAt(const TsvTables& tables, const std::smatch& reference) {
  const auto table = tables.find(reference[1]);
  if (table == tables.end() || !table->second->schema().column(reference.str(3))) return {};
  const TsvTable::Row* const row = table->second->row(reference[2]);
  if (!row) return {};
  const std::string& cell = table->second->cell(*row, reference.str(3));
  const char* const begin = cell.c_str() + (cell.rfind(';') + 1);  // without a semicolon, the sum is 0
  char* end = nullptr;
  const double number = std::strtod(begin, &end);
  return end == begin ? std::nullopt : std::optional(number);
}

// Replaces references by the numbers of other tables, so that a text can't contradict the rules.
void insertNumbers(Packing& packing, const TsvTables& tables) {
  static const std::regex kReference(R"(\{(\w+)\.(\w+)\.(\w+)(%?)\})");
  for (const char* const name : {"Language", "LanguageFirst"}) {
    TsvTable& texts = *tables.at(name);
    for (const TsvTable::Row& row : texts.rows())
      for (const Column& language : texts.schema().columns) {
        std::string text = texts.cell(row, language.name);
        for (std::smatch reference; std::regex_search(text, reference, kReference);) {
          const std::optional<double> number = numberAt(tables, reference);
          if (!number) RowFaultReporter{packing, texts}(row, "no table has the number {}", reference.str());
          const double factor = reference.length(4) > 0 ? 100 : 1;
          const std::string shown = fmt::format("{:.10g}{}", number.value_or(0) * factor, reference.str(4));
          text.replace(static_cast<size_t>(reference.position()), static_cast<size_t>(reference.length()), shown);
        }
        if (text != texts.cell(row, language.name)) texts.set(row, language.name, text);
      }
  }
}

// If a text has a wrong placeholder, such as {O} instead of {0}, the client shows nothing.
void checkPlaceholders(Packing& packing, const TsvTables& tables) {
  const Ostra::ValueList arguments(10, 0);
  for (const char* const name : {"Language", "LanguageFirst"}) {
    const TsvTable& texts = *tables.at(name);
    for (const TsvTable::Row& row : texts.rows())
      for (const Column& language : texts.schema().columns) try {
          Ostra::formatText(texts.cell(row, language.name), arguments);
        } catch (const std::exception& error) {
          RowFaultReporter{packing, texts}(row, "{}", error.what());
        }
  }
}

void noteAssets(Packing& packing, const TsvTables& tables) {
  for (const AssetColumn& asset : kAssetColumns) {
    const TsvTable& table = *tables.at(asset.table);
    for (const Column& column : table.schema().columns)
      if (fits(column.name, asset.column))
        for (const auto& row : table.rows()) noteAsset(packing, table, row, column.name, asset.kind);
  }
}

void checkTables(Packing& packing, const TsvTables& tables) {
  for (const auto& [name, table] : tables) {
    checkReferences(packing, tables, *table);
    checkNeeded(packing, *table);
  }
  checkEntries(packing, tables);
  checkFragments(packing, tables);
  checkLevels(packing, tables);
  checkComposedIds(packing, tables);
  checkCampaign(packing, tables);
  checkWeights(packing, tables);
  checkConstants(packing, tables);
  checkExpedition(packing, tables);
  checkBuildings(packing, tables);
  checkPlaceholders(packing, tables);
}

}  // namespace

void Packing::take(const TsvTable& table) {
  files["GameAssets/ExcelData/" + table.schema().name + ".bytes"] = table.packed();
}

void packTables(Packing& packing) {
  const auto folder = packing.content / "tables";
  TsvTables& tables = packing.tables;
  const std::vector<Table> schema = readSchema(folder / "schema.txt");
  if (hashOf(schema) != Ostra::schemaHash())
    throw Ostra::Error("schema.txt has changed since this program was built. Build it again: tools/build debug pack");
  for (const Table& table : schema) tables[table.name] = std::make_shared<TsvTable>(table);
  const size_t earlierFaults = packing.faults.size();
  for (const auto& file : textFiles(folder)) {
    const std::string name = file.filename().string();
    const auto table = tables.find(name.substr(0, name.find('.')));
    if (table != tables.end())
      table->second->read(packing, file.string(), Ostra::readFile(file).value_or(""));
    else
      packing.fault(fmt::format("{}: schema.txt has no such table", file.string()));
  }
  sellInEachEdition(tables);
  if (packing.faults.size() == earlierFaults) {  // otherwise missing rows and columns could cause hundreds of faults
    insertNumbers(packing, tables);
    checkTables(packing, tables);
    noteAssets(packing, tables);
  }
  for (const auto& [name, table] : tables) packing.take(*table);
}
