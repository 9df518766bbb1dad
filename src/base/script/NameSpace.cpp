#include "script/NameSpace.h"

#include "objects/Object.h"
#include "script/CoreFunction.h"
#include "script/LispError.h"
#include "script/RT.h"

namespace Ostra::KvLisp {

namespace {

NodeRef setAttribute(Args, Context&, Unit*, Ability*) { return {}; }

NodeRef isActive(Args args, Context& context, Unit* src_unit, Ability* src_ability) {
  const auto values = CoreFunction::EvalArgs(args, context, src_unit, src_ability);
  if (values.empty()) throw LispError("g-get-attr: the object is missing");
  const auto object = need<ObjectNode>(values[0], "g-get-attr").Val.as<Ref<Object>>();
  return makeNode<BoolNode>(object && object->activeInTree());
}

}  // namespace

NameSpace::NameSpace(std::string namespaceName)
    : NameSpaceName(std::move(namespaceName)), NameSpaceContext(makeContext(&RT::Main())) {}

NSOstraEngine::NSOstraEngine() {
  ostraNameSpace.NameSpaceContext->Define("g-set-attr", makeNode<FunctionNode>(setAttribute));
  ostraNameSpace.NameSpaceContext->Define("g-get-attr", makeNode<FunctionNode>(isActive));
}

Global<std::vector<std::string>> NameSpaceManager::ProjectFolder;

}  // namespace Ostra::KvLisp
