#pragma once

#include <functional>

#include "script/ASTTree.h"
#include "script/Context.h"
#include "script/HostMap.h"
#include "world/Global.h"

namespace Ostra::KvLisp {

// The run time of the script language: the main scope, loading, evaluation, and nodes as values of the host. Every
// evaluation carries the unit and the ability that act, down to the functions of the host. One thread at a time.
class RT {
public:
  // The functions that all scripts have; none before InitRuntime and after Clear.
  static Global<ContextRef> MainContext;
  static Context& Main();  // throws when there is none
  static void InitRuntime();
  static ContextRef CreateMainContext();
  // The end of a battle: the main scope, all scopes below it and the macros.
  static void Clear();

  // Macros may change each node of a file in place when it is loaded, parents before their children.
  using Macro = std::function<void(ASTNode& node, ASTNode* parent)>;
  static void DefineMacro(Macro macro);
  static void ClearMacros();
  static void ApplyMacro(const NodeRef& node, ASTNode* parentNode);

  static ASTTree LoadASTTree(const std::string& filePath);  // a text asset; throws when there is none
  static ASTTree LoadASTTreeFromTxt(const std::string& fileName, std::string_view txt);

  static void EvaluateTree(const ASTTree& tree, Unit* src_unit = nullptr, Ability* src_ability = nullptr);
  static void EvaluateTree(const ASTTree& tree, Context& context, Unit* src_unit, Ability* src_ability);
  static NodeRef Evaluate(
      const NodeRef& node, Context& context, Unit* src_unit = nullptr, Ability* src_ability = nullptr);
  // For what a form does, not for its value.
  static void Run(const NodeRef& node, Context& context, Unit* src_unit, Ability* src_ability);

  // The value of an evaluated node, for code of the host. Numbers, texts, booleans and vectors are themselves, a map is
  // a std::shared_ptr<HostMap>, a vector a ValueList, a list a std::shared_ptr<HostList>, and quotes and functions stay
  // nodes, see asNode. The scope serves to look symbols up.
  static Value EvalNode(const NodeRef& node, const Context& context);

  // Each fails for any other kind: 1 is no float.
  static int32_t EvalNode_Int(const NodeRef& node);
  static float EvalNode_Float(const NodeRef& node);
  static bool EvalNode_Bool(const NodeRef& node);
  static vec3 EvalNode_Vector3(const NodeRef& node);
  static float EvalNode_IntOrFloat(const NodeRef& node);
};

}  // namespace Ostra::KvLisp
