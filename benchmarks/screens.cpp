#include "Bench.h"
#include "resources/Resources.h"
#include "ui/UIManager.h"

namespace Ostra::bench {
namespace {

class Screen300 : public KvLib::BaseWidget {};

// A hundred cards, each a frame with an icon and a name.
std::shared_ptr<Template> makeScreen() {
  std::string cards;
  for (int i = 0; i < 100; ++i)
    cards += fmt::format(R"({}{{"name": "Card{}", "components": [{{"type": "Image"}}], "children": [
        {{"name": "Icon", "components": [{{"type": "Image"}}]}},
        {{"name": "Name", "components": [{{"type": "Text", "text": "弓箭手"}}]}}]}})",
        i ? "," : "", i);
  const std::string text =
      R"({"name": "Screen300", "components": [{"type": "RectTransform"}, {"type": "bench::Screen300"}],
      "children": [)" +
      cards + "]}";
  return Template::read("Screen300", parseJson(text, "Screen300"));
}

// What the screen stack adds to making the objects: a canvas, the order, the hooks and events.
void openingAScreen() {
  KvLib::UIManager& manager = KvLib::UIManager::Instance();
  const auto original = makeScreen();
  manager.Screens.get = [&](const std::string&) { return original; };
  UIIDAttributeManager::Instance().Fill(
      {{"Screen300", UIIDAttribute(UILayerType::WindowLayer, UIStyleType::Panel, false, false)}});
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->add<Canvas>();
  const auto frame = [] { World::current().step(0.01); };  // frees what was destroyed
  ratio(
      "open_300_objects_to_instantiate", 1.5,
      [&] {
        manager.Show("Screen300");
        manager.Close("Screen300");
        frame();
      },
      [&] {
        destroy(instantiate(*original, canvas));
        frame();
      });
}

const Set kScreens("screens", [] {
  const World world;
  service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
  KvLib::UIManager::Instance().Init();
  openingAScreen();
});

}  // namespace

const Described<Screen300, KvLib::BaseWidget> kScreen300 = {};

}  // namespace Ostra::bench
