#pragma once

#include <optional>

#include "canvas/Image.h"
#include "interpreter/HotProxy.h"
#include "ui/BaseWidget.h"

// Components that connect objects with classes of the script module. The template names the class, and lists the
// objects and values that the class receives.
namespace Ostra::Scripts::HotScript::UI::Adaptor {

enum class ObjectNodeType : int32_t {
  Object,
  GameObject,
  Component,
  HotBehaviour,  // a component that is also written in the script module
  Sprite,
  Boolean = 100,
  Integer,
  Float,
  String,
  Color,
  Vector2,
  Vector3,
  Vector4,
  NotSupport = 1000
};

struct ObjectNode {
  std::string Name;
  ObjectNodeType Type = ObjectNodeType::Object;
  Ref<Referable> Object;
  std::shared_ptr<Ostra::Sprite> Sprite;  // only for the type Sprite
  std::string Value;  // the value as text, for the types from Boolean to Vector4; empty for objects and sprites
};

struct ObjectNodeArray {
  std::vector<ObjectNode> ObjectNodeList;

  void Add(ObjectNode node) { ObjectNodeList.push_back(std::move(node)); }
  void Clear() { ObjectNodeList.clear(); }
  ObjectNode Item(int32_t index) const { return ObjectNodeList.at(static_cast<size_t>(index)); }
  int32_t Count() const { return static_cast<int32_t>(ObjectNodeList.size()); }
};

// Base of the components that are written in the script module. It creates the module's object when it is first needed,
// and forwards calls to it.
class IHotScriptBehaviour {
public:
  virtual ~IHotScriptBehaviour() = default;

  std::string targetClassFullName;
  ObjectNodeArray nodeList;

  const std::string& TargetClassFullName() const { return targetClassFullName; }
  const ObjectNodeArray& NodeList() const { return nodeList; }
  // Returns an empty object if the module's object can't be created, and after the screen was closed or the component
  // destroyed.
  HotObject Instance();

  void AdaptorInitBehaviour();
  void AdaptorDisposeBehaviour();

protected:
  virtual Ostra::Component& adaptor() = 0;

  // The methods that the module's object can define. Each is looked up at its first call.
  struct Proxy : HotProxy {
    using HotProxy::HotProxy;
    ScriptObjectMethod<void(Ref<Ostra::Component>)> InitBehaviour{this, "InitBehaviour"};
    ScriptObjectMethod<void()> DisposeBehaviour{this, "DisposeBehaviour"};
    ScriptObjectMethod<void()> onCreated{this, "onCreated", ScriptDomain::kAnyCount};
    ScriptObjectMethod<void()> onEnabled{this, "onEnabled"};
    ScriptObjectMethod<void()> onStart{this, "onStart"};
    ScriptObjectMethod<void()> onFrame{this, "onFrame"};
    ScriptObjectMethod<void()> onDisabled{this, "onDisabled"};
    ScriptObjectMethod<void()> onDestroyed{this, "onDestroyed"};
    ScriptObjectMethod<void(ValueList)> Init{this, "Init"};
    ScriptObjectMethod<void(Ostra::Value)> SetParam{this, "SetParam"};
    ScriptObjectMethod<void()> Open{this, "Open"};
    ScriptObjectMethod<void()> GiveUp{this, "GiveUp"};  // called if Open fails
    ScriptObjectMethod<void()> OpenAnimFinished{this, "OpenAnimFinished"};
    ScriptObjectMethod<void()> Close{this, "Close"};
  };
  template <class Method, class... A>
  void forward(Method Proxy::* method, const A&... arguments) {
    // The call may release the module's object. This copy keeps it alive until the call returns.
    if (const std::shared_ptr<Proxy> kept = proxy()) (kept.get()->*method)(arguments...);
  }
  void releaseObject();

private:
  const std::shared_ptr<Proxy>& proxy();

  bool isCreateInstance_ = false;
  std::shared_ptr<Proxy> proxy_;
};

// A screen of the script module. Its class must call InitFinished when the screen can be shown, and SetParamFinsihed
// when it has processed a parameter.
class HotScriptBaseWidgetAdaptor : public IHotScriptBehaviour, public KvLib::BaseWidget {
public:
  void InitFinished() { KvLib::BaseWidget::init(); }
  void SetParamFinsihed() { setParamFinsihed(); }

  void onCreated() override;
  void Open() override;
  void OpenAnimFinished() override { forward(&Proxy::OpenAnimFinished); }

protected:
  void init() override;
  void setParam(const Ostra::Value& param) override;
  void Close() override;
  Ostra::Component& adaptor() override { return *this; }
};

// A component of the script module that isn't a screen. The module's object is notified when the component is created,
// in its first frame, and when it is destroyed.
class HotScriptBehaviourAdaptor : public Component, public IHotScriptBehaviour {
public:
  HotScriptBehaviourAdaptor() = default;
  HotScriptBehaviourAdaptor(const HotScriptBehaviourAdaptor&) = delete;
  void onCreated() override;
  void onStart() override { forward(&Proxy::onStart); }
  void onDestroyed() override;

protected:
  Ostra::Component& adaptor() override { return *this; }
};

// A component of the script module that is also notified of each frame, and when it is enabled and disabled.
class HotScriptIntactBehaviourAdaptor : public HotScriptBehaviourAdaptor {
public:
  void onEnabled() override { forward(&Proxy::onEnabled); }
  void onFrame() override { forward(&Proxy::onFrame); }
  void onDisabled() override { forward(&Proxy::onDisabled); }
};

}  // namespace Ostra::Scripts::HotScript::UI::Adaptor
