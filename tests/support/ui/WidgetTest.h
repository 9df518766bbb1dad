#pragma once

#include <fstream>

#include "core/IconType.h"
#include "core/LetterCase.h"
#include "core/Reflection.h"
#include "module/ModuleTest.h"
#include "tables/Texts.h"

namespace Ostra {

// Loads the tables of the game, and provides templates that many widgets use, such as ItemBox.
class WidgetTest : public ModuleTest {
protected:
  WidgetTest() {
    loadTables();
    LanguageManager::SetLanguageType(LanguageType::CN);
    for (const std::string& set : EnumHelper::GetNames<IconType>())  // creates icon sets without icons
      packTemplate("iconobjectdictionary", set, R"({"ObjectDictionary": {}})");
    for (const std::string name : {"ItemBox", "ListItemBox", "PlayerHeadItem"})
      packTemplate("gameui", name, *readFile("content/GameAssets/GameUI/" + name + ".template.json"));
  }

  void packTemplate(const std::string& folder, const std::string& name, const std::string& json) {
    const std::filesystem::path place = dataFolder() / "package/gameassets" / folder;
    std::filesystem::create_directories(place);
    std::ofstream(place / lowerCase(name), std::ios::binary) << Archive::write({{name + ".template.json", json}});
  }

  // Creates a widget of content/resources/Widgets/.
  template <class T>
  static Ref<T> widget(const std::string& name) {
    return instantiate(*loadResource<Template>("Widgets/" + name))->template component<T>();
  }
  template <class T>
  static bool isShown(const Ref<T>& part) {
    return part->object().active();
  }
  static bool isShown(const Ref<Object>& part) { return part->active(); }
  template <class T>
  static size_t shownOf(const std::vector<Ref<T>>& parts) {
    return static_cast<size_t>(std::ranges::count_if(parts, [](const Ref<T>& part) { return isShown(part); }));
  }
};

}  // namespace Ostra
