#pragma once

#include <functional>
#include <memory>
#include <string>

#include "assets/AssetItemManagerBase.h"
#include "objects/Template.h"

namespace Ostra {

// Where templates come from, by name: an asset cache, or whatever stands in for it.
struct TemplateSource {
  std::function<bool(const std::string& name)> has;
  std::function<std::shared_ptr<Template>(const std::string& name)> get;              // none when there is none
  std::function<void(const std::string& name, std::function<void()> whenDone)> load;  // calls back if it fails, too

  static TemplateSource ofCache(AssetItemManagerBase<Template>& cache);
  static TemplateSource ofResources(const std::string& folder);  // as edited, not packed; all there at once
};

}  // namespace Ostra
