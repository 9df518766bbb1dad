#pragma once

#include <map>
#include <string>
#include <vector>

#include "drawing/Renderer.h"
#include "values/Callback.h"

namespace Ostra {

// One picture for several things: who wears it has a place there in place of a picture of his own.
class TextureBaker : public Component {
public:
  static std::vector<Ref<Object>> withPictures(const Ref<Object>& thing);  // below it, each of another one

  Routine CreateAtlases(std::vector<Ref<Object>> objsToMesh, Callback<> onSuccess);

  // What repeats its picture, or came with another one, keeps its look.
  void wear(MeshRenderer& thing);

private:
  const std::shared_ptr<Mesh>& moved(const Mesh& mesh, uint64_t picture);

  std::shared_ptr<Material> resultMaterial_;
  std::map<uint64_t, Rect> places_;  // by the id of the picture
  std::map<std::pair<uint64_t, uint64_t>, std::shared_ptr<Mesh>>
      meshes_;  // of a mesh and its picture: none if it repeats it
};

// Bakes the pictures of each model once a run. Who asks while that is under way waits for it.
class TextureBakerManager : public Component {
public:
  using OnFinished = Callback<Ref<TextureBaker>>;
  static TextureBakerManager& Instance();

  void GetFreeTextureBaker(
      const std::string& model, const std::vector<Ref<Object>>& needAdd, const OnFinished& onFinished);

private:
  std::map<std::string, Ref<TextureBaker>> finished_;
  std::map<std::string, std::vector<OnFinished>> creating_;
};

}  // namespace Ostra
