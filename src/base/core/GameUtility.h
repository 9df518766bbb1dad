#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "drawing/Texture.h"
#include "objects/Object.h"

// Helper functions for positions, numbers and files.
namespace Ostra::GameUtility {

inline constexpr size_t GroupCenterNums = 4;

void TransformInitialize(Transform& transform);                           // position 0, no rotation, scale 1
void TransformChangeParent(Transform& transform, Ref<Object> newParent);  // keeps the local transform

// Returns the objects with this tag whose colliders are within `distance` of the searcher. getObjsByDisAndAngle only
// returns objects that are less than `angle` degrees from the searcher's forward direction.
std::vector<Ref<Object>> getObjsByDisClrcle(const Transform& searcher, std::string_view tag, float distance);
std::vector<Ref<Object>> getObjsByDisAndAngle(
    const Transform& searcher, std::string_view tag, float distance, float angle);
// Returns the object of the list that is nearest to `origin`. If several are equally near, returns the first of them.
// Null for an empty list.
Ref<Object> getMinTransform(const Transform& origin, const std::vector<Ref<Object>>& list);
// Returns the centre of the objects that are nearest to `origin`, at most GroupCenterNums. Also sorts the list by the
// distance to `origin`.
vec3 getCircleCenter(const Transform& origin, std::vector<Ref<Object>>& list);
// Returns `count` angles, `step` degrees apart and symmetrical to 0. Example: 15, -15, 45, -45 for count 4 and step 30.
std::vector<float> GetAngleArrayByParm(int count, int step);

std::shared_ptr<Texture> LoadTextureByIO(const std::filesystem::path& file);  // null and logged on failure
std::string LoadTxtByIO(const std::filesystem::path& file);                   // empty if the file doesn't exist
std::string ReadPNG(const std::filesystem::path& file);  // the file's bytes; throws if it doesn't exist

// Returns (1, 2.5, 3) for "1#2.5#3", and (0, 0, 0) unless there are three parts.
vec3 LoadVector3ByStr(const std::string& text);
int getNumLength(int32_t number);                // number of decimal digits
std::vector<int> getNumGroup(int32_t number);    // digits: 1, 0, 5 for 105; empty for 0 and below
inline bool IsFloatNear(float a, float b) { return std::abs(a - b) < 0.001f; }

}  // namespace Ostra::GameUtility
