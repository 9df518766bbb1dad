#pragma once

#include <string>
#include <vector>

#include "objects/Object.h"

namespace Ostra {

// Functions for the script module that show effects on models and find objects in front of a hero.
struct HeroSkillManager {
  using Objects = std::vector<Ref<Object>>;

  // Shows an effect for 5 seconds. If IsSelf isn't null, the effect appears at that object. Otherwise it appears at the
  // part `parentPath` of the target; `parentPath` mustn't be empty then. If `particalPath` names no effect (empty or
  // "-1"), logs an error and returns null.
  static Ref<Object> LoadPartical(
      const std::string& parentPath, const std::string& particalPath, Ref<Object> targetObj, Ref<Object> IsSelf);
  // Returns the part `parentPath` of the target, or the target itself if it has no such part.
  static Ref<Object> FindParticalPos(Ref<Object> targetObj, const std::string& parentPath);

  // These functions return the objects of `enemyList` that are in an area in front of `self`. The area is a rectangle
  // towards `centerPos`, or a fan. If `crossLayer` is false, they ignore objects that stand more than 1 cell higher or
  // lower. `angle`: degrees to each side of the direction in which `self` looks.
  static Objects getObjByRectangle(
      const Objects& enemyList, Ref<Object> self, vec3 centerPos, float length, float width, bool crossLayer);
  static Objects getObjsByDisAndAngle(
      const Objects& enemyList, Ref<Object> self, float dis, float angle, bool crossLayer);
};

}  // namespace Ostra
