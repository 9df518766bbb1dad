#pragma once

#include <string>
#include <vector>

#include "objects/Object.h"

namespace Ostra {

// Functions for the script module that show effects on models and find objects in front of a hero.
struct HeroSkillManager {
  using Objects = std::vector<Ref<Object>>;

  // Shows an effect for 5 seconds, at IsSelf if that is set, else on the named part of the target. Returns null and
  // logs an error if the effect doesn't exist.
  static Ref<Object> LoadPartical(
      const std::string& parentPath, const std::string& particalPath, Ref<Object> targetObj, Ref<Object> IsSelf);
  // Returns the target itself if it has no such part.
  static Ref<Object> FindParticalPos(Ref<Object> targetObj, const std::string& parentPath);

  // Return the matching objects in the order of the list. Without crossLayer, objects that stand more than 1 higher or
  // lower are ignored. `angle` is in degrees to each side.
  static Objects getObjByRectangle(
      const Objects& enemyList, Ref<Object> self, vec3 centerPos, float length, float width, bool crossLayer);
  static Objects getObjsByDisAndAngle(
      const Objects& enemyList, Ref<Object> self, float dis, float angle, bool crossLayer);
};

}  // namespace Ostra
