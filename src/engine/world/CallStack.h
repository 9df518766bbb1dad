#pragma once

#include <string>
#include <vector>

namespace Ostra {

// Who called whom, the innermost first. Taking one costs microseconds, its text milliseconds.
class CallStack {
public:
  CallStack() = default;  // of nobody
  static CallStack here();

  // A line a frame: "    Ostra::Gate::open() (at Gate.cpp:12)". Without the names of files where the program has none.
  std::string text() const;

private:
  std::vector<const void*> frames_;
};

}  // namespace Ostra
