#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "drawing/Texture.h"
#include "objects/Object.h"

// Small things about places, numbers and files.
namespace Ostra::GameUtility {

inline constexpr size_t GroupCenterNums = 4;

void TransformInitialize(Transform& transform);                           // origin, unturned, scale 1
void TransformChangeParent(Transform& transform, Ref<Object> newParent);  // keeps its local place

// The objects with this tag whose colliders reach into the distance around the searcher; with an angle, only those that
// stand less than so many degrees off the way it looks.
std::vector<Ref<Object>> getObjsByDisClrcle(const Transform& searcher, std::string_view tag, float distance);
std::vector<Ref<Object>> getObjsByDisAndAngle(
    const Transform& searcher, std::string_view tag, float distance, float angle);
// The nearest, the first of equally near ones; none for an empty list.
Ref<Object> getMinTransform(const Transform& origin, const std::vector<Ref<Object>>& list);
// The middle of the nearest few. Sorts the list by distance.
vec3 getCircleCenter(const Transform& origin, std::vector<Ref<Object>>& list);
// `count` angles fanned out to both sides, `step` degrees apart: 15, -15, 45, -45 for 4 and 30.
std::vector<float> GetAngleArrayByParm(int count, int step);

std::shared_ptr<Texture> LoadTextureByIO(const std::filesystem::path& file);  // what fails is logged and gives none
std::string LoadTxtByIO(const std::filesystem::path& file);                   // empty when there is no such file
std::string ReadPNG(const std::filesystem::path& file);  // its bytes; throws when there is no such file

vec3 LoadVector3ByStr(const std::string& text);  // "1#2.5#3"; zero unless there are three parts
int getNumLength(int32_t number);                // of decimal digits
std::vector<int> getNumGroup(int32_t number);    // 1, 0, 5 for 105; none for 0 and below
inline bool IsFloatNear(float a, float b) { return std::abs(a - b) < 0.001f; }

}  // namespace Ostra::GameUtility
