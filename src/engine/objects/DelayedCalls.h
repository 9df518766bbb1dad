#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "values/Ref.h"

namespace Ostra {

class Component;
class Scope;

// Methods that are called by name after a delay. The calls continue while the object is inactive, and end with the
// component or with their scope.
class DelayedCalls {
public:
  void add(Component& component, std::string method, float seconds, float interval, const Scope* scope);
  void cancel(Component& component, std::string_view method);  // an empty name cancels all calls of the component
  void cancel(const Scope& scope);
  void run();  // called once per frame; makes the calls that are due

private:
  struct Call {
    Ref<Component> component;  // null: the call was made or cancelled, or the component has ended
    std::string method;
    double due = 0;
    double interval = 0;
    uint64_t frame = 0;  // the frame in which the call was added; the call is made in a later frame
    uint64_t scope = 0;
  };
  std::vector<Call> calls_;
};

}  // namespace Ostra
