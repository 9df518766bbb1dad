#pragma once

#include <functional>
#include <memory>
#include <string>

#include "objects/Template.h"

namespace Ostra {

// Where templates come from, by name. Start-up puts the asset caches here; without them they are resources below a
// folder, all there at once.
struct TemplateSource {
  std::function<bool(const std::string& name)> has;
  std::function<std::shared_ptr<Template>(const std::string& name)> get;              // none when there is none
  std::function<void(const std::string& name, std::function<void()> whenDone)> load;  // calls back if it fails, too

  static TemplateSource ofResources(const std::string& folder);
};

}  // namespace Ostra
