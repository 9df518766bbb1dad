// content/models.tsv -> GameAssets/<Model>.template.json
//
//   BuildModel/build_Tower_*    Town/Tower#*    1.7 1.7
//
// A model is a mesh with the soft shadow of its footprint; a * stands for each of the four looks of a building. Three
// more numbers say where smoke rises from it, and one more mesh is the gun that turns on it.

#include <sstream>

#include "Packing.h"
#include "values/Json.h"
#include "world/Files.h"

namespace {

constexpr int kLooks = 4;
constexpr double kShadow = 1.36;  // of the footprint

using Ostra::Json, Ostra::JsonArray, Ostra::JsonObject;

std::string withLook(std::string text, int look) {
  if (const size_t at = text.find('*'); at != std::string::npos) text.replace(at, 1, std::to_string(look));
  return text;
}

JsonObject shown(const std::string& mesh, const char* material) {
  return {{"type", "MeshRenderer"}, {"mesh", mesh}, {"sharedMaterials", JsonArray{material}}};
}

// The game puts the child "Build" into the middle of the footprint, and turns it as its building faces. Meshes look
// along -z, the city's camera along x: the mesh is turned towards it.
std::string modelText(const std::string& name, const std::string& mesh, double width, double depth,
    const JsonArray& smoke, const std::string& gun) {
  JsonObject shadow = shown("Town/Flat", "Materials/Contact");
  shadow["castsShadow"] = false;
  const JsonObject contact{{"name", "Contact"}, {"position", JsonArray{0, 0.01, 0}},
      {"scale", JsonArray{width * kShadow, 1, depth * kShadow}}, {"components", JsonArray{shadow}}};
  JsonArray children{contact};
  if (!smoke.empty()) children.push_back(JsonObject{{"template", "Effects/Smoke"}, {"position", smoke}});
  if (!gun.empty()) {
    JsonObject turning = shown(gun, "Materials/Town");
    turning["castsShadow"] = false;  // it would have all shadows drawn anew
    children.push_back(JsonObject{{"name", "Gun"}, {"components", JsonArray{turning}}});
  }
  const JsonObject body{{"name", "Body"}, {"angles", JsonArray{0, 90, 0}},
      {"components", JsonArray{shown(mesh, "Materials/Town")}}, {"children", children}};
  JsonObject build{{"name", "Build"}, {"children", JsonArray{body}}};
  if (!gun.empty())
    build["components"] = JsonArray{JsonObject{{"type", "PaoTaAutoRotate"}, {"RotatePaoTa", "Build/Body/Gun"}}};
  const JsonObject together{
      {"type", "BuildModelInfoScript"}, {"Bodys", JsonArray{"Build/Body"}}, {"YinYing", "Build/Body/Contact"}};
  return Ostra::writeJson(
      JsonObject{{"name", name}, {"components", JsonArray{together}}, {"children", JsonArray{build}}});
}

}  // namespace

void packModels(Packing& packing) {
  std::istringstream rows(Ostra::readFile(packing.content / "models.tsv").value_or(""));
  std::string row;
  std::getline(rows, row);  // the names of the columns
  for (int line = 2; std::getline(rows, row); ++line) {
    std::istringstream cells(row);
    std::string model, mesh;
    double width = 0, depth = 0;
    if (!(cells >> model >> mesh >> width >> depth)) {
      packing.fault(fmt::format("models.tsv, line {}: '{}' is no model, mesh, width and depth", line, row));
      continue;
    }
    JsonArray smoke;
    for (double place = 0; cells >> place;) smoke.push_back(place);
    cells.clear();
    std::string gun;
    cells >> gun;
    const int looks = model.find('*') == std::string::npos ? 1 : kLooks;
    for (int look = 1; look <= looks; ++look) {
      const std::string name = withLook(model, look);
      packing.files["GameAssets/" + name + ".template.json"] =
          modelText(name.substr(name.rfind('/') + 1), withLook(mesh, look), width, depth, smoke, withLook(gun, look));
    }
  }
}
