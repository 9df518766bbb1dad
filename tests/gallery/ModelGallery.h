#pragma once

#include <string>
#include <vector>

#include "objects/Template.h"

namespace Ostra {

// Shows all models or effects of a folder in GameAssets/ side by side, each with its name. An animated model is shown
// five times: idle, attacking, walking, cheering and dead. The copies alternate between the colours of both sides.
// Effects repeat.
class ModelGallery {
public:
  // `beginning`: the start of the models' names, such as "HeroModel" or "BuildModel/build_Tower".
  explicit ModelGallery(const std::string& beginning);
  void step();  // call it in each frame

private:
  void show(const std::shared_ptr<Template>& look, const std::string& name, float x, float away);
  void write(const std::string& name, vec3 place);

  Ref<Object> field_, names_;
  std::vector<Ref<Object>> shown_;
  int frame_ = 0;
};

}  // namespace Ostra
