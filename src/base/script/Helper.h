#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "reflection/Type.h"
#include "script/ScriptMap.h"
#include "world/Log.h"

namespace Ostra::KvLisp {

// Evaluates scripts for the client's code. Without a context, the main scope is used.
struct Helper {
  // These functions return the value of the first expression in a script, or that of a node.
  static Value EvalValueFromFile(
      const std::string& cljPath, Context* context = nullptr, Unit* src_unit = nullptr, Ability* src_ability = nullptr);
  static Value EvalValueFromTxt(const std::string& fileName, std::string_view txt, Context* context = nullptr,
      Unit* src_unit = nullptr, Ability* src_ability = nullptr);
  static Value EvalValueFromAstNode(const NodeRef& astNode);
  // Evaluates a text like EvalValueFromTxt, but returns a node and doesn't expand macros.
  static NodeRef EvalFormString(std::string_view scriptText, Context* context = nullptr, Unit* src_unit = nullptr,
      Ability* src_ability = nullptr);

  // Returns an option from a script map. A value of another type is logged, and the default is returned. An integer
  // isn't accepted as a float.
  template <class T>
  static T GetMapValue(const std::shared_ptr<ScriptMap>& table, std::string_view keyName, T defaultValue) {
    const Value* value = table ? table->find(keyName) : nullptr;
    if (!value || !*value) return defaultValue;
    try {
      return read<T>(*value);
    } catch (const std::exception& failure) {
      Log::error("Reading the option {}: {}", keyName, failure.what());
      return defaultValue;
    }
  }

  // Writes maps, vectors, texts, 32-bit integers and floats as script text, and an empty value as nil. Other values,
  // such as booleans, become an empty text.
  static std::string DataToLispString(const Value& data);

private:
  // Returns the value as a T. If T points to a base class of the object, the object's MemberTable must name this base
  // class.
  template <class T>
  static T read(const Value& value) {
    if constexpr (Value::IsShared<T>::value) {
      using Target = typename Value::IsShared<T>::Target;
      const AnySharedPointer* const held = value.sharedObject();
      const Type* const type = held && held->type ? Type::of(*held->type) : nullptr;
      if (void* part = type ? type->part(held->object.get(), typeOf<std::remove_const_t<Target>>()) : nullptr)
        return T(held->object, static_cast<Target*>(part));
    }
    return value.as<T>();
  }
};

}  // namespace Ostra::KvLisp
