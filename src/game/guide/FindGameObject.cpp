#include "guide/FindGameObject.h"

#include <algorithm>

#include "core/FormatText.h"
#include "core/RunPlatformHelper.h"
#include "reflection/Type.h"
#include "world/Log.h"

namespace Ostra {

namespace {

std::vector<std::string> nonEmptyPartsOf(std::string_view text, char separator) {
  std::vector<std::string> pieces = splitText(text, separator);
  std::erase(pieces, "");
  return pieces;
}

Ref<Object> logMissing(const std::string& name) {
  Log::error("未找到游戏物体:{}", name);
  return {};
}

}  // namespace

FindGameObjectParam::FindGameObjectParam(std::string_view text) {
  const std::vector<std::string> pieces = nonEmptyPartsOf(text, ';');
  if (pieces.size() < 2) return;
  FindNames = nonEmptyPartsOf(pieces[0], '/');
  FindIndex = toInt(std::strtol(pieces[1].c_str(), nullptr, 10));
}

Ref<Object> FindGameObjectHelper::FindGameObject(const FindGameObjectParam& param) {
  const std::vector<std::string>& names = param.FindNames;
  if (names.empty()) return {};
  const Ref<Object> first = findObject(names.front());
  if (!first) return logMissing(names.front());
  if (names.size() == 1) return first;
  const Ref<Object> last = FindTransformByNames(first, {names.begin() + 1, names.end() - 1});
  if (!last) return {};
  const std::vector<Ref<Object>> found = FindTransformsByName(last, names.back());
  if (found.empty()) return logMissing(names.back());
  if (std::cmp_greater_equal(param.FindIndex, found.size()) && RunPlatformHelper::IsEditor())
    Log::info("下标越界:{}", names.back());
  return found[std::min(static_cast<size_t>(std::max(param.FindIndex, 0)), found.size() - 1)];
}

Ref<Object> FindGameObjectHelper::FindTransformByNames(Ref<Object> from, const std::vector<std::string>& names) {
  for (const std::string& name : names) {
    from = FindTransformByName(from, name);
    if (!from) return logMissing(name);
  }
  return from;
}

Ref<Object> FindGameObjectHelper::FindTransformByName(Ref<Object> from, const std::string& name) {
  const std::vector<Ref<Object>> found = FindTransformsByName(from, name);
  return found.empty() ? nullptr : found.front();
}

std::vector<Ref<Object>> FindGameObjectHelper::FindTransformsByName(Ref<Object> from, const std::string& name) {
  std::vector<Ref<Object>> found;
  from->walk([&](const Object& object) {
    if (object.name == name && &object != from.get()) found.emplace_back(const_cast<Object*>(&object));
    return true;
  });
  return found;
}

const MemberTable<FindGameObjectParam> kFindGameObjectParam =
    Members<&FindGameObjectParam::FindNames, &FindGameObjectParam::FindIndex>{};
const MemberTable<FindGameObjectHelper> kFindGameObjectHelper = {
    Members<&FindGameObjectHelper::FindGameObject, &FindGameObjectHelper::FindTransformByName,
        &FindGameObjectHelper::FindTransformByNames, &FindGameObjectHelper::FindTransformsByName>{},
    {"FindParam", +[](std::string text) { return FindGameObjectParam(text); }},
};

}  // namespace Ostra
