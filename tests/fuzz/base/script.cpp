#include "FuzzTarget.h"
#include "script/Helper.h"
#include "script/LispError.h"
#include "script/RT.h"

// Any text must be evaluated and converted, or refused. Afterwards no script node may stay allocated.
void Ostra::tryBytes(std::string_view bytes) {
  using namespace KvLisp;
  RT::InitRuntime();
  try {
    const ASTTree tree = RT::LoadASTTreeFromTxt("fuzz", bytes);
    for (const NodeRef& root : tree.Roots) {
      try {
        Helper::DataToLispString(RT::EvalNode(RT::Evaluate(root, RT::Main()), RT::Main()));
      } catch (const LispError&) {
      }
    }
  } catch (const LispError&) {
  }
  RT::Clear();
  if (ScriptNodePool::inUse() != 0) __builtin_trap();
}
