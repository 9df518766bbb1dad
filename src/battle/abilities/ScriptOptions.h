#pragma once

#include <functional>
#include <initializer_list>
#include <span>

#include "abilities/ScriptBuiltin.h"

namespace Ostra::GameLib::KvUnit {

class Effect;
class GameTrigger;
class ModificationUnit;
class Validator;

// Converts the value of a script option to the type T. `read` returns false if the value has another type.
template <class T>
struct ScriptOptionType;

// Logs an error if `quoted` uses a numeric variable of the skill that isn't visible in the scope `asking`. Works only
// while the scripts are read in advance.
void checkNumbers(const NodeRef& quoted, const Context& asking, const BuiltinCallContext& written);

// A script option that is evaluated at each use, because its value can change while the skill runs. Example: :Position
// LastCreateUnit.Position.
template <class T>
class DynamicScriptOption {
public:
  explicit operator bool() const { return bool(form_); }
  // Returns none if the option isn't set, or if its value is null or has the wrong type. `asking` is the scope for
  // quoted expressions.
  std::optional<T> operator()(const BuiltinCallContext& written, Context& asking) const {
    if (!form_) return {};
    NodeRef node = written.evaluate(form_);
    if (const auto* quote = KvLisp::as<KvLisp::QuoteNode>(node)) {
      checkNumbers(quote->Node, asking, written);
      node = KvLisp::RT::Evaluate(quote->Node, asking, written.unit, written.ability);
    }
    T value{};
    if (!node) return {};
    if (ScriptOptionType<T>::read(node, value, written)) return value;
    scriptFault(
        form_, fmt::format("this returns {}, but {} is needed", node->String(), ScriptOptionType<T>::kExpected));
    return {};
  }

private:
  friend struct ScriptOptionType<DynamicScriptOption<T>>;
  NodeRef form_;
};

// A quoted script expression, such as '(LineMover ...). The effect evaluates the expression itself.
struct QuotedForm {
  NodeRef form;
};
// The names of visual effects and sounds have their own types. This lets the client find all assets that a battle
// needs, and load them in advance.
struct EffectName {
  std::string name;
};
struct SoundName {
  std::string name;
};
// The name of a unit that a script file defines under `Units`.
struct UnitName {
  std::string name;
};
struct ScriptEffectOrName {
  std::shared_ptr<Effect> effect;
  std::string name;
};

template <class Node, auto Field, class T>
bool readNode(const NodeRef& node, T& to) {
  const auto* held = KvLisp::as<Node>(node);
  if (held) to = held->*Field;
  return held;
}

template <>
struct ScriptOptionType<float> {
  static constexpr const char* kExpected = "a number with a point, such as 1.0,";
  static bool read(const NodeRef& node, float& to, const BuiltinCallContext&) {
    return readNode<KvLisp::FloatNode, &KvLisp::FloatNode::Value>(node, to);
  }
};
template <>
struct ScriptOptionType<int32_t> {
  static constexpr const char* kExpected = "a whole number";
  static bool read(const NodeRef& node, int32_t& to, const BuiltinCallContext&) {
    return readNode<KvLisp::IntNode, &KvLisp::IntNode::Value>(node, to);
  }
};
template <>
struct ScriptOptionType<bool> {
  static constexpr const char* kExpected = "true or false";
  static bool read(const NodeRef& node, bool& to, const BuiltinCallContext&) {
    return readNode<KvLisp::BoolNode, &KvLisp::BoolNode::Val>(node, to);
  }
};
template <class E>
  requires std::is_enum_v<E>
struct ScriptOptionType<E> {  // scripts write the enum value as a number
  static constexpr const char* kExpected = "a whole number";
  static bool read(const NodeRef& node, E& to, const BuiltinCallContext&) {
    const auto* number = KvLisp::as<KvLisp::IntNode>(node);
    if (number) to = static_cast<E>(number->Value);
    return number;
  }
};
template <>
struct ScriptOptionType<std::string> {
  static constexpr const char* kExpected = "a text in quotation marks";
  static bool read(const NodeRef& node, std::string& to, const BuiltinCallContext&) {
    return readNode<KvLisp::StringNode, &KvLisp::StringNode::Val>(node, to);
  }
};
template <>
struct ScriptOptionType<vec3> {
  static constexpr const char* kExpected = "a place or direction";
  static bool read(const NodeRef& node, vec3& to, const BuiltinCallContext&) {
    return readNode<KvLisp::Vector3Node, &KvLisp::Vector3Node::Value>(node, to);
  }
};
template <>
struct ScriptOptionType<Ref<Unit>> {
  static constexpr const char* kExpected = "a unit";
  static bool read(const NodeRef& node, Ref<Unit>& to, const BuiltinCallContext&) {
    to = unitOf(node);
    // A unit that has left the battle is accepted, too.
    return to || KvLisp::as<KvLisp::ObjectNode>(node);
  }
};
template <>
struct ScriptOptionType<QuotedForm> {
  static constexpr const char* kExpected = "a quoted form, '(...),";
  static bool read(const NodeRef& node, QuotedForm& to, const BuiltinCallContext&) {
    return readNode<KvLisp::QuoteNode, &KvLisp::QuoteNode::Node>(node, to.form);
  }
};
template <class T>
struct ScriptOptionType<std::vector<T>> {
  static constexpr const char* kExpected = "a list in brackets, [...],";
  static bool read(const NodeRef& node, std::vector<T>& to, const BuiltinCallContext& call) {
    const auto* row = KvLisp::as<KvLisp::VectorNode>(node);
    if (!row) return false;
    to.resize(row->nodes.size());
    for (size_t i = 0; i < to.size(); ++i)
      if (!ScriptOptionType<T>::read(row->nodes[i], to[i], call)) {
        scriptFault(node, fmt::format("value {} of the list is not {}", i + 1, ScriptOptionType<T>::kExpected));
        return true;
      }
    return true;
  }
};
// Flags that a buff gives its unit, such as [["Stun"] ["Thorns" 0.2]].
template <>
struct ScriptOptionType<OrderedMap<UnitFlag, ValueList>> {
  static constexpr const char* kExpected = "flags, each in brackets: [[\"Stun\"]],";
  static bool read(const NodeRef& node, OrderedMap<UnitFlag, ValueList>& to, const BuiltinCallContext& call);
};
// A condition of a trigger. Scripts write the name of the condition, or an expression that creates it.
template <>
struct ScriptOptionType<std::shared_ptr<Validator>> {
  static constexpr const char* kExpected = "a condition, or the name of one,";
  static bool read(const NodeRef& node, std::shared_ptr<Validator>& to, const BuiltinCallContext& call);
};
template <class T>
struct ScriptOptionType<std::shared_ptr<T>> {  // for objects that scripts create, such as areas and movers
  static constexpr const char* kExpected = T::kExpected;
  static bool read(const NodeRef& node, std::shared_ptr<T>& to, const BuiltinCallContext&) {
    to = thingOf<T>(node);
    return bool(to);
  }
};
// An effect of a skill or buff. Scripts write the name of the effect, or an expression that creates it.
template <>
struct ScriptOptionType<std::shared_ptr<Effect>> {
  static constexpr const char* kExpected = "an effect, or the name of one,";
  static bool read(const NodeRef& node, std::shared_ptr<Effect>& to, const BuiltinCallContext& call);
};
template <>
struct ScriptOptionType<ScriptEffectOrName> {
  static constexpr const char* kExpected = "an effect, or the name of one,";
  static bool read(const NodeRef& node, ScriptEffectOrName& to, const BuiltinCallContext& call);
};
template <>
struct ScriptOptionType<std::shared_ptr<ModificationUnit>> {
  static constexpr const char* kExpected = "properties in braces, {:HP 1.0},";
  static bool read(const NodeRef& node, std::shared_ptr<ModificationUnit>& to, const BuiltinCallContext& call);
};
template <>
struct ScriptOptionType<EffectName> {
  static constexpr const char* kExpected = "the name of an effect of ParticleForBattle";
  static bool read(const NodeRef& node, EffectName& to, const BuiltinCallContext& call);
};
template <>
struct ScriptOptionType<SoundName> {
  static constexpr const char* kExpected = "the name of a sound";
  static bool read(const NodeRef& node, SoundName& to, const BuiltinCallContext& call);
};
template <>
struct ScriptOptionType<UnitName> {
  static constexpr const char* kExpected = "the name of one of the Units";
  static bool read(const NodeRef& node, UnitName& to, const BuiltinCallContext& call);
};
template <class T>
struct ScriptOptionType<DynamicScriptOption<T>> {
  static constexpr const char* kExpected = "";
  static bool read(const NodeRef& node, DynamicScriptOption<T>& to, const BuiltinCallContext&) {
    return to.form_ = node, true;
  }
};

template <class T>
inline constexpr bool isDynamic = false;
template <class T>
inline constexpr bool isDynamic<DynamicScriptOption<T>> = true;

// An option of a script function, such as :Time.
struct ScriptOptionBase {
  const char* keyword;
  // Allowed words, separated by spaces. The option's value can contain several words, separated by ";".
  const char* words = nullptr;
  bool isNeeded = false;
  const char* expected = "";
  bool isDynamic = false;
  std::function<bool(void* owner, const NodeRef& value, const BuiltinCallContext& call)> read;
};

// Marks a required option: {":Time", &EffectWait::Time, kRequired}.
struct RequiredOption {};
inline constexpr RequiredOption kRequired;

// An option of a script function, such as :Time. The option sets a member of an `Owner`.
template <class Owner>
struct ScriptOption : ScriptOptionBase {
  template <class C, class T>
  ScriptOption(const char* keyword, T C::* field, const char* words = nullptr) : ScriptOptionBase{keyword, words} {
    expected = ScriptOptionType<T>::kExpected;
    isDynamic = KvUnit::isDynamic<T>;
    read = [field](void* owner, const NodeRef& value, const BuiltinCallContext& call) {
      return ScriptOptionType<T>::read(value, static_cast<Owner*>(owner)->*field, call);
    };
  }
  template <class C, class T>
  ScriptOption(const char* keyword, T C::* field, RequiredOption) : ScriptOption(keyword, field) {
    isNeeded = true;
  }
};

// Reads the options of a script function, and sets the members of `owner`. `written` is a map such as {:Time 0.5}, or
// an expression that returns such a map.
void readOptions(void* owner, const char* form, std::span<const ScriptOptionBase> options, const NodeRef& written,
    const BuiltinCallContext& call);

// The options of a script function. Each option sets a member of an Owner. Declare the function and its options after
// the class:
//
//   const EffectFactory<EffectWait> kEffectWait{"EffectWait", {{":Time", &EffectWait::Time, kRequired}}};
//
// An unknown keyword or a value of the wrong type is logged with its position. A member that is a number or a text
// keeps its value then.
template <class Owner>
class ScriptOptions {
public:
  ScriptOptions(std::initializer_list<ScriptOption<Owner>> options) : options_(options.begin(), options.end()) {}
  void read(Owner& owner, const char* form, const BuiltinCallContext& call) const {
    readOptions(&owner, form, options_, call.args.empty() ? NodeRef() : call.args.back(), call);
  }
  bool empty() const { return options_.empty(); }

private:
  std::vector<ScriptOptionBase> options_;
};

}  // namespace Ostra::GameLib::KvUnit
