#include "core/GameQualitySetting.h"

#include "app/Platform.h"
#include "app/Preferences.h"
#include "core/Singletons.h"
#include "drawing/Drawing.h"

namespace Ostra {

namespace {

constexpr const char* kKey = "QualityTypeName";

GameQualityType defaultQuality(const Platform& device) {
  switch (device.kind) {
    case PlatformKind::Android:
      return device.processors < 8 || device.processorMegahertz < 2200 ? GameQualityType::Low : GameQualityType::Hight;
    case PlatformKind::Desktop: return GameQualityType::None;  // the script module chooses it
    case PlatformKind::Editor:
    case PlatformKind::Ios: return GameQualityType::Hight;
  }
  return GameQualityType::None;
}

bool belongsToShield(const Object& object) {
  const Ref<Object> parent = object.parent(), above = parent ? parent->parent() : Ref<Object>();
  for (const Ref<Object>& each : {parent, above})
    if (each && each->name.find("Effect_Bui_hudun_") != std::string::npos) return true;
  return false;
}

}  // namespace

GameQualitySetting& GameQualitySetting::Instance() { return service<GameQualitySetting>(); }

GameQualitySetting::GameQualitySetting() {
  const auto stored = static_cast<GameQualityType>(service<Preferences>().getInt(kKey));
  const GameQualityType type = stored != GameQualityType::None ? stored : defaultQuality(service<Platform>());
  if (type != GameQualityType::None) SetQualityType(type);
}

void GameQualitySetting::SetQualityType(GameQualityType type) {
  qualityType_ = type;
  service<Preferences>().setInt(kKey, static_cast<int>(type));
  SceneQualityManager::Instance().SetQuality(type);
  service<DrawingQuality>().samples = type == GameQualityType::Low ? 0 : 2;
}

void GameQualitySetting::BuildQualitySet(const std::vector<Ref<Component>>& particles) const {
  for (const Ref<Component>& each : particles)
    if (each && !belongsToShield(each->object())) each->object().setActive(qualityType_ == GameQualityType::Hight);
}

void QualityObject::SetQuality(GameQualityType type) {
  if (hightObj_) hightObj_->setActive(type == GameQualityType::Hight);
}

void QualityObject::onCreated() {
  hightObj_ = object().child("High");
  SceneQualityManager::Instance().Add(object().id(), this);
  SetQuality(GameQualitySetting::Instance().QualityType());
}

void QualityObject::onDestroyed() { SceneQualityManager::Instance().Remove(object().id()); }

void SceneQualityManager::SetQuality(GameQualityType type) {
  for (const auto& [id, obj] : OrderedMap(objects_))
    if (obj) obj->SetQuality(type);
}

const MemberTable<QualityObject> kQualityObject = {};
const MemberTable<GameQualitySetting> kGameQualitySetting = Members<&GameQualitySetting::Instance,
    &GameQualitySetting::QualityType, &GameQualitySetting::SetQualityType, &GameQualitySetting::BuildQualitySet>{};
const EnumTable<GameQualityType> kGameQualityType =
    Members<GameQualityType::None, GameQualityType::Low, GameQualityType::Hight>{};

}  // namespace Ostra
