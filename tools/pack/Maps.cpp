// content/maps/NAME.txt -> GameAssets/JsonData/NAME.json, the cells that the game reads
//                       -> resources/Maps/NAME.shapes.json, the same ground as a model
//
// A line for each x, from the gate to the back of the city, in it a letter for each y:
//
//   .  the lowest ground    3  6  the terraces    /  a stair up to 3    %  one from 3 up to 6    #  blocked
//   H  a high wall    p  where troops are dropped

#include <sstream>

#include "Packing.h"
#include "values/Error.h"
#include "values/Json.h"
#include "world/Files.h"

namespace {

using Ostra::Error, Ostra::JsonArray, Ostra::JsonObject;

struct Ground {
  char letter;
  int type;      // MapGridType of the game's files
  int altitude;  // 0 to 10
  const char* color;
  const char* pattern;
};
constexpr Ground kGrounds[] = {
    {'.', 0, 0, "Yard", nullptr},
    {'3', 0, 3, "Earth", nullptr},
    {'6', 0, 6, "Paving", "Slabs"},
    {'/', 1, 2, "Stone", "Slabs"},
    {'%', 1, 5, "Stone", "Slabs"},
    {'#', -1, 0, "Grass", nullptr},
    {'H', 2, 0, "Stone", nullptr},
    {'p', -3, 0, "Yard", nullptr},
};

const Ground& groundOf(char letter) {
  for (const Ground& ground : kGrounds)
    if (ground.letter == letter) return ground;
  throw Error("'{}' stands for no ground", letter);
}

std::vector<std::string> readMap(const std::filesystem::path& file) {
  std::istringstream text(Ostra::readFile(file).value_or(""));
  std::vector<std::string> rows;
  for (std::string row; std::getline(text, row);) rows.push_back(row);
  for (const std::string& row : rows)
    if (row.size() != rows.front().size()) throw Error("line {} is not as long as the first", &row - rows.data() + 1);
  if (rows.empty()) throw Error("it is empty");
  return rows;
}

std::string gridText(const std::string& name, const std::vector<std::string>& rows) {
  JsonArray cells;
  for (const std::string& row : rows)
    for (const char letter : row) {
      const Ground& ground = groundOf(letter);
      cells.push_back(JsonObject{{"MapGridType", ground.type}, {"MapGridAltitude", ground.altitude}});
    }
  return Ostra::writeJson(JsonObject{
      {"MapName", name}, {"Width", rows.front().size()}, {"Height", rows.size()}, {"MapGrids", std::move(cells)}});
}

// One block for each rectangle of the same ground, as large as it gets. The lowest lies flush with the land around.
std::string shapesText(std::vector<std::string> rows) {
  constexpr char kDone = ' ';
  JsonArray shapes;
  for (size_t x = 0; x < rows.size(); ++x)
    for (size_t y = 0; y < rows[x].size(); ++y) {
      const char letter = rows[x][y];
      if (letter == kDone) continue;
      const Ground& ground = groundOf(letter);
      size_t depth = 1, width = 1;
      while (y + depth < rows[x].size() && rows[x][y + depth] == letter) ++depth;
      const std::string strip(depth, letter);
      while (x + width < rows.size() && rows[x + width].compare(y, depth, strip) == 0) ++width;
      for (size_t row = x; row < x + width; ++row) rows[row].replace(y, depth, depth, kDone);
      if (ground.altitude == 0) continue;  // the land itself
      JsonObject shape{{"position", JsonArray{static_cast<double>(x) + static_cast<double>(width) / 2, 0,
                                       static_cast<double>(y) + static_cast<double>(depth) / 2}},
          {"size", JsonArray{width, ground.altitude, depth}}, {"color", ground.color}};
      if (ground.pattern) shape["pattern"] = ground.pattern;
      shapes.push_back(std::move(shape));
    }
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
