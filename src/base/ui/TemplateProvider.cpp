#include "ui/TemplateProvider.h"

#include "resources/Resources.h"

namespace Ostra {

TemplateProvider TemplateProvider::ofCache(AssetItemManagerBase<Template>& cache) {
  return {
      .has = [&cache](const std::string& name) { return cache.HasAssetItem(name); },
      .get = [&cache](const std::string& name) { return cache.GetAssetItem(name); },
      .load =
          [&cache](const std::string& name, const std::function<void()>& whenDone) {
            const auto missing = cache.LoadAssetItemsAsync({name}, [whenDone](const LoadAssetItem&) { whenDone(); });
            if (missing.empty()) whenDone();
          },
  };
}

TemplateProvider TemplateProvider::ofResources(const std::string& folder) {
  return {
      .has = [](const std::string&) { return true; },
      .get = [folder](const std::string& name) { return loadResource<Template>(folder + "/" + name); },
      .load = [](const std::string&, const std::function<void()>& whenDone) { whenDone(); },
  };
}

}  // namespace Ostra
