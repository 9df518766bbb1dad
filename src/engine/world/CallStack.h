#pragma once

#include <string>
#include <vector>

namespace Ostra {

// The call stack, innermost function first. Capturing it takes microseconds, converting it to text milliseconds.
class CallStack {
public:
  CallStack() = default;  // an empty stack
  static CallStack here();

  // Returns one line per function: "    Ostra::Gate::open() (at Gate.cpp:12)". If the program was built without debug
  // information, the file is missing and the line is 0.
  std::string text() const;

private:
  std::vector<const void*> frames_;
};

}  // namespace Ostra
