#include "objects/Scenes.h"

#include "objects/Objects.h"
#include "objects/Template.h"
#include "resources/Resources.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

Scenes::Scenes() { World::current().at(Stage::End) += Callback<>(this, &Scenes::advance); }

std::shared_ptr<const SceneLoad> Scenes::load(const std::string& name) {
  auto load = std::make_shared<SceneLoad>();
  load->name = name;
  loading_.push_back(load);
  return load;
}

// One step per frame: the first reads the file, the second switches the scene.
void Scenes::advance() {
  if (loading_.empty()) return;
  const auto load = loading_.front();
  const auto scene = loadResource<Template>("Scenes/" + load->name);
  if (load->progress == 0) {
    load->progress = 0.9f;
    return;
  }
  loading_.erase(loading_.begin());
  Objects& objects = World::current().objects();
  objects.endScene();
  lightmaps.clear();
  active_ = load->name;
  if (scene) instantiate(*scene);  // if the template can't be loaded, that was logged and the scene is empty
  load->progress = 1;
  load->done = true;
  loaded(active_);
}

}  // namespace Ostra
