#pragma once

#include <map>
#include <string>
#include <vector>

#include "drawing/Renderer.h"
#include "values/Callback.h"

namespace Ostra {

// A texture atlas that replaces the separate textures of several meshes.
class MeshTextureAtlas : public Component {
public:
  // Searches `thing` and its descendants for active objects with a texture. Returns one object for each different
  // texture.
  static std::vector<Ref<Object>> texturedObjects(const Ref<Object>& thing);

  Routine CreateAtlases(std::vector<Ref<Object>> objsToMesh, Callback<> onSuccess);

  // Makes a mesh use the atlas. If the mesh repeats its texture, or if its texture isn't in the atlas, the mesh doesn't
  // change.
  void useAtlas(MeshRenderer& thing);

private:
  const std::shared_ptr<Mesh>& atlasMeshOf(const Mesh& mesh, uint64_t picture);

  std::shared_ptr<Material> resultMaterial_;
  std::map<uint64_t, Rect> areas_;  // area in the atlas, by the id of the texture
  // Meshes that use the atlas, by the ids of the original mesh and its texture. Null: the mesh repeats its texture and
  // can't use the atlas.
  std::map<std::pair<uint64_t, uint64_t>, std::shared_ptr<Mesh>> meshes_;
};

// Creates the texture atlas of each model once per run of the game. If an atlas is requested again while it is created,
// the request waits for it.
class TextureBakerManager : public Component {
public:
  using OnFinished = Callback<Ref<MeshTextureAtlas>>;
  static TextureBakerManager& Instance();

  void GetFreeTextureBaker(
      const std::string& model, const std::vector<Ref<Object>>& needAdd, const OnFinished& onFinished);

private:
  std::map<std::string, Ref<MeshTextureAtlas>> finished_;
  std::map<std::string, std::vector<OnFinished>> creating_;
};

}  // namespace Ostra
