#include <filesystem>

#include "Bench.h"
#include "camera/CameraTemplates.h"
#include "drawing/Mesh.h"
#include "drawing/Renderer.h"
#include "objects/Camera.h"
#include "objects/Template.h"
#include "resources/Resources.h"
#include "world/World.h"

namespace Ostra::bench {
namespace {

// Returns the number of triangles of a soldier with all its equipment. `pixel` is the length that a screen pixel covers
// at the soldier's distance. It decides the level of detail.
size_t trianglesOf(const Object& soldier, float pixel) {
  size_t indices = 0;
  for (const Ref<MeshRenderer>& part : soldier.componentsBelow<MeshRenderer>(Search::All))
    if (part->mesh)
      indices += part->mesh->shownAt(pixel / glm::length(vec3(part->transform().matrix()[1]))).indices.size();
  return indices / 3;
}

// Prints the highest number of triangles of a soldier, seen from the nearest and the farthest position of the camera.
const BenchmarkSuite kSoldiers("soldiers", [] {
  constexpr float kFieldOfView = 30;
  const World world;
  for (const char* const folder : {"content/resources", "content"})
    service<Resources>().add(std::make_shared<FolderSource>(folder));
  const Ref<Camera> camera = makeObject("Camera")->add<Camera>();
  camera->fieldOfView = kFieldOfView;
  service<ScreenSize>().height = 640;
  const auto limits = loadResource<Template>("CameraPrefab/CameraMoveLimitParam");
  const Ref<CameraMoveLimitParam> reach = limits->root().component<CameraMoveLimitParam>();

  size_t nearBy = 0, fromAfar = 0;
  for (const auto& file : std::filesystem::directory_iterator("content/GameAssets/UnitModel")) {
    const std::string name = file.path().filename().string();
    if (name.find("cunmin") != std::string::npos) continue;  // skips villagers
    const auto soldier = loadResource<Template>("GameAssets/UnitModel/" + name.substr(0, name.find('.')));
    nearBy = std::max(nearBy, trianglesOf(soldier->root(), camera->pixelSize(reach->CameraNear)));
    fromAfar = std::max(fromAfar, trianglesOf(soldier->root(), camera->pixelSize(reach->CameraFar)));
  }
  printResult("triangles_of_a_soldier_near_by", static_cast<double>(nearBy), "triangles", 300);
  printResult("triangles_of_a_soldier_from_afar", static_cast<double>(fromAfar), "triangles", 100);
});

}  // namespace
}  // namespace Ostra::bench
