#pragma once

#include <string>
#include <vector>

#include "objects/Template.h"

namespace Ostra {

// All models or effects of a folder below GameAssets/, side by side, each with its name. Who has limbs stands
// there five times: at rest, striking, on his way, cheering and fallen. Sides alternate. Effects play again and again.
class ModelField {
public:
  explicit ModelField(const std::string& beginning);  // of their names: "HeroModel", "BuildModel/build_Tower"
  void step();  // each frame

private:
  using Place = std::pair<float, float>;  // to the right, and away from the camera
  void show(const std::shared_ptr<Template>& look, const std::string& name, float x, float away);
  void write(const std::string& name, vec3 place);

  Ref<Object> field_, names_;
  std::vector<Ref<Object>> shown_;
  int frame_ = 0;
};

}  // namespace Ostra
