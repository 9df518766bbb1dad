#include "ui/TemplateSource.h"

#include "resources/Resources.h"

namespace Ostra {

TemplateSource TemplateSource::ofResources(const std::string& folder) {
  return {
      .has = [](const std::string&) { return true; },
      .get = [folder](const std::string& name) { return loadResource<Template>(folder + "/" + name); },
      .load = [](const std::string&, const std::function<void()>& whenDone) { whenDone(); },
  };
}

}  // namespace Ostra
