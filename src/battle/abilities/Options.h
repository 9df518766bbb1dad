#pragma once

#include <functional>
#include <initializer_list>
#include <span>

#include "abilities/ScriptForm.h"

namespace Ostra::GameLib::KvUnit {

class Effect;
class GameTrigger;
class ModificationUnit;
class Validator;

// What an option can hold. `read` takes it from a node that was evaluated, and is false for one of another kind.
template <class T>
struct OptionKind;

// While skills are tried, logs each of the skill's numbers that a quoted form uses but doesn't see from the scope that
// evaluates it.
void checkNumbers(const NodeRef& quoted, const Context& asking, const FormCall& written);

// One that is reckoned each time it is asked for, since it changes while a skill runs: :Position
// LastCreateUnit.Position A quoted form is evaluated in the scope that asks, any other one in that where it was
// written.
template <class T>
class Later {
public:
  explicit operator bool() const { return bool(form_); }
  // None when there is no such option, or what it gives is of another kind.
  std::optional<T> operator()(const FormCall& written, Context& asking) const {
    if (!form_) return {};
    NodeRef node = written.evaluate(form_);
    if (const auto* quote = KvLisp::as<KvLisp::QuoteNode>(node)) {
      checkNumbers(quote->Node, asking, written);
      node = KvLisp::RT::Evaluate(quote->Node, asking, written.unit, written.ability);
    }
    T value{};
    if (!node) return {};
    if (OptionKind<T>::read(node, value, written)) return value;
    scriptFault(form_, fmt::format("this gives {}, where {} is needed", node->String(), OptionKind<T>::kExpected));
    return {};
  }

private:
  friend struct OptionKind<Later<T>>;
  NodeRef form_;
};

// A form that is not evaluated: '(LineMover ...)
struct Quoted {
  NodeRef form;
};
// A template of ParticleForBattle, a sound and a voice, which are made ready with the battle.
struct EffectName {
  std::string name;
};
struct SoundName {
  std::string name;
};
// One of those that the file defines as Units.
struct UnitName {
  std::string name;
};
struct EffectOrName {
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
struct OptionKind<float> {
  static constexpr const char* kExpected = "a number with a point, such as 1.0,";
  static bool read(const NodeRef& node, float& to, const FormCall&) {
    return readNode<KvLisp::FloatNode, &KvLisp::FloatNode::Value>(node, to);
  }
};
template <>
struct OptionKind<int32_t> {
  static constexpr const char* kExpected = "a whole number";
  static bool read(const NodeRef& node, int32_t& to, const FormCall&) {
    return readNode<KvLisp::IntNode, &KvLisp::IntNode::Value>(node, to);
  }
};
template <>
struct OptionKind<bool> {
  static constexpr const char* kExpected = "true or false";
  static bool read(const NodeRef& node, bool& to, const FormCall&) {
    return readNode<KvLisp::BoolNode, &KvLisp::BoolNode::Val>(node, to);
  }
};
template <class E>
requires std::is_enum_v<E>
struct OptionKind<E> {  // by its number
  static constexpr const char* kExpected = "a whole number";
  static bool read(const NodeRef& node, E& to, const FormCall&) {
    const auto* number = KvLisp::as<KvLisp::IntNode>(node);
    if (number) to = static_cast<E>(number->Value);
    return number;
  }
};
template <>
struct OptionKind<std::string> {
  static constexpr const char* kExpected = "a text in quotation marks";
  static bool read(const NodeRef& node, std::string& to, const FormCall&) {
    return readNode<KvLisp::StringNode, &KvLisp::StringNode::Val>(node, to);
  }
};
template <>
struct OptionKind<vec3> {
  static constexpr const char* kExpected = "a place or direction";
  static bool read(const NodeRef& node, vec3& to, const FormCall&) {
    return readNode<KvLisp::Vector3Node, &KvLisp::Vector3Node::Value>(node, to);
  }
};
template <>
struct OptionKind<Ref<Unit>> {
  static constexpr const char* kExpected = "a unit";
  static bool read(const NodeRef& node, Ref<Unit>& to, const FormCall&) {
    to = unitOf(node);
    return to || KvLisp::as<KvLisp::ObjectNode>(node);  // it may be gone
  }
};
template <>
struct OptionKind<Quoted> {
  static constexpr const char* kExpected = "a quoted form, '(...),";
  static bool read(const NodeRef& node, Quoted& to, const FormCall&) {
    return readNode<KvLisp::QuoteNode, &KvLisp::QuoteNode::Node>(node, to.form);
  }
};
template <class T>
struct OptionKind<std::vector<T>> {
  static constexpr const char* kExpected = "a row in brackets, [...],";
  static bool read(const NodeRef& node, std::vector<T>& to, const FormCall& call) {
    const auto* row = KvLisp::as<KvLisp::VectorNode>(node);
    if (!row) return false;
    to.resize(row->nodes.size());
    for (size_t i = 0; i < to.size(); ++i)
      if (!OptionKind<T>::read(row->nodes[i], to[i], call)) {
        scriptFault(node, fmt::format("number {} of the row is not {}", i + 1, OptionKind<T>::kExpected));
        return true;
      }
    return true;
  }
};
// What a buff makes of its unit: [["Stun"] ["Thorns" 0.2]]
template <>
struct OptionKind<OrderedMap<UnitFlag, ValueList>> {
  static constexpr const char* kExpected = "flags, each in brackets: [[\"Stun\"]],";
  static bool read(const NodeRef& node, OrderedMap<UnitFlag, ValueList>& to, const FormCall& call);
};
// By its name in the file Validator, or written on the spot.
template <>
struct OptionKind<std::shared_ptr<Validator>> {
  static constexpr const char* kExpected = "a condition, or the name of one,";
  static bool read(const NodeRef& node, std::shared_ptr<Validator>& to, const FormCall& call);
};
template <class T>
struct OptionKind<std::shared_ptr<T>> {  // of what forms make: an area, a mover
  static constexpr const char* kExpected = T::kExpected;
  static bool read(const NodeRef& node, std::shared_ptr<T>& to, const FormCall&) {
    to = thingOf<T>(node);
    return bool(to);
  }
};
// By the name of a definition, or written on the spot.
template <>
struct OptionKind<std::shared_ptr<Effect>> {
  static constexpr const char* kExpected = "an effect, or the name of one,";
  static bool read(const NodeRef& node, std::shared_ptr<Effect>& to, const FormCall& call);
};
template <>
struct OptionKind<EffectOrName> {
  static constexpr const char* kExpected = "an effect, or the name of one,";
  static bool read(const NodeRef& node, EffectOrName& to, const FormCall& call);
};
template <>
struct OptionKind<std::shared_ptr<ModificationUnit>> {
  static constexpr const char* kExpected = "properties in braces, {:HP 1.0},";
  static bool read(const NodeRef& node, std::shared_ptr<ModificationUnit>& to, const FormCall& call);
};
template <>
struct OptionKind<EffectName> {
  static constexpr const char* kExpected = "the name of an effect of ParticleForBattle";
  static bool read(const NodeRef& node, EffectName& to, const FormCall& call);
};
template <>
struct OptionKind<SoundName> {
  static constexpr const char* kExpected = "the name of a sound";
  static bool read(const NodeRef& node, SoundName& to, const FormCall& call);
};
template <>
struct OptionKind<UnitName> {
  static constexpr const char* kExpected = "the name of one of the Units";
  static bool read(const NodeRef& node, UnitName& to, const FormCall& call);
};
template <class T>
struct OptionKind<Later<T>> {
  static constexpr const char* kExpected = "";
  static bool read(const NodeRef& node, Later<T>& to, const FormCall&) { return to.form_ = node, true; }
};

template <class T>
inline constexpr bool isLater = false;
template <class T>
inline constexpr bool isLater<Later<T>> = true;

// One keyword of a form, and where it goes.
struct OptionBase {
  const char* keyword;
  const char* words = nullptr;  // all that a text may be, or each part of it between ";"
  bool isNeeded = false;
  const char* expected = "";
  bool isLater = false;
  std::function<bool(void* owner, const NodeRef& value, const FormCall& call)> read;
};

// All that a form can say of an Owner. It stands with the form at the end of the file:
//
//   const EffectForm<EffectWait> kEffectWait{"EffectWait", {{":Time", &EffectWait::time, kNeeded}}};
//
// A keyword that isn't there, or a value of another kind, is logged with its place, and the field keeps what it had.
struct Needed {};
inline constexpr Needed kNeeded;

template <class Owner>
struct Option : OptionBase {
  template <class C, class T>
  Option(const char* keyword, T C::*field, const char* words = nullptr) : OptionBase{keyword, words} {
    expected = OptionKind<T>::kExpected;
    isLater = KvUnit::isLater<T>;
    read = [field](void* owner, const NodeRef& value, const FormCall& call) {
      return OptionKind<T>::read(value, static_cast<Owner*>(owner)->*field, call);
    };
  }
  template <class C, class T>
  Option(const char* keyword, T C::*field, Needed) : Option(keyword, field) {
    isNeeded = true;
  }
};

// `written` is the map {:Time 0.5}, or what gives one.
void readOptions(
    void* owner, const char* form, std::span<const OptionBase> options, const NodeRef& written, const FormCall& call);

template <class Owner>
class Options {
public:
  Options(std::initializer_list<Option<Owner>> options) : options_(options.begin(), options.end()) {}
  void read(Owner& owner, const char* form, const FormCall& call) const {
    readOptions(&owner, form, options_, call.args.empty() ? NodeRef() : call.args.back(), call);
  }
  bool empty() const { return options_.empty(); }

private:
  std::vector<OptionBase> options_;
};

}  // namespace Ostra::GameLib::KvUnit
