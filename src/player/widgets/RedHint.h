#pragma once

#include <memory>
#include <string>
#include <vector>

#include "interpreter/HotProxy.h"
#include "objects/Component.h"
#include "values/Geometry.h"

namespace Ostra {

enum class RedHintTypeEnum : int32_t { None, Point, Number, New };

// A red dot in one of three styles.
class RedHintView : public Component {
public:
  Ref<Object> PointHintObj, NumberHintObj, NewHintObj;

  void ShowHintObj(RedHintTypeEnum type);
  RedHintTypeEnum curRedHintType() const { return curRedHintType_; }

private:
  RedHintTypeEnum curRedHintType_{};
};

// Shows a red dot on its object while there is something to do. The script module decides that, with the rules in
// RedHint.lua. `RedHintTableID` has the names of the rules to check.
class RedHintScript : public Component {
public:
  static constexpr const char* TargetClassFullName = "HotScript.GameModule.RedHint.UI.RedHint";

  bool IsStart = true;
  std::vector<std::string> RedHintTableID;
  vec2 HintPostion{0};
  float HintScale = 1;
  bool IsRedPointActive = false;  // whether the red dot is visible; set by RedHint.lua
  Callback<bool> OnRedPointActiveChange;

  RedHintScript() = default;
  RedHintScript(const RedHintScript&) = delete;

  void SetTargetParam(const std::string& targetParam);  // a parameter for the rules, such as a hero's id
  std::string TargetParams() const { return targetParams_.value_or(""); }
  // Returns the red dot. The first call creates it; if the object is already being destroyed, returns null instead.
  Ref<RedHintView> View();

  void onCreated() override;
  void onStart() override;
  void onDestroyed() override;

private:
  struct Proxy : HotProxy {
    using HotProxy::HotProxy;
    ScriptObjectMethod<void(Ref<Component>)> InitBehaviour{this, "InitBehaviour"};
    ScriptObjectMethod<void()> onStart{this, "onStart"}, onDestroyed{this, "onDestroyed"};
    ScriptObjectMethod<void()> InitTableList{this, "InitTableList"}, InitTigger{this, "InitTigger"};
  };
  std::shared_ptr<Proxy> proxy();  // the object in RedHint.lua that controls this red dot; null: the script is missing

  std::optional<std::string> targetParams_;  // none: SetTargetParam wasn't called yet
  Ref<RedHintView> view_;
  bool isCreateInstance_ = false;
  std::shared_ptr<Proxy> proxy_;
};

}  // namespace Ostra
