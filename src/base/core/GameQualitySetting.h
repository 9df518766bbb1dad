#pragma once

#include <vector>

#include "core/Singletons.h"

namespace Ostra {

enum class GameQualityType : int32_t { None, Low, Hight };

// The drawing quality. The default depends on the device; the player can change it.
class GameQualitySetting {
public:
  static GameQualitySetting& Instance();
  GameQualitySetting();

  GameQualityType QualityType() const { return qualityType_; }
  void SetQualityType(GameQualityType type);  // sets the drawing quality and stores it on the device

  // Activates particle systems in high quality and deactivates them in low quality. Particle systems of shields don't
  // change.
  void BuildQualitySet(const std::vector<Ref<Component>>& particles) const;

private:
  GameQualityType qualityType_ = GameQualityType::None;
};

// Shows its child "High" only in high quality.
class QualityObject : public Component {
public:
  void SetQuality(GameQualityType type);

  void onCreated() override;
  void onDestroyed() override;

private:
  Ref<Object> hightObj_;
};

// Passes a change of the quality on to all QualityObjects.
class SceneQualityManager : public Singleton<SceneQualityManager> {
public:
  void SetQuality(GameQualityType type);
  void Add(uint64_t id, Ref<QualityObject> obj) { objects_.insert(id, obj); }
  void Remove(uint64_t id) { objects_.erase(id); }

private:
  OrderedMap<uint64_t, Ref<QualityObject>> objects_;
};

}  // namespace Ostra
