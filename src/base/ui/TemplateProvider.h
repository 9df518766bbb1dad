#pragma once

#include <functional>
#include <memory>
#include <string>

#include "assets/AssetItemManagerBase.h"
#include "objects/Template.h"

namespace Ostra {

// Provides templates by name: from an asset cache, or from a replacement in tools and tests.
struct TemplateProvider {
  std::function<bool(const std::string& name)> has;
  std::function<std::shared_ptr<Template>(const std::string& name)> get;  // null if there is none
  // Loads a template, then calls `whenDone`, even if loading has failed.
  std::function<void(const std::string& name, std::function<void()> whenDone)> load;

  static TemplateProvider ofCache(AssetItemManagerBase<Template>& cache);
  // Reads unpacked templates, which needn't be loaded first.
  static TemplateProvider ofResources(const std::string& folder);
};

}  // namespace Ostra
