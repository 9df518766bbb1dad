#include "ground/PrefabLightmapData.h"

#include "objects/Scenes.h"
#include "world/Global.h"

namespace Ostra {

void PrefabLightmapData::InitLightingmap() {
  if (m_RendererInfo.empty()) return;
  auto& ofScene = service<Scenes>().lightmaps;
  ApplyRendererInfo(m_RendererInfo, static_cast<int32_t>(ofScene.size()));
  ofScene.insert(ofScene.end(), m_Lightmaps.begin(), m_Lightmaps.end());
}

void PrefabLightmapData::ApplyRendererInfo(const std::vector<RendererInfo>& infos, int32_t lightmapOffsetIndex) {
  for (const RendererInfo& info : infos) {
    if (!info.renderer) continue;
    info.renderer->lightmapIndex = lightmapOffsetIndex + info.lightmapIndex;
    info.renderer->lightmapScaleOffset = info.lightmapOffsetScale;
  }
}

const MemberTable<PrefabLightmapData::RendererInfo> kRendererInfo = Members<&PrefabLightmapData::RendererInfo::renderer,
    &PrefabLightmapData::RendererInfo::lightmapIndex, &PrefabLightmapData::RendererInfo::lightmapOffsetScale>{};

const MemberTable<PrefabLightmapData> kPrefabLightmapData = Members<&PrefabLightmapData::m_RendererInfo,
    &PrefabLightmapData::m_Lightmaps, &PrefabLightmapData::InitLightingmap>{};

}  // namespace Ostra
