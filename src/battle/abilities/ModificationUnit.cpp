#include "abilities/ModificationUnit.h"

#include "match/NeededAssets.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

ModificationUnit::ModificationUnit(const MapNode& map) {
  for (const auto& [key, value] : map.Values) {
    const auto* keyword = as<KeywordNode>(key.node);
    if (!keyword) {
      scriptFault(key.node, "a property is needed here, such as :HP");
      continue;
    }
    const std::string name = keyword->Val.text().substr(1);
    constexpr std::string_view kActions[] = {"BoxCollider", "Position", "ScaleChange", "ChangeTime", "SkillCD"};
    if (neededAssets().isOpen && !PropertyType::IsPropertyType(name) &&
        std::ranges::find(kActions, name) == std::end(kActions))
      scriptFault(key.node, fmt::format("there is no property {}", name));
    const auto* whole = as<IntNode>(value);
    const auto* number = as<FloatNode>(value);
    const float plain = number ? number->Value : whole ? static_cast<float>(whole->Value) : 0;
    changes_.push_back({name, StatName(name).index, plain, number || whole ? NodeRef() : value});
  }
}

std::vector<std::string> ModificationUnit::names() const {
  std::vector<std::string> names;
  for (const PropertyChange& change : changes_) names.push_back(change.name);
  return names;
}

const ModificationUnit::PropertyChange* ModificationUnit::find(const StatName& name) const {
  for (const PropertyChange& change : changes_)
    if (change.index == name.index && (name.index != StatName::kCount || change.name == name.text)) return &change;
  return nullptr;
}

NodeRef ModificationUnit::GetProperty(const StatName& name) const {
  const PropertyChange* const change = find(name);
  if (!change) return {};
  if (!change->form) return makeNode<FloatNode>(change->number);
  const auto* quote = as<QuoteNode>(change->form);
  if (!quote) return change->form;
  return Unit ? RT::Evaluate(quote->Node, *Unit->UnitContext(), Unit.get(), nullptr) : NodeRef();
}

// A form can read the property that it changes. It then reads the value without this change.
std::optional<float> ModificationUnit::number(const StatName& name) const {
  const PropertyChange* const change = find(name);
  if (!change || change->isComputing) return {};
  if (!change->form) return change->number;
  change->isComputing = true;
  const struct End {
    bool& flag;
    ~End() { flag = false; }
  } end{change->isComputing};
  const NodeRef now = GetProperty(name);
  const auto* const number = as<FloatNode>(now);
  const auto* const whole = as<IntNode>(now);
  if (number || whole) return number ? number->Value : static_cast<float>(whole->Value);
  scriptFault(change->form, fmt::format("the new value of {} must be a number", name.text));
  return {};
}

}  // namespace Ostra::GameLib::KvUnit
