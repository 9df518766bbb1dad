#pragma once

#include <memory>
#include <string>

#include "animation/AnimationClip.h"
#include "drawing/Mesh.h"
#include "objects/Template.h"
#include "values/OrderedMap.h"

namespace Ostra {

// A glTF file with an object tree and its meshes, materials, bones and animations. "Knight.glb" is loaded as the
// template "Knight", and its parts by their names in the file: the clip "Knight#Run", the mesh "Knight#Sword".
//
// The file must contain everything that it uses. Its right-handed coordinates are converted on loading.
class Model : public MultiAssetFile {
public:
  std::shared_ptr<Template> tree;
  OrderedMap<std::string, std::shared_ptr<Mesh>> meshes;
  OrderedMap<std::string, std::shared_ptr<AnimationClip>> clips;

  std::shared_ptr<Asset> part(const std::type_info& kind, const std::string& name) override;
};

}  // namespace Ostra
