#pragma once

#include <memory>
#include <string>
#include <vector>

#include "values/Event.h"

namespace Ostra {

class Texture;

// A scene on its way in: ask it once a frame.
struct SceneLoad {
  std::string name;
  float progress = 0;  // 0 to 1
  bool done = false;   // the scene is there, the one before it is gone
};

// The engine's scenes: "Scenes/<name>" among the resources, a template whose tree becomes the scene. One is active at a
// time.
class Scenes : public Bindable {
public:
  Scenes();

  // Loads over the next frames. When the new scene is ready, everything that isn't kept across scenes is destroyed
  // first.
  std::shared_ptr<const SceneLoad> load(const std::string& name);
  const std::string& active() const { return active_; }

  Event<const std::string&> loaded;

  // Of the active one: light that was reckoned beforehand. A MeshRenderer names its picture by the place in this list.
  std::vector<std::shared_ptr<const Texture>> lightmaps;

private:
  void advance();

  std::string active_;
  std::vector<std::shared_ptr<SceneLoad>> loading_;
};

}  // namespace Ostra
