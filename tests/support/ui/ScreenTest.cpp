#include "ui/ScreenTest.h"

namespace Ostra {

void TestScreen::hear(const std::string& what) {
  heard.push_back(what);
  if (what == throwsIn) throw Error("{} is broken", what);
}

void TestScreen::init() {
  hear("init");
  if (!initLater) initFinished();
}

void TestScreen::setParam(const Value& param) {
  params.push_back(param);
  setParamFinsihed();
}

ScreenTest::ScreenTest() {
  service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
  service<Resources>().add(std::make_unique<FolderSource>("content"));
  manager().Screens = TemplateProvider::ofResources("");
  manager().Screens.has = [this](const std::string& id) { return screens.contains(id); };
  manager().Screens.get = [this](const std::string& id) {
    const auto found = screens.find(id);
    return found == screens.end() ? nullptr : Template::read(id, parseJson(found->second, id));
  };
  manager().ScenePrefabs = TemplateProvider::ofResources("GameAssets/ScenePrefab");
  manager().Init();
  manager().OnShowUIBefore += [this](const std::string& id) { events.push_back("before " + id); };
  manager().OnShowUIFinished += [this](const std::string& id) { events.push_back("finished " + id); };
  manager().OnCloseUIAfter += [this](const std::string& id) { events.push_back("closed " + id); };
}

void ScreenTest::declare(const std::string& id, const TestScreenOptions& options, const std::string& fields) {
  declarations.push_back({id, options});
  UIIDAttributeManager::Instance().Fill(declarations);
  screens[id] = R"({"name": ")" + id + R"(", "layer": 5, "components": [{"type": "RectTransform"}, {"type": "Image"},
      {"type": "TestScreen")" +
                fields + R"(}]})";
}

Ref<TestScreen> ScreenTest::show(const std::string& id, ValueList params) {
  return manager().Show<TestScreen>(id, std::move(params));
}

const MemberTable<TestScreen, KvLib::BaseWidget> kTestScreen = Members<&TestScreen::initLater, &TestScreen::throwsIn>{};

}  // namespace Ostra
