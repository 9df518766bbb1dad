#pragma once

#include <vector>

#include "core/Singletons.h"

namespace Ostra {

enum class GameQualityType : int32_t { None, Low, Hight };

// How much is drawn. Chosen by the device at first, then by the player.
class GameQualitySetting {
public:
  static GameQualitySetting& Instance();
  GameQualitySetting();

  GameQualityType QualityType() const { return qualityType_; }
  void SetQualityType(GameQualityType type);  // keeps it over restarts, too

  // Shows particle systems only in high quality; those of a shield stay as they are.
  void BuildQualitySet(const std::vector<Ref<Component>>& particles) const;

private:
  GameQualityType qualityType_ = GameQualityType::None;
};

// Its child "High" is seen in high quality only.
class QualityObject : public Component {
public:
  void SetQuality(GameQualityType type);

  void onCreated() override;
  void onDestroyed() override;

private:
  Ref<Object> hightObj_;
};

class SceneQualityManager : public Singleton<SceneQualityManager> {
public:
  void SetQuality(GameQualityType type);
  void Add(uint64_t id, Ref<QualityObject> obj) { objects_.insert(id, obj); }
  void Remove(uint64_t id) { objects_.erase(id); }

private:
  OrderedMap<uint64_t, Ref<QualityObject>> objects_;
};

}  // namespace Ostra
