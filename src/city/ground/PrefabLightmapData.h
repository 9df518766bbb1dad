#pragma once

#include "drawing/Renderer.h"

namespace Ostra {

// Precomputed light on the ground of a map. The component is at the root of the map's template. The template names the
// renderers, and packing adds the lightmaps: see tools/pack/Light.cpp.
class PrefabLightmapData : public Component {
public:
  struct RendererInfo {
    Ref<MeshRenderer> renderer;
    int32_t lightmapIndex = 0;             // index in m_Lightmaps
    vec4 lightmapOffsetScale{1, 1, 0, 0};  // see MeshRenderer::lightmapScaleOffset
  };
  std::vector<RendererInfo> m_RendererInfo;
  std::vector<std::shared_ptr<Texture>> m_Lightmaps;

  void InitLightingmap();  // adds the lightmaps to the scene; call it once the map is in the scene
  static void ApplyRendererInfo(const std::vector<RendererInfo>& infos, int32_t lightmapOffsetIndex);
};

}  // namespace Ostra
