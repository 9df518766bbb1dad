#include "abilities/ScriptOptions.h"

#include "abilities/EffectManager.h"
#include "abilities/ModificationUnit.h"
#include "abilities/UnitManager.h"
#include "match/NeededAssets.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

namespace {

// Checks a list of words such as "Hero;Soldier". Returns the words that `words` doesn't contain, with a space before
// and after each of them.
std::string unknownIn(const std::string& text, std::string_view words) {
  std::string unknown;
  for (size_t begin = 0; begin < text.size();) {
    const size_t end = std::min(text.find(';', begin), text.size());
    const std::string word = ' ' + text.substr(begin, end - begin) + ' ';
    if (fmt::format(" {} ", words).find(word) == std::string::npos) unknown += word;
    begin = end + 1;
  }
  return unknown;
}

std::string keywordsOf(std::span<const ScriptOptionBase> options) {
  std::string all;
  for (const ScriptOptionBase& option : options) all += fmt::format(" {}", option.keyword);
  return all.empty() ? " none" : all;
}

}  // namespace

void readOptions(void* owner, const char* form, std::span<const ScriptOptionBase> options, const NodeRef& written,
    const BuiltinCallContext& call) {
  const NodeRef held = as<MapNode>(written) ? written : call.evaluate(written);
  const auto* map = as<MapNode>(held);
  if (!map && !options.empty()) {
    if (written || std::ranges::any_of(options, &ScriptOptionBase::isNeeded))
      scriptFault(written, fmt::format("{} needs its options in braces: {{:Keyword value}}", form));
    return;
  }
  if (!map) return;
  for (const auto& [key, value] : map->Values) {
    const auto* keyword = as<KeywordNode>(key.node);
    const auto option = std::ranges::find_if(
        options, [&](const ScriptOptionBase& each) { return keyword && keyword->Val.text() == each.keyword; });
    if (option == options.end()) {
      scriptFault(key.node, fmt::format("{} has no option {}. Its options are{}", form,
                                keyword ? keyword->Val.text() : "without a name", keywordsOf(options)));
      continue;
    }
    const NodeRef node = option->isDynamic ? value : call.evaluate(value);
    if (!node || as<NilNode>(node)) continue;  // an empty value means that the option isn't set
    if (!option->read(owner, node, call))
      scriptFault(
          key.node, fmt::format("{} {} needs {} not {}", form, option->keyword, option->expected, node->String()));
    else if (const auto* text = as<StringNode>(node); text && option->words)
      if (const std::string unknown = unknownIn(text->Val, option->words); !unknown.empty())
        scriptFault(key.node, fmt::format("{} {} can't be{}(use {})", form, option->keyword, unknown, option->words));
  }
  for (const ScriptOptionBase& option : options)
    if (option.isNeeded && std::ranges::none_of(map->Values, [&](const auto& entry) {
          const auto* keyword = as<KeywordNode>(entry.first.node);
          return keyword && keyword->Val.text() == option.keyword;
        }))
      scriptFault(held, fmt::format("{} needs a {}", form, option.keyword));
}

void checkNumbers(const NodeRef& quoted, const Context& asking, const BuiltinCallContext& written) {
  if (!neededAssets().isOpen) return;
  if (const auto* list = as<ListNode>(quoted))
    for (const NodeRef& node : list->nodes) checkNumbers(node, asking, written);
  const auto* symbol = as<SymbolNode>(quoted);
  if (!symbol) return;
  const NodeRef meant = written.context.Find(symbol->Val);
  if ((as<FloatNode>(meant) || as<IntNode>(meant)) && asking.Find(symbol->Val) != meant)
    scriptFault(
        quoted, fmt::format("a quoted form in a buff doesn't see the {} of its skill. Write it without the quote",
                    symbol->Val.text()));
}

bool ScriptOptionType<std::shared_ptr<Effect>>::read(
    const NodeRef& node, std::shared_ptr<Effect>& to, const BuiltinCallContext& call) {
  if (const auto* name = as<StringNode>(node))
    to = EffectManager::Inst().CreateEffect(name->Val.text(), &call.context, call.ability, call.unit);
  else
    to = thingOf<Effect>(node);
  // Returns true even if no effect has this name, because CreateEffect has already logged that error.
  return to || as<StringNode>(node);
}

bool ScriptOptionType<ScriptEffectOrName>::read(
    const NodeRef& node, ScriptEffectOrName& to, const BuiltinCallContext& call) {
  to.effect = thingOf<Effect>(node);
  return to.effect || ScriptOptionType<std::string>::read(node, to.name, call);
}

bool ScriptOptionType<std::shared_ptr<ModificationUnit>>::read(
    const NodeRef& node, std::shared_ptr<ModificationUnit>& to, const BuiltinCallContext&) {
  const auto* map = as<MapNode>(node);
  if (map) to = std::make_shared<ModificationUnit>(*map);
  return map;
}

namespace {

// While scripts are read in advance, notes in neededAssets() that the battle needs two more copies of this asset.
void note(NeededAssets::Counts NeededAssets::* kind, const std::string& name, const NodeRef& node) {
  if (!neededAssets().isOpen) return;
  const auto place = node->Position();
  neededAssets().note(kind, name, 2, place ? place->text() : "");
}

}  // namespace

bool ScriptOptionType<EffectName>::read(const NodeRef& node, EffectName& to, const BuiltinCallContext& call) {
  if (!ScriptOptionType<std::string>::read(node, to.name, call)) return false;
  note(&NeededAssets::effects, to.name, node);
  return true;
}

bool ScriptOptionType<SoundName>::read(const NodeRef& node, SoundName& to, const BuiltinCallContext& call) {
  if (!ScriptOptionType<std::string>::read(node, to.name, call)) return false;
  note(&NeededAssets::sounds, to.name, node);
  return true;
}

bool ScriptOptionType<UnitName>::read(const NodeRef& node, UnitName& to, const BuiltinCallContext& call) {
  if (!ScriptOptionType<std::string>::read(node, to.name, call)) return false;
  if (!neededAssets().isOpen) return true;
  if (UnitManager::UnitsTable->find(to.name))
    note(&NeededAssets::effects, UnitManager::GetPrefabName(to.name), node);
  else
    scriptFault(node, fmt::format("there is no {} among the Units", to.name));
  return true;
}

}  // namespace Ostra::GameLib::KvUnit
