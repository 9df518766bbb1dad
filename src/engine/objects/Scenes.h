#pragma once

#include <memory>
#include <string>
#include <vector>

#include "world/Event.h"

namespace Ostra {

class Texture;

// Progress of loading a scene.
struct SceneLoad {
  std::string name;
  float progress = 0;  // 0 to 1
  bool done = false;   // the new scene is active, the previous one is destroyed
};

// Loads and switches scenes. A scene is the template "Scenes/<name>" among the resources. One scene is active at a
// time.
class Scenes : public CallbackReceiver {
public:
  Scenes();

  // Loads the scene over the next frames. When it is ready, all objects are destroyed except those that are kept across
  // scenes, and then the new scene is created.
  std::shared_ptr<const SceneLoad> load(const std::string& name);
  const std::string& active() const { return active_; }

  Event<const std::string&> loaded;

  // The baked lightmaps of the active scene. A MeshRenderer refers to them by index.
  std::vector<std::shared_ptr<const Texture>> lightmaps;

private:
  void advance();

  std::string active_;
  std::vector<std::shared_ptr<SceneLoad>> loading_;
};

}  // namespace Ostra
