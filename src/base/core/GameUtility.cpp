#include "core/GameUtility.h"

#include <algorithm>
#include <charconv>

#include "core/StableSort.h"
#include "drawing/PictureFile.h"
#include "physics/Queries.h"
#include "values/Error.h"
#include "world/Files.h"
#include "world/Log.h"

namespace Ostra::GameUtility {

namespace {

float distance(const Transform& from, const Ref<Object>& to) {
  return glm::distance(from.position(), to->transform.position());
}

float parseFloat(std::string_view text) {
  float number = 0;
  const auto parsed = std::from_chars(text.data(), text.data() + text.size(), number);
  if (parsed.ec != std::errc() || parsed.ptr != text.data() + text.size())
    throw Error("The text '{}' isn't a number", text);
  return number;
}

}  // namespace

std::vector<Ref<Object>> getObjsByDisClrcle(const Transform& searcher, std::string_view tag, float distance) {
  std::vector<Ref<Object>> found;
  for (const Ref<Collider>& collider : overlapSphere(searcher.position(), distance))
    if (collider->object().tag == tag) found.push_back(collider->object());
  return found;
}

std::vector<Ref<Object>> getObjsByDisAndAngle(
    const Transform& searcher, std::string_view tag, float distance, float angle) {
  std::vector<Ref<Object>> found = getObjsByDisClrcle(searcher, tag, distance);
  std::erase_if(found, [&](const Ref<Object>& object) {
    const vec3 toObject = object->transform.position() - searcher.position();
    const float length = glm::length(toObject);
    if (length == 0) return angle <= 0;  // an object at the searcher's position counts as straight ahead
    const float cosine = std::clamp(glm::dot(toObject / length, searcher.forward()), -1.0f, 1.0f);
    return glm::degrees(std::acos(cosine)) >= angle;
  });
  return found;
}

void TransformInitialize(Transform& transform) { transform.reset(); }

void TransformChangeParent(Transform& transform, Ref<Object> newParent) {
  transform.object().setParent(newParent, Object::Keep::LocalPlace);
}

Ref<Object> getMinTransform(const Transform& origin, const std::vector<Ref<Object>>& list) {
  const auto nearest =
      std::ranges::min_element(list, {}, [&](const Ref<Object>& each) { return distance(origin, each); });
  return nearest == list.end() ? Ref<Object>() : *nearest;
}

vec3 getCircleCenter(const Transform& origin, std::vector<Ref<Object>>& list) {
  if (list.empty()) return vec3(0);
  stableSort(list, [&](const auto& a, const auto& b) { return distance(origin, a) < distance(origin, b); });
  const size_t count = std::min(GroupCenterNums, list.size());
  vec3 sum(0);
  for (size_t i = 0; i < count; ++i) sum += list[i]->transform.position();
  return sum / static_cast<float>(count);
}

std::vector<float> GetAngleArrayByParm(int count, int step) {
  std::vector<float> angles;
  const int first = count % 2 ? step : step / 2;
  for (int pair = 0; pair < count / 2; ++pair) {
    const auto angle = static_cast<float>(first + pair * step);
    angles.insert(angles.end(), {angle, -angle});
  }
  if (count % 2) angles.push_back(0);
  return angles;
}

std::shared_ptr<Texture> LoadTextureByIO(const std::filesystem::path& file) {
  try {
    return readPicture(ReadPNG(file), file.string());
  } catch (const std::exception& error) {
    Log::error("{}", error.what());
    return nullptr;
  }
}

std::string LoadTxtByIO(const std::filesystem::path& file) { return readFile(file).value_or(""); }

std::string ReadPNG(const std::filesystem::path& file) {
  auto bytes = readFile(file);
  if (!bytes) throw Error("Reading {}: there is no such file", file.string());
  return std::move(*bytes);
}

vec3 LoadVector3ByStr(const std::string& text) {
  if (std::ranges::count(text, '#') != 2) return vec3(0);
  const size_t first = text.find('#'), second = text.rfind('#');
  const std::string_view all = text;
  return {parseFloat(all.substr(0, first)), parseFloat(all.substr(first + 1, second - first - 1)),
      parseFloat(all.substr(second + 1))};
}

int getNumLength(int32_t number) { return static_cast<int>(std::to_string(std::abs(int64_t{number})).size()); }

std::vector<int> getNumGroup(int32_t number) {
  std::vector<int> digits;
  for (; number > 0; number /= 10) digits.insert(digits.begin(), number % 10);
  return digits;
}

}  // namespace Ostra::GameUtility
