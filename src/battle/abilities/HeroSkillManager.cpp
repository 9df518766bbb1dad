#include "abilities/HeroSkillManager.h"

#include "assets/PoolManager.h"
#include "world/Log.h"

namespace Ostra {

namespace {

float degreesBetween(vec3 a, vec3 b) {
  if (a == vec3(0) || b == vec3(0)) return 0;
  return glm::degrees(std::acos(std::clamp(glm::dot(glm::normalize(a), glm::normalize(b)), -1.0f, 1.0f)));
}

template <class IsMeant>
HeroSkillManager::Objects chosen(
    const HeroSkillManager::Objects& from, const Object& self, bool crossLayer, const IsMeant& isMeant) {
  HeroSkillManager::Objects found;
  for (const Ref<Object>& each : from) {
    if (!each) continue;
    const vec3 way = each->transform.position() - self.transform.position();
    if ((crossLayer || std::abs(way.y) <= 1) && isMeant(way)) found.push_back(each);
  }
  return found;
}

}  // namespace

Ref<Object> HeroSkillManager::LoadPartical(
    const std::string& parentPath, const std::string& particalPath, Ref<Object> targetObj, Ref<Object> IsSelf) {
  constexpr float kShown = 5;
  const Ref<Object> shown = PoolInstantiater::Spawn(particalPath, vec3(0));
  if (!shown) {
    Log::error("LoadPartical failed, path = {}", particalPath);
    return {};
  }
  if (IsSelf) {
    shown->transform.setPosition(IsSelf->transform.position());
    shown->transform.setRotation(IsSelf->transform.rotation());
  } else if (targetObj && !parentPath.empty()) {
    shown->setParent(FindParticalPos(targetObj, parentPath));
    shown->transform.setLocalPosition(vec3(0));
    shown->transform.setLocalScale(vec3(1));
    shown->transform.setAngles(shown->transform.angles() + targetObj->transform.angles());
  }
  PoolInstantiater::UnSpawn(true, shown, kShown);
  return shown;
}

Ref<Object> HeroSkillManager::FindParticalPos(Ref<Object> targetObj, const std::string& parentPath) {
  if (const Ref<Object> part = targetObj->child(parentPath)) return part;
  if (targetObj->childCount())
    if (const Ref<Object> part = targetObj->child(0)->child(parentPath)) return part;
  return targetObj;
}

HeroSkillManager::Objects HeroSkillManager::getObjByRectangle(
    const Objects& enemyList, Ref<Object> self, vec3 centerPos, float length, float width, bool crossLayer) {
  const vec3 ahead = centerPos - self->transform.position();
  return chosen(enemyList, *self, crossLayer, [&](vec3 way) {
    const float degrees = degreesBetween(way, ahead), distance = glm::length(way);
    if (degrees > 90) return false;
    const float angle = glm::radians(degrees);
    return distance * std::sin(angle) <= width / 2 && distance * std::cos(angle) <= length;
  });
}

HeroSkillManager::Objects HeroSkillManager::getObjsByDisAndAngle(
    const Objects& enemyList, Ref<Object> self, float dis, float angle, bool crossLayer) {
  return chosen(enemyList, *self, crossLayer, [&](vec3 way) {
    return degreesBetween(way, self->transform.forward()) < angle && glm::length(vec2(way.x, way.z)) < dis;
  });
}

const MemberTable<HeroSkillManager> kHeroSkillManager =
    Members<&HeroSkillManager::LoadPartical, &HeroSkillManager::FindParticalPos, &HeroSkillManager::getObjByRectangle,
        &HeroSkillManager::getObjsByDisAndAngle>{};

}  // namespace Ostra
