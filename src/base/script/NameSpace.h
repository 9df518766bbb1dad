#pragma once

#include <string>
#include <vector>

#include "script/Context.h"
#include "world/Global.h"

namespace Ostra::KvLisp {

// A named scope below the main one. So far scripts can't use the names that it defines.
struct NameSpace {
  explicit NameSpace(std::string namespaceName);

  std::string NameSpaceName;
  ContextRef NameSpaceContext;
};

struct NameSpaceManager {
  static Global<std::vector<std::string>> ProjectFolder;
  static void AppendProjectFolder(std::string folderPath) { ProjectFolder->push_back(std::move(folderPath)); }
  static void ImportNameSpaces() {}
};

// The namespace "ostra" with functions for scene objects.
struct NSOstraEngine {
  NSOstraEngine();

  NameSpace ostraNameSpace{"ostra"};
};

}  // namespace Ostra::KvLisp
