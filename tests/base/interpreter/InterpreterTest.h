#pragma once

#include "WorldTest.h"
#include "interpreter/ScriptDomain.h"

namespace Ostra {

// A table with 62 entries for which Lua computes the length 2^61, because it searches for the end in doubling steps.
inline std::string vastList() {
  std::string list;
  for (int i = 0; i < 62; ++i) list += fmt::format("[1 << {}] = 1, ", i);
  return "{" + list + "}";
}

class InterpreterTest : public WorldTest {
protected:
  std::shared_ptr<ScriptDomain> domain = ScriptDomain::make();

  void run(std::string_view text) { domain->run(text, "Test.lua"); }

  // Returns the value of a Lua expression.
  Value eval(const std::string& expression) {
    run("function answer() return " + expression + " end");
    return domain->global("_G").call("answer");
  }

  // Returns the message of the exception that `work` throws; empty: it throws none.
  template <class Work>
  std::string errorOf(const Work& work) {
    try {
      work();
    } catch (const std::exception& error) {
      return error.what();
    }
    return {};
  }
  std::string errorIn(std::string_view text) {
    return errorOf([&] { run(text); });
  }
};

}  // namespace Ostra
