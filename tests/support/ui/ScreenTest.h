#pragma once

#include <map>

#include "CanvasTest.h"
#include "Finger.h"
#include "resources/Resources.h"
#include "ui/UIManager.h"

namespace Ostra {

// A screen that records its callbacks.
class TestScreen : public KvLib::BaseWidget {
public:
  std::vector<std::string> heard;  // names of the callbacks that were called
  std::vector<Value> params;
  bool initLater = false;  // true: the screen isn't ready before becomeReady()
  std::string throwsIn;    // name of the callback that throws

  void OpenAnimFinished() override { hear("open"); }
  void Open() override { hear("Open"); }
  void becomeReady() { initFinished(); }

protected:
  void init() override;
  void setParam(const Value& param) override;
  void Close() override { hear("Close"); }

private:
  void hear(const std::string& what);
};

// How a test's screen is opened.
struct TestScreenOptions {
  UILayerType layer = UILayerType::WindowLayer;
  UIStyleType style = UIStyleType::Dialog;
  bool isAsync = false;           // created over several frames
  bool isClickMaskClose = false;  // a tap on the mask closes the screen

  operator UIIDAttribute() const { return {layer, style, isAsync, isClickMaskClose}; }
};

// Starts the interface as the game does. Tests declare the screens.
class ScreenTest : public CanvasTest {
protected:
  ScreenTest();

  // Declares a screen and creates its template. `fields` sets members of the TestScreen: R"(, "initLater": true)".
  void declare(const std::string& id, const TestScreenOptions& options = {}, const std::string& fields = "");
  Ref<TestScreen> show(const std::string& id, ValueList params = {});

  KvLib::UIManager& manager() { return KvLib::UIManager::Instance(); }
  std::map<std::string, std::string> screens;  // templates by id
  UIIDDeclarations declarations;
  std::vector<std::string> events;  // events of the UIManager with the id of the screen, such as "closed Dialog_Bag"
};

}  // namespace Ostra
