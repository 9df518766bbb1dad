#pragma once

#include "drawing/Renderer.h"

namespace Ostra {

// At the root of a map's template: the light on its ground that was reckoned beforehand. The file names the renderers,
// and packing fills in the rest: see tools/pack/Light.cpp.
class PrefabLightmapData : public Component {
public:
  struct RendererInfo {
    Ref<MeshRenderer> renderer;
    int32_t lightmapIndex = 0;             // among m_Lightmaps
    vec4 lightmapOffsetScale{1, 1, 0, 0};  // see MeshRenderer::lightmapScaleOffset
  };
  std::vector<RendererInfo> m_RendererInfo;
  std::vector<std::shared_ptr<Texture>> m_Lightmaps;

  void InitLightingmap();  // once the map stands in the scene, whose lightmaps then have these, too
  static void ApplyRendererInfo(const std::vector<RendererInfo>& infos, int32_t lightmapOffsetIndex);
};

}  // namespace Ostra
