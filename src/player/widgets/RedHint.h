#pragma once

#include <memory>
#include <string>
#include <vector>

#include "interpreter/HotProxy.h"
#include "objects/Component.h"
#include "values/Geometry.h"

namespace Ostra {

enum class RedHintTypeEnum : int32_t { None, Point, Number, New };

// The red dot itself, in one of three styles.
class RedHintView : public Component {
public:
  Ref<Object> PointHintObj, NumberHintObj, NewHintObj;

  void ShowHintObj(RedHintTypeEnum type);
  RedHintTypeEnum curRedHintType() const { return curRedHintType_; }

private:
  RedHintTypeEnum curRedHintType_{};
};

// Puts a red dot on its object while there is something to do. What that is, a class of the script module knows: it is
// told which of its entries to watch, and for whom.
class RedHintScript : public Component {
public:
  static constexpr const char* TargetClassFullName = "HotScript.GameModule.RedHint.UI.RedHint";

  bool IsStart = true;
  std::vector<std::string> RedHintTableID;
  vec2 HintPostion{0};
  float HintScale = 1;
  bool IsRedPointActive = false;  // the module says so
  Callback<bool> OnRedPointActiveChange;

  RedHintScript() = default;
  RedHintScript(const RedHintScript&) = delete;

  void SetTargetParam(const std::string& targetParam);  // a hero's id, say
  const std::string& TargetParams() const { return targetParams_; }
  Ref<RedHintView> View();  // the dot itself, made when it is first asked for; none on what was destroyed

  void onCreated() override;
  void onStart() override;
  void onDestroyed() override;

private:
  struct Face : HotProxy {
    using HotProxy::HotProxy;
    HotMethod<void(Ref<Component>)> InitBehaviour{this, "InitBehaviour"};
    HotMethod<void()> onStart{this, "onStart"}, onDestroyed{this, "onDestroyed"};
    HotMethod<void()> InitTableList{this, "InitTableList"}, InitTigger{this, "InitTigger"};
  };
  std::shared_ptr<Face> face();  // none when the module has no such class

  std::string targetParams_;
  Ref<RedHintView> view_;
  bool isCreateInstance_ = false;
  std::shared_ptr<Face> face_;
};

}  // namespace Ostra
