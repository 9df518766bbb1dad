#pragma once

#include <functional>

#include "script/ASTTree.h"
#include "script/Context.h"
#include "script/ScriptMap.h"
#include "world/Global.h"

namespace Ostra::KvLisp {

// The run time of the script language: main scope, loading, evaluation, and conversion of values. The acting unit and
// ability are passed through each evaluation to the client's functions. Use it from one thread at a time.
class RT {
public:
  // The main scope. It contains the functions that are available to all scripts. Null before InitRuntime and after
  // Clear.
  static Global<ContextRef> MainContext;
  static Context& Main();  // returns MainContext; throws if it is null
  static void InitRuntime();
  static ContextRef CreateMainContext();
  // Call it after a battle. Clears the main scope, all scopes below it and the macros.
  static void Clear();

  // A macro can change nodes when a script is loaded. Parents are visited before their children.
  using Macro = std::function<void(ASTNode& node, ASTNode* parent)>;
  static void DefineMacro(Macro macro);
  static void ClearMacros();
  static void ApplyMacro(const NodeRef& node, ASTNode* parentNode);

  static ASTTree LoadASTTree(const std::string& filePath);  // loads a text asset; throws if it is missing or empty
  static ASTTree LoadASTTreeFromTxt(const std::string& fileName, std::string_view txt);

  static void EvaluateTree(const ASTTree& tree, Unit* src_unit = nullptr, Ability* src_ability = nullptr);
  static void EvaluateTree(const ASTTree& tree, Context& context, Unit* src_unit, Ability* src_ability);
  static NodeRef Evaluate(
      const NodeRef& node, Context& context, Unit* src_unit = nullptr, Ability* src_ability = nullptr);
  // Evaluates a node and ignores its value.
  static void Run(const NodeRef& node, Context& context, Unit* src_unit, Ability* src_ability);

  // Converts an evaluated node to a value for the client's code. Numbers, texts, booleans and 3D vectors become plain
  // values. A vector becomes a ValueList, a map a std::shared_ptr<ScriptMap>, and a list a std::shared_ptr<ScriptList>.
  // Quotes and functions stay nodes; read them with asNode. Symbols are looked up in `context`.
  static Value EvalNode(const NodeRef& node, const Context& context);

  // Return the value of a node. They throw for a node of another kind. Only EvalNode_IntOrFloat accepts an integer as a
  // float.
  static int32_t EvalNode_Int(const NodeRef& node);
  static float EvalNode_Float(const NodeRef& node);
  static bool EvalNode_Bool(const NodeRef& node);
  static vec3 EvalNode_Vector3(const NodeRef& node);
  static float EvalNode_IntOrFloat(const NodeRef& node);
};

}  // namespace Ostra::KvLisp
