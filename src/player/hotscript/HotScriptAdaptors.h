#pragma once

#include <optional>

#include "canvas/Image.h"
#include "interpreter/HotProxy.h"
#include "ui/BaseWidget.h"

// Components that stand for classes of the module: a template names the class, and hands it objects and values.
namespace Ostra::Scripts::HotScript::UI::Adaptor {

enum class ObjectNodeType : int32_t {
  Object,
  GameObject,
  Component,
  HotBehaviour,  // another of these adaptors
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
  std::shared_ptr<Ostra::Sprite> Sprite;  // of that kind
  std::string Value;                      // of the kinds from Boolean on
};

struct ObjectNodeArray {
  std::vector<ObjectNode> ObjectNodeList;

  void Add(ObjectNode node) { ObjectNodeList.push_back(std::move(node)); }
  void Clear() { ObjectNodeList.clear(); }
  ObjectNode Item(int32_t index) const { return ObjectNodeList.at(static_cast<size_t>(index)); }
  int32_t Count() const { return static_cast<int32_t>(ObjectNodeList.size()); }
};

// The part that all adaptors share: it makes the object of the module when it is first needed, and hands calls on.
class IHotScriptBehaviour {
public:
  virtual ~IHotScriptBehaviour() = default;

  std::string targetClassFullName;
  ObjectNodeArray nodeList;

  const std::string& TargetClassFullName() const { return targetClassFullName; }
  const ObjectNodeArray& NodeList() const { return nodeList; }
  HotObject Instance();  // none when it can't be made, and after the end

  void AdaptorInitBehaviour();
  void AdaptorDisposeBehaviour();

protected:
  virtual Ostra::Component& adaptor() = 0;

  // What the object may be told. Each is looked up when it is first called.
  struct Proxy : HotProxy {
    using HotProxy::HotProxy;
    HotMethod<void(Ref<Ostra::Component>)> InitBehaviour{this, "InitBehaviour"};
    HotMethod<void()> DisposeBehaviour{this, "DisposeBehaviour"};
    HotMethod<void()> onCreated{this, "onCreated", Domain::kAnyCount};
    HotMethod<void()> onEnabled{this, "onEnabled"};
    HotMethod<void()> onStart{this, "onStart"};
    HotMethod<void()> onFrame{this, "onFrame"};
    HotMethod<void()> onDisabled{this, "onDisabled"};
    HotMethod<void()> onDestroyed{this, "onDestroyed"};
    HotMethod<void(ValueList)> Init{this, "Init"};
    HotMethod<void(Ostra::Value)> SetParam{this, "SetParam"};
    HotMethod<void()> Open{this, "Open"};
    HotMethod<void()> GiveUp{this, "GiveUp"};  // it couldn't be opened
    HotMethod<void()> OpenAnimFinished{this, "OpenAnimFinished"};
    HotMethod<void()> Close{this, "Close"};
  };
  template <class Method, class... A>
  void forward(Method Proxy::* method, const A&... arguments) {
    if (const std::shared_ptr<Proxy> kept = proxy()) (kept.get()->*method)(arguments...);  // it may end itself
  }
  void end();

private:
  const std::shared_ptr<Proxy>& proxy();

  bool isCreateInstance_ = false;
  std::shared_ptr<Proxy> proxy_;
};

// A screen of the module. Its class calls InitFinished when it is ready to be shown, and SetParamFinsihed when it has
// taken a parameter.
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

// Any other behaviour: told of its creation, its first frame and its end.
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

// And of each frame, and when it begins and ceases to run.
class HotScriptIntactBehaviourAdaptor : public HotScriptBehaviourAdaptor {
public:
  void onEnabled() override { forward(&Proxy::onEnabled); }
  void onFrame() override { forward(&Proxy::onFrame); }
  void onDisabled() override { forward(&Proxy::onDisabled); }
};

}  // namespace Ostra::Scripts::HotScript::UI::Adaptor
