// content/models.tsv -> GameAssets/<Model>.template.json
//
//   BuildModel/build_Tower_*    Town/Tower#*    1.7 1.7
//
// A model is a mesh with a soft shadow. A * stands for the numbers of the four variants of a building. The columns
// behind the mesh are:
//   Width, Depth     size of the footprint
//   Smoke            position at which smoke rises
//   Gun              mesh of a turning gun
//   Light            heights of the light spots in front of the building at night, one number for each spot
//   Barrel, Pivot    mesh of the gun's barrel; y and z of its pivot
//   Tilt             how the barrel tilts: see PaoTaAutoRotate
//   Guard            template of a guard, its z, and its height for each variant

#include <algorithm>
#include <sstream>

#include "Packing.h"
#include "values/Error.h"
#include "values/Json.h"

namespace {

constexpr int kVariants = 4;
constexpr double kShadow = 1.5;  // size of the shadow, as a multiple of the footprint
constexpr double kRound = 1.5;   // models below this width have a round shadow
// The size of the lamplight as a multiple of the model's width, and its smallest size in cells.
constexpr double kLight = 1.5, kLeastLight = 2;

using Ostra::Json, Ostra::JsonArray, Ostra::JsonObject;

std::string withVariant(std::string text, int variant) {
  if (const size_t at = text.find('*'); at != std::string::npos) text.replace(at, 1, std::to_string(variant));
  return text;
}

JsonArray numbers(const std::string& text) {
  JsonArray numbers;
  std::istringstream words(text);
  for (double number = 0; words >> number;) numbers.push_back(number);
  if (!words.eof()) throw Ostra::Error("'{}' must consist of numbers such as 2.5, with spaces between them", text);
  return numbers;
}

// Splits a text such as "horizon -15 25".
std::pair<std::string, JsonArray> wordAndNumbers(const std::string& text) {
  const size_t end = std::min(text.find(' '), text.size());
  return {text.substr(0, end), numbers(text.substr(end))};
}

JsonObject shown(const std::string& mesh, const char* material) {
  return {{"type", "MeshRenderer"}, {"mesh", mesh}, {"sharedMaterials", JsonArray{material}}};
}

JsonObject flat(const char* name, const char* material, JsonArray position, double width, double depth) {
  JsonObject square = shown("Town/Flat", material);
  square["castsShadow"] = false;
  return {{"name", name}, {"position", std::move(position)}, {"scale", JsonArray{width, 1, depth}},
      {"components", JsonArray{square}}};
}

struct Model {
  std::string name, mesh;
  double width = 0, depth = 0;
  JsonArray smoke;  // position at which smoke rises
  std::string gun;
  JsonArray light;  // heights of the light spots in front of the building, one number for each spot
  std::string barrel, aiming;
  JsonArray pivot, tilt;
  std::string guard;
  JsonArray posts;
};

JsonObject barrelOf(const Model& model, int variant) {
  const JsonObject shot{
      {"type", "Animation"}, {"clips", JsonArray{"Animations/GunFires"}}, {"playsWhenEnabled", false}};
  JsonObject tube = shown(withVariant(model.barrel, variant), "Materials/Town");
  tube["castsShadow"] = false;
  return {{"name", "Barrel"}, {"position", JsonArray{0, model.pivot.at(0), model.pivot.at(1)}},
      {"components", JsonArray{shot}}, {"children", JsonArray{{{"name", "Tube"}, {"components", JsonArray{tube}}}}}};
}

// The game puts the child "Build" into the centre of the footprint and turns it in the direction of its building.
// Meshes face -z, but the city's camera looks along x. Therefore the mesh is turned towards the camera.
std::string modelText(const Model& model, int variant) {
  const char* shadow = model.width < kRound ? "Materials/Underfoot" : "Materials/Contact";
  JsonArray children{flat("Contact", shadow, {0, 0.04, 0}, model.width * kShadow, model.depth * kShadow)};
  const double light = std::max(model.width * kLight, kLeastLight);
  for (const Json& height : model.light)
    children.push_back(flat("Lamplight", "Materials/Pool", {0, height, -model.depth * 0.45}, light, light));
  if (!model.smoke.empty()) children.push_back(JsonObject{{"template", "Effects/Smoke"}, {"position", model.smoke}});
  if (!model.gun.empty()) {
    JsonObject turning = shown(withVariant(model.gun, variant), "Materials/Town");
    turning["castsShadow"] = false;  // a turning gun would force an update of all shadows
    children.push_back(JsonObject{
        {"name", "Gun"}, {"components", JsonArray{turning}}, {"children", JsonArray{barrelOf(model, variant)}}});
  }
  if (!model.guard.empty())
    children.push_back(JsonObject{{"name", "Guard"}, {"template", model.guard},
        {"position", JsonArray{0, model.posts.at(static_cast<size_t>(variant)), model.posts.at(0)}},
        {"angles", JsonArray{0, 180, 0}}});
  const JsonObject body{{"name", "Body"}, {"angles", JsonArray{0, 90, 0}},
      {"components", JsonArray{shown(withVariant(model.mesh, variant), "Materials/Town")}}, {"children", children}};
  JsonObject build{{"name", "Build"}, {"children", JsonArray{body}}};
  if (!model.gun.empty())
    build["components"] = JsonArray{
        JsonObject{{"type", "PaoTaAutoRotate"}, {"RotatePaoTa", "Build/Body/Gun"}, {"Barrel", "Build/Body/Gun/Barrel"},
            {"rotateType", model.aiming}, {"upRoate", model.tilt.at(0)}, {"downRoate", model.tilt.at(1)}}};
  const std::string name = withVariant(model.name, variant);
  const JsonObject together{
      {"type", "BuildModelInfoScript"}, {"Bodys", JsonArray{"Build/Body"}}, {"YinYing", "Build/Body/Contact"}};
  return Ostra::writeJson(JsonObject{
      {"name", name.substr(name.rfind('/') + 1)}, {"components", JsonArray{together}}, {"children", JsonArray{build}}});
}

// Reads a row. Cells are separated by tabs; empty cells at the end can be left out.
Model readModel(const std::string& row) {
  std::vector<std::string> cells;
  std::istringstream parts(row);
  for (std::string cell; std::getline(parts, cell, '\t');) cells.push_back(cell);
  cells.resize(11);
  const JsonArray width = numbers(cells[2]), depth = numbers(cells[3]);
  if (cells[1].empty() || width.size() != 1 || depth.size() != 1)
    throw Ostra::Error("A row of models.tsv must begin with a model, its mesh, width and depth: '{}'", row);
  const auto [aiming, tilt] = wordAndNumbers(cells[9]);
  const auto [guard, posts] = wordAndNumbers(cells[10]);
  const bool hasBarrel = !cells[7].empty() && numbers(cells[8]).size() == 2 && tilt.size() == 2;
  if (hasBarrel == cells[5].empty())
    throw Ostra::Error("A row of models.tsv with a gun needs values for Barrel, Pivot and Tilt");
  if (!guard.empty() && posts.size() != 1 + kVariants)
    throw Ostra::Error("The guard '{}' needs its z position, and a height for each variant of the building", guard);
  return {cells[0], cells[1], width[0].as_double(), depth[0].as_double(), numbers(cells[4]), cells[5],
      numbers(cells[6]), cells[7], aiming, numbers(cells[8]), tilt, guard, posts};
}

}  // namespace

void packModels(Packing& packing) {
  std::istringstream rows(packing.read("models.tsv"));
  std::string row;
  std::getline(rows, row);  // the header
  for (int line = 2; std::getline(rows, row); ++line) {
    Model model;
    try {
      model = readModel(row);
    } catch (const std::exception& error) {
      packing.fault(fmt::format("models.tsv, line {}: {}", line, error.what()));
      continue;
    }
    const int variants = model.name.find('*') == std::string::npos ? 1 : kVariants;
    for (int variant = 1; variant <= variants; ++variant)
      packing.files["GameAssets/" + withVariant(model.name, variant) + ".template.json"] = modelText(model, variant);
  }
}
