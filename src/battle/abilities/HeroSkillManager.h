#pragma once

#include <string>
#include <vector>

#include "objects/Object.h"

namespace Ostra {

// For the script module: effects on parts of a model, and who stands before somebody.
struct HeroSkillManager {
  using Objects = std::vector<Ref<Object>>;

  // For five seconds: at IsSelf, else on that part of the target. None, and logged, when there is no such effect.
  static Ref<Object> LoadPartical(
      const std::string& parentPath, const std::string& particalPath, Ref<Object> targetObj, Ref<Object> IsSelf);
  static Ref<Object> FindParticalPos(Ref<Object> targetObj, const std::string& parentPath);  // else the target itself

  // Of these, in their order. Without crossLayer only those who stand about as high.
  static Objects getObjByRectangle(
      const Objects& enemyList, Ref<Object> self, vec3 centerPos, float length, float width, bool crossLayer);
  static Objects getObjsByDisAndAngle(
      const Objects& enemyList, Ref<Object> self, float dis, float angle, bool crossLayer);  // angle: to each side
};

}  // namespace Ostra
