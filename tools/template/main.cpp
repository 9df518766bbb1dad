#include "FirstTemplate.h"
#include "values/Error.h"
#include "world/World.h"

using namespace Ostra;

namespace {

// Finds a class by its full name, or by its name without namespaces.
const Type* named(const std::string& name) {
  if (const Type* type = Type::named(name)) return type;
  for (const Type* type : Type::all())
    if (type->name().ends_with("::" + name)) return type;
  return nullptr;
}

}  // namespace

// Writes a draft of a template for a widget class, from the types of its fields:
//
//   build/debug/make_template Panel_LoginWindowScript > content/GameAssets/GameUI/Panel_LoginWindow.template.json
int main(int argc, char** argv) {
  const World world;
  try {
    if (argc != 2) throw Error("Usage: make_template CLASS");
    const Type* widget = named(argv[1]);
    if (!widget) throw Error("The class '{}' doesn't exist or doesn't register its members", argv[1]);
    fmt::print("{}", templateText(firstTemplate(*widget)));
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
