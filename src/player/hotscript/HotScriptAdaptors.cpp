#include "hotscript/HotScriptAdaptors.h"

#include "core/EventHelper.h"
#include "hotscript/HotScriptManager.h"
#include "hotscript/PlainMessage.h"

namespace Ostra::Scripts::HotScript::UI::Adaptor {

namespace {

bool hasModule() { return HotScriptManager::Instance().appdomain() != nullptr; }

}  // namespace

const std::shared_ptr<IHotScriptBehaviour::Proxy>& IHotScriptBehaviour::proxy() {
  if (isCreateInstance_) return proxy_;
  if (targetClassFullName.empty()) {
    EventHelper::DoException("{}未指定关联类名!!", adaptor().object().name);
    return proxy_;
  }
  isCreateInstance_ = true;
  const auto& domain = HotScriptManager::Instance().appdomain();
  if (const HotObject made = domain ? domain->create(targetClassFullName) : HotObject())
    proxy_ = std::make_shared<Proxy>(made);
  else
    EventHelper::DoException("{}创建失败!!", targetClassFullName);
  return proxy_;
}

HotObject IHotScriptBehaviour::Instance() { return proxy() ? proxy_->instance() : HotObject(); }
void IHotScriptBehaviour::AdaptorInitBehaviour() { forward(&Proxy::InitBehaviour, Ref<Component>(adaptor())); }
void IHotScriptBehaviour::AdaptorDisposeBehaviour() { forward(&Proxy::DisposeBehaviour); }
void IHotScriptBehaviour::releaseObject() { proxy_ = nullptr; }

void HotScriptBaseWidgetAdaptor::onCreated() {
  if (hasModule()) AdaptorInitBehaviour();
}

void HotScriptBaseWidgetAdaptor::init() {
  const bool isPlain = !hasModule() && !args.empty() && showPlainMessage(*this, args.front());
  if (isPlain)
    KvLib::BaseWidget::init();
  else
    forward(&Proxy::Init, args);
}

void HotScriptBaseWidgetAdaptor::setParam(const Ostra::Value& param) {
  const bool isPlain = !hasModule() && showPlainMessage(*this, param);
  if (isPlain)
    setParamFinsihed();
  else
    forward(&Proxy::SetParam, param);
}

void HotScriptBaseWidgetAdaptor::Open() {
  try {
    forward(&Proxy::Open);
  } catch (...) {
    forward(&Proxy::GiveUp);
    throw;
  }
}

void HotScriptBaseWidgetAdaptor::Close() {
  EventHelper::Do([this] { forward(&Proxy::Close); });
  EventHelper::Do([this] { AdaptorDisposeBehaviour(); });
  releaseObject();
}

void HotScriptBehaviourAdaptor::onCreated() {
  AdaptorInitBehaviour();
  forward(&Proxy::onCreated);
}

void HotScriptBehaviourAdaptor::onDestroyed() {
  EventHelper::Do([this] { forward(&Proxy::onDestroyed); });
  EventHelper::Do([this] { AdaptorDisposeBehaviour(); });
  releaseObject();
}

const EnumTable<ObjectNodeType> kObjectNodeType = Members<ObjectNodeType::Object, ObjectNodeType::GameObject,
    ObjectNodeType::Component, ObjectNodeType::HotBehaviour, ObjectNodeType::Sprite, ObjectNodeType::Boolean,
    ObjectNodeType::Integer, ObjectNodeType::Float, ObjectNodeType::String, ObjectNodeType::Color,
    ObjectNodeType::Vector2, ObjectNodeType::Vector3, ObjectNodeType::Vector4, ObjectNodeType::NotSupport>{};
const MemberTable<ObjectNode> kObjectNode =
    Members<&ObjectNode::Name, &ObjectNode::Type, &ObjectNode::Object, &ObjectNode::Sprite, &ObjectNode::Value>{};
const MemberTable<ObjectNodeArray> kObjectNodeArray = Members<&ObjectNodeArray::ObjectNodeList, &ObjectNodeArray::Add,
    &ObjectNodeArray::Clear, &ObjectNodeArray::Item, &ObjectNodeArray::Count>{};

const MemberTable<IHotScriptBehaviour> kIHotScriptBehaviour = {
    Members<&IHotScriptBehaviour::targetClassFullName, &IHotScriptBehaviour::nodeList,
        &IHotScriptBehaviour::Instance>{},
    {"TargetClassFullName", &IHotScriptBehaviour::targetClassFullName},
    {"NodeList", &IHotScriptBehaviour::nodeList},
};
const MemberTable<HotScriptBehaviourAdaptor, IHotScriptBehaviour> kHotScriptBehaviourAdaptor = {};
const MemberTable<HotScriptIntactBehaviourAdaptor, HotScriptBehaviourAdaptor> kHotScriptIntactBehaviourAdaptor = {};
const MemberTable<HotScriptBaseWidgetAdaptor, KvLib::BaseWidget> kHotScriptBaseWidgetAdaptor = {
    Members<&HotScriptBaseWidgetAdaptor::targetClassFullName, &HotScriptBaseWidgetAdaptor::nodeList,
        &HotScriptBaseWidgetAdaptor::Instance, &HotScriptBaseWidgetAdaptor::InitFinished,
        &HotScriptBaseWidgetAdaptor::SetParamFinsihed>{},
    {"TargetClassFullName", &HotScriptBaseWidgetAdaptor::targetClassFullName},
    {"NodeList", &HotScriptBaseWidgetAdaptor::nodeList},
};

}  // namespace Ostra::Scripts::HotScript::UI::Adaptor
