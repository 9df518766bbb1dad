#include "hotscript/HotScriptAdaptors.h"

#include "core/EventHelper.h"
#include "hotscript/HotScriptManager.h"
#include "hotscript/PlainMessage.h"

namespace Ostra::Scripts::HotScript::UI::Adaptor {

namespace {

bool hasModule() { return HotScriptManager::Instance().appdomain() != nullptr; }

}  // namespace

const std::shared_ptr<IHotScriptBehaviour::Face>& IHotScriptBehaviour::face() {
  if (isCreateInstance_) return face_;
  if (targetClassFullName.empty()) {
    EventHelper::DoException("{}未指定关联类名!!", adaptor().object().name);
    return face_;
  }
  isCreateInstance_ = true;
  const auto& domain = HotScriptManager::Instance().appdomain();
  if (const HotObject made = domain ? domain->create(targetClassFullName) : HotObject())
    face_ = std::make_shared<Face>(made);
  else
    EventHelper::DoException("{}创建失败!!", targetClassFullName);
  return face_;
}

HotObject IHotScriptBehaviour::Instance() { return face() ? face_->instance() : HotObject(); }
void IHotScriptBehaviour::AdaptorInitBehaviour() { forward(&Face::InitBehaviour, Ref<Component>(adaptor())); }
void IHotScriptBehaviour::AdaptorDisposeBehaviour() { forward(&Face::DisposeBehaviour); }
void IHotScriptBehaviour::end() { face_ = nullptr; }

void HotScriptBaseWidgetAdaptor::onCreated() {
  if (hasModule()) AdaptorInitBehaviour();
}

void HotScriptBaseWidgetAdaptor::init() {
  const bool isPlain = !hasModule() && !args.empty() && showPlainMessage(*this, args.front());
  isPlain ? KvLib::BaseWidget::init() : forward(&Face::Init, args);
}

void HotScriptBaseWidgetAdaptor::setParam(const Ostra::Value& param) {
  const bool isPlain = !hasModule() && showPlainMessage(*this, param);
  isPlain ? setParamFinsihed() : forward(&Face::SetParam, param);
}

void HotScriptBaseWidgetAdaptor::Close() {
  EventHelper::Do([this] { forward(&Face::Close); });
  EventHelper::Do([this] { AdaptorDisposeBehaviour(); });
  end();
}

void HotScriptBehaviourAdaptor::onCreated() {
  AdaptorInitBehaviour();
  forward(&Face::onCreated);
}

void HotScriptBehaviourAdaptor::onDestroyed() {
  EventHelper::Do([this] { forward(&Face::onDestroyed); });
  EventHelper::Do([this] { AdaptorDisposeBehaviour(); });
  end();
}

const DescribedEnum<ObjectNodeType> kObjectNodeType = {
    {"Object", ObjectNodeType::Object},
    {"GameObject", ObjectNodeType::GameObject},
    {"Component", ObjectNodeType::Component},
    {"HotBehaviour", ObjectNodeType::HotBehaviour},
    {"Sprite", ObjectNodeType::Sprite},
    {"Boolean", ObjectNodeType::Boolean},
    {"Integer", ObjectNodeType::Integer},
    {"Float", ObjectNodeType::Float},
    {"String", ObjectNodeType::String},
    {"Color", ObjectNodeType::Color},
    {"Vector2", ObjectNodeType::Vector2},
    {"Vector3", ObjectNodeType::Vector3},
    {"Vector4", ObjectNodeType::Vector4},
    {"NotSupport", ObjectNodeType::NotSupport},
};
const Described<ObjectNode> kObjectNode = {
    {"Name", &ObjectNode::Name},
    {"Type", &ObjectNode::Type},
    {"Object", &ObjectNode::Object},
    {"Sprite", &ObjectNode::Sprite},
    {"Value", &ObjectNode::Value},
};
const Described<ObjectNodeArray> kObjectNodeArray = {
    {"ObjectNodeList", &ObjectNodeArray::ObjectNodeList},
    {"Add", &ObjectNodeArray::Add},
    {"Clear", &ObjectNodeArray::Clear},
    {"Item", &ObjectNodeArray::Item},
    {"Count", &ObjectNodeArray::Count},
};

const Described<IHotScriptBehaviour> kIHotScriptBehaviour = {
    {"targetClassFullName", &IHotScriptBehaviour::targetClassFullName},
    {"nodeList", &IHotScriptBehaviour::nodeList},
    {"Instance", &IHotScriptBehaviour::Instance},
};
const Described<HotScriptBehaviourAdaptor, IHotScriptBehaviour> kHotScriptBehaviourAdaptor = {};
const Described<HotScriptIntactBehaviourAdaptor, HotScriptBehaviourAdaptor> kHotScriptIntactBehaviourAdaptor = {};
const Described<HotScriptBaseWidgetAdaptor, KvLib::BaseWidget> kHotScriptBaseWidgetAdaptor = {
    {"targetClassFullName", &HotScriptBaseWidgetAdaptor::targetClassFullName},
    {"nodeList", &HotScriptBaseWidgetAdaptor::nodeList},
    {"Instance", &HotScriptBaseWidgetAdaptor::Instance},
    {"InitFinished", &HotScriptBaseWidgetAdaptor::InitFinished},
    {"SetParamFinsihed", &HotScriptBaseWidgetAdaptor::SetParamFinsihed},
};

}  // namespace Ostra::Scripts::HotScript::UI::Adaptor
