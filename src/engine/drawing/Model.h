#pragma once

#include <memory>
#include <string>

#include "animation/AnimationClip.h"
#include "drawing/Mesh.h"
#include "objects/Template.h"
#include "values/OrderedMap.h"

namespace Ostra {

// A glTF file: an object tree with its meshes, materials, bones and movements. "Knight.glb" is loaded as the template
// "Knight", and its parts by their names in the file: the clip "Knight#Run", the mesh "Knight#Sword".
//
// The file must hold all that it needs. It is right-handed, and turned round when it is read.
class Model : public AssetGroup {
public:
  std::shared_ptr<Template> tree;
  OrderedMap<std::string, std::shared_ptr<Mesh>> meshes;
  OrderedMap<std::string, std::shared_ptr<AnimationClip>> clips;

  std::shared_ptr<Asset> part(const std::type_info& kind, const std::string& name) override;
};

}  // namespace Ostra
