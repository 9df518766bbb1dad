#pragma once

#include "WorldTest.h"
#include "interpreter/Domain.h"

namespace Ostra {

// A list of 62 numbers that says it has 2^61: the language looks for the end in steps that double.
inline std::string vastList() {
  std::string list;
  for (int i = 0; i < 62; ++i) list += fmt::format("[1 << {}] = 1, ", i);
  return "{" + list + "}";
}

class InterpreterTest : public WorldTest {
protected:
  std::shared_ptr<Domain> domain = Domain::make();

  void run(std::string_view text) { domain->run(text, "Test.lua"); }

  // What a script answers to: return EXPRESSION.
  Value eval(const std::string& expression) {
    run("function answer() return " + expression + " end");
    return domain->global("_G").call("answer");
  }

  // The message of what it throws; empty when all went well.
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
