// content/maps/NAME.txt -> GameAssets/JsonData/NAME.json, the cells that the game reads
//                       -> resources/Maps/NAME.shapes.json, the same ground as a model
//
// A line for each x, from the gate to the back of the city, with a letter for each y:
//
//   .  the lowest ground    3  6  the terraces    1 2  4 5  stairs up to them, two cells long    #  blocked, outside
//   H  a high wall    p  the lowest ground, marked for the deployment of troops

#include <ranges>
#include <sstream>

#include "Packing.h"
#include "rules/Stairs.h"
#include "values/Error.h"
#include "values/Json.h"
#include "world/Files.h"

namespace {

using Ostra::Error, Ostra::JsonArray, Ostra::JsonObject;

struct GroundKind {
  char letter;
  int type;      // MapGridType in the game's files
  int altitude;  // height of the ground; each terrace is 3 higher than the one below
  const char* color = "";
};
constexpr GroundKind kGroundKinds[] = {
    {'.', 0, 0},
    {'3', 0, 3, "Terrace"},
    {'6', 0, 6, "Meadow"},
    {'1', 1, 1},
    {'2', 1, 2},
    {'4', 1, 4},
    {'5', 1, 5},
    {'#', -1, 0},
    {'H', 2, 0},
    {'p', -3, 0},
};

const GroundKind& groundOf(char letter) {
  for (const GroundKind& ground : kGroundKinds)
    if (ground.letter == letter) return ground;
  throw Error("unknown letter '{}'. Use one of {}", letter,
      fmt::join(kGroundKinds | std::views::transform(&GroundKind::letter), " "));
}

std::vector<std::string> readMap(const std::filesystem::path& file) {
  std::istringstream text(Ostra::readFile(file).value_or(""));
  std::vector<std::string> rows;
  for (std::string row; std::getline(text, row);) {
    if (row.ends_with('\r')) row.pop_back();  // the end of a line in a file from Windows
    rows.push_back(row);
  }
  for (const std::string& row : rows)
    if (row.size() != rows.front().size())
      throw Error(
          "line {} has {} letters, but the first line has {}", &row - rows.data() + 1, row.size(), rows.front().size());
  if (rows.empty()) throw Error("the map file is empty");
  return rows;
}

// Returns the name of the map to which a grid of cells belongs. For example, the grid "pve_Map2" belongs to "Map2".
std::string mapOf(const std::string& grid) {
  constexpr std::string_view kStage = "pve_";
  return grid.starts_with(kStage) ? grid.substr(kStage.size()) : "Map1";
}

std::string gridText(const std::string& name, const std::vector<std::string>& rows) {
  JsonArray cells;
  for (const std::string& row : rows)
    for (const char letter : row) {
      const GroundKind& ground = groundOf(letter);
      cells.push_back(JsonObject{{"MapGridType", ground.type}, {"MapGridAltitude", ground.altitude}});
    }
  return Ostra::writeJson(JsonObject{{"MapName", mapOf(name)}, {"Width", rows.front().size()}, {"Height", rows.size()},
      {"MapGrids", std::move(cells)}});
}

struct Area {  // a rectangle of the map, in cells
  size_t x, y, width, depth;

  JsonObject block(double from, double length, double bottom, double height, double edge, const char* color) const {
    return {{"position", JsonArray{static_cast<double>(x) + from + length / 2, bottom,
                             static_cast<double>(y) + static_cast<double>(depth) / 2}},
        {"size", JsonArray{length + 2 * edge, height, static_cast<double>(depth) + 2 * edge}}, {"color", color}};
  }
};

JsonObject with(JsonObject shape, const char* pattern) {
  shape["pattern"] = pattern;
  return shape;
}

// Adds a brick wall with a stone rim, and the ground on top.
void addTerrace(JsonArray& shapes, const Area& area, const GroundKind& ground) {
  constexpr double kRim = 0.12, kEdge = 0.08;
  const double width = static_cast<double>(area.width), height = ground.altitude;
  shapes.push_back(with(area.block(0, width, 0, height - kRim, 0, "Brick"), "Bricks"));
  shapes.push_back(area.block(0, width, height - kRim, kRim - 0.01, kEdge, "Stone"));
  shapes.push_back(area.block(0, width, height - kRim, kRim, -2 * kEdge, ground.color));
}

// Adds the lower or the upper half of a stair. A stair is two cells long, and each cell rises by half of the height
// between two terraces.
void addStair(JsonArray& shapes, const Area& area, const GroundKind& ground) {
  using namespace Ostra::rules;
  const int32_t below = ground.altitude / kTerrace * kTerrace;
  for (int32_t step = 0; step < kStepsOfACell; ++step)
    shapes.push_back(area.block(static_cast<double>(step) / kStepsOfACell, 1.0 / kStepsOfACell, below,
        stairStep(ground.altitude, step) - static_cast<float>(below), 0, step % 2 ? "Stone" : "Paving"));
}

// Joins neighbouring cells with the same letter into rectangles. `holds` returns a letter for each kind of ground, or 0
// to leave its cells out.
template <class Holds>
std::vector<std::pair<Area, GroundKind>> areas(std::vector<std::string> rows, Holds holds) {
  constexpr char kDone = ' ';
  std::vector<std::pair<Area, GroundKind>> found;
  for (std::string& row : rows)
    for (char& letter : row)
      if (const char kind = holds(groundOf(letter)); kind != letter) letter = kind ? kind : kDone;
  for (size_t x = 0; x < rows.size(); ++x)
    for (size_t y = 0; y < rows[x].size(); ++y) {
      const char letter = rows[x][y];
      if (letter == kDone) continue;
      Area area{x, y, 1, 1};
      while (y + area.depth < rows[x].size() && rows[x][y + area.depth] == letter) ++area.depth;
      const std::string strip(area.depth, letter);
      while (x + area.width < rows.size() && rows[x + area.width].compare(y, area.depth, strip) == 0) ++area.width;
      for (size_t row = x; row < x + area.width; ++row) rows[row].replace(y, area.depth, area.depth, kDone);
      found.emplace_back(area, groundOf(letter));
    }
  return found;
}

// Returns the model of the ground: the terraces and their stairs. The lowest ground isn't part of the model.
std::string shapesText(const std::vector<std::string>& rows) {
  JsonArray shapes;
  for (const char terrace : {'3', '6'})
    for (const auto& [area, ground] : areas(rows,
             [&](const GroundKind& each) { return each.altitude >= groundOf(terrace).altitude ? terrace : '\0'; }))
      addTerrace(shapes, area, ground);
  for (const auto& [area, ground] :
      areas(rows, [](const GroundKind& each) { return each.type == 1 ? each.letter : '\0'; }))
    addStair(shapes, area, ground);
  return Ostra::writeJson(shapes);
}

}  // namespace

void packMaps(Packing& packing) {
  for (const auto& entry : std::filesystem::directory_iterator(packing.content / "maps")) {
    const std::string name = entry.path().stem().string();
    try {
      const std::vector<std::string> rows = readMap(entry.path());
      packing.files["GameAssets/JsonData/" + name + ".json"] = gridText(name, rows);
      packing.files["resources/Maps/" + name + ".shapes.json"] = shapesText(rows);
    } catch (const std::exception& error) {
      packing.fault(fmt::format("maps/{}: {}", entry.path().filename().string(), error.what()));
    }
  }
}
