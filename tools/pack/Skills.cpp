#include "Packing.h"
#include "abilities/AbilityManagerHelper.h"
#include "abilities/EffectManager.h"
#include "abilities/GameTrigger.h"
#include "abilities/IUnitScene.h"
#include "abilities/UnitHelper.h"
#include "match/NeededAssets.h"
#include "tables/ExcelData.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/SpellTableItem.h"
#include "tables/UserShenqiTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"
#include "world/Files.h"

using namespace Ostra;
using namespace Ostra::GameLib::KvUnit;

namespace {

constexpr const char* kScripts = "GameAssets/TxtData";

// A caster with a friend and one enemy of each kind around it.
class SkillTestScene : public IUnitScene {
public:
  SkillTestScene() {
    caster = put(ObjType::Hero, UnitCamp::Self, {0, 0, 0});
    put(ObjType::Zabing, UnitCamp::Self, {1, 0, 0});
    caster->Target = put(ObjType::Hero, UnitCamp::Enemy, {0, 0, 2});
    put(ObjType::Zabing, UnitCamp::Enemy, {1, 0, 2});
    put(ObjType::Building, UnitCamp::Enemy, {-1, 0, 2});
  }
  ~SkillTestScene() {
    for (const Ref<Unit>& unit : std::vector(units_)) unit->Clear(), destroy(unit->object());
  }
  Ref<Unit> caster;

  bool hasBuffOnOthers() const {
    return std::ranges::any_of(
        units_, [&](const Ref<Unit>& unit) { return unit != caster && !unit->Behaviors().empty(); });
  }

  void AddUnit(Ref<Unit> unit) override { units_.push_back(unit), unit->Init(*this); }
  void RemoveUnit(Ref<Unit> unit) override { std::erase(units_, unit); }
  const std::vector<Ref<Unit>>& SceneUnits() const override { return units_; }
  Ref<Unit> FindBaseObject(int64_t) const override { return {}; }
  bool IsOutSide(vec3) const override { return false; }

  void step() {
    World::current().step(1 / 30.0);
    EffectManager::Inst().Update();
    for (size_t i = 0; i < units_.size(); ++i)
      if (const Ref<Unit> unit = units_[i]) unit->onUpdate();
  }

private:
  Ref<Unit> put(ObjType kind, UnitCamp camp, vec3 place) {
    const Ref<Unit> unit = makeObject("Somebody")->add<Unit>();
    unit->ObjType = kind;
    unit->groupType = camp;
    unit->transform().setPosition(place + vec3(1, 0, 1));
    for (const std::string_view property : PropertyType::allPropertyTypes())
      if (!property.starts_with("Immune")) unit->SetProperty_unknowValueType(property, 1000);
    AddUnit(unit);
    return unit;
  }

  std::vector<Ref<Unit>> units_;
};

// Casts the skill and runs all triggers that its buffs wait for. Then casts it again, and kills the caster, if possible
// while other units have its buffs. These buffs must continue without the caster.
void tryOut(SkillTestScene& field, const std::shared_ptr<Ability>& ability) {
  constexpr int kSteps = 45;
  field.caster->AddAbility(ability);
  ability->Run(1, nullptr);
  for (int i = 0; i < kSteps; ++i) field.step();
  for (const auto& trigger : GameTriggerManager::Inst().allGameTrigger) trigger->run();
  for (int i = 0; i < kSteps; ++i) field.step();
  ability->Run(1, nullptr);
  for (int i = 0; i < kSteps && !field.hasBuffOnOthers(); ++i) field.step();
  field.caster->Kill();
  for (int i = 0; i < kSteps; ++i) field.step();
  GameTriggerManager::Inst().Dispose();
}

// Returns a text that is equal for two script expressions with the same content.
std::string contentOf(const KvLisp::NodeRef& node) {
  std::string text = node ? node->String() : "";
  const auto add = [&](const std::vector<KvLisp::NodeRef>& nodes) {
    for (const KvLisp::NodeRef& each : nodes) text += contentOf(each);
  };
  if (const auto* list = KvLisp::as<KvLisp::ListNode>(node)) add(list->nodes);
  if (const auto* vector = KvLisp::as<KvLisp::VectorNode>(node)) add(vector->nodes);
  if (const auto* quote = KvLisp::as<KvLisp::QuoteNode>(node)) text += contentOf(quote->Node);
  if (const auto* map = KvLisp::as<KvLisp::MapNode>(node))
    for (const auto& [key, value] : map->Values) text += contentOf(key.node) + contentOf(value);
  return text;
}

class ScriptChecker {
public:
  explicit ScriptChecker(Packing& packing) : packing_(packing) {}

  void read(const std::string& name, void (*add)(const KvLisp::ASTTree&)) {
    const auto path = packing_.content / kScripts / (name + ".txt");
    const auto text = readFile(path);
    if (!text) return packing_.fault(fmt::format("{} is missing, but a table refers to it", path.generic_string()));
    try {
      const size_t earlierFaults = packing_.faults.size();
      const KvLisp::ASTTree tree = KvLisp::RT::LoadASTTreeFromTxt(name, *text);
      if (packing_.faults.size() > earlierFaults) return;  // a bracket is missing, for example
      for (const KvLisp::NodeRef& form : tree.Roots) compare(name, form);
      add(tree);
    } catch (const std::exception& failure) {
      packing_.fault(fmt::format("{}: {}", path.generic_string(), failure.what()));
    }
  }

  // Reports a fault if the script `file` doesn't define this skill of a hero, soldier, building, artefact or tactic.
  void needs(const char* table, std::string_view row, std::string_view file, std::string_view skill) {
    const SkillBasicTableItem* const found = ExcelData::GetSkillBasicDic().find(skill);
    const auto defined = skills_.find(file);
    if (!found || defined == skills_.end() || defined->second.contains(std::string(found->SkillEffectGroupID))) return;
    packing_.fault(fmt::format("tables/{}.tsv: {} has the skill {}, but {}/{}.txt doesn't define \"{}\"", table, row,
        skill, kScripts, file, found->SkillEffectGroupID));
  }

private:
  struct Definition {
    std::string text, file;
  };
  Packing& packing_;
  std::map<std::string, std::set<std::string>, std::less<>> skills_;  // skills that each file defines
  std::map<std::string, Definition> known_;

  // Reports a fault if two files define the same name differently. All scripts of a battle share one set of names, so
  // only one of the definitions would count.
  void define(const std::string& file, const std::string& what, const KvLisp::NodeRef& form) {
    const auto [known, isNew] = known_.try_emplace(what, Definition{contentOf(form), file});
    if (!isNew && known->second.text != contentOf(form))
      scriptFault(form, fmt::format("{} is defined differently in {}.txt", what, known->second.file));
  }

  void compare(const std::string& file, const KvLisp::NodeRef& form) {
    const auto* const list = KvLisp::as<KvLisp::ListNode>(form);
    if (!list || list->nodes.empty()) return;
    const auto* const function = KvLisp::as<KvLisp::SymbolNode>(list->nodes[0]);
    if (!function) return;
    const std::string_view name = function->Val.text();
    if (name == "do") {
      for (const KvLisp::NodeRef& each : list->nodes) compare(file, each);
      return;
    }
    if (name == "def") {
      const auto* const defined = list->nodes.size() == 3 ? KvLisp::as<KvLisp::SymbolNode>(list->nodes[1]) : nullptr;
      if (defined) define(file, fmt::format("(def {} ...)", defined->Val.text()), list->nodes[2]);
      return;
    }
    for (size_t i = 1; i + 1 < list->nodes.size(); i += 2) {
      const auto* const key = KvLisp::as<KvLisp::StringNode>(list->nodes[i]);
      if (!key) return;
      define(file, fmt::format("({} \"{}\" ...)", name, key->Val.text()), list->nodes[i + 1]);
      if (name == "Effects" || name == "Spells") skills_[file].emplace(key->Val.text());
    }
  }
};

}  // namespace

// Casts each skill among friends and enemies. If its script uses something that doesn't exist, that is a fault.
void packSkills(Packing& packing) {
  TableFiles tables;
  for (const auto& [place, bytes] : packing.files)
    if (place.parent_path() == "GameAssets/ExcelData")
      tables[place.stem()] = std::make_shared<const std::string>(bytes);
  ExcelData::LoadAllLocalData(tables);

  const auto listening = packing.listen(kScripts);
  const size_t earlierFaults = packing.faults.size();
  ScriptChecker scripts(packing);
  std::set<std::string> units, tactics;
  const auto take = [](std::set<std::string>& names, const auto& table) {
    for (const auto& row : table)
      if (!row.SkillFileName.empty()) names.emplace(row.SkillFileName);
  };
  take(tactics, ExcelData::GetSpellDic());
  take(units, ExcelData::GetheroDic());
  take(units, ExcelData::GetunitDic());
  take(units, ExcelData::GetbuildingsDic());
  take(units, ExcelData::GetUserShenqiDic());

  UnitHelper::begin();
  std::vector<KvLisp::NodeRef> called;  // names of all functions that the scripts call
  KvLisp::RT::DefineMacro([&](KvLisp::ASTNode& node, KvLisp::ASTNode*) {
    if (node.NodeType != KvLisp::ASTNodeType::ListNode) return;
    const auto& form = static_cast<KvLisp::ListNode&>(node).nodes;
    if (!form.empty() && KvLisp::as<KvLisp::SymbolNode>(form[0])) called.push_back(form[0]);
  });
  scripts.read("Validator", UnitHelper::addValidators);
  scripts.read("CommonBehaviors", UnitHelper::addCommonBehaviors);
  for (const std::string& name : tactics) scripts.read(name, UnitHelper::addSkillFile);
  for (const std::string& name : units) scripts.read(name, UnitHelper::addUnitFile);
  if (packing.faults.size() > earlierFaults) return UnitHelper::Clear();  // otherwise each skill of the file is a fault

  for (const SpellTableItem& row : ExcelData::GetSpellDic())
    scripts.needs("Spell", row.ListID, row.SkillFileName, row.SkillName);
  for (const heroTableItem& row : ExcelData::GetheroDic())
    for (const std::string_view skill : {row.NormalSkills, row.ActiveSkills, row.PassiveSkills, row.ExtraSkills})
      for (int level = 1; ExcelData::GetSkillBasicDic().find(fmt::format("{}{}", skill, level)); ++level)
        scripts.needs("hero", row.ListID, row.SkillFileName, fmt::format("{}{}", skill, level));
  for (const unitTableItem& row : ExcelData::GetunitDic())
    for (const std::string_view skill : {row.AttackSkill, row.PassiveSkill})
      scripts.needs("unit", row.ListID, row.SkillFileName, skill);
  for (const buildingsTableItem& row : ExcelData::GetbuildingsDic())
    scripts.needs("buildings", row.ListID, row.SkillFileName, row.AttackSkill);
  for (const UserShenqiTableItem& row : ExcelData::GetUserShenqiDic())
    scripts.needs("UserShenqi", row.ListID, row.SkillFileName, row.BuildingSkill);
  for (const KvLisp::NodeRef& function : called) {
    const KvLisp::Name& name = KvLisp::as<KvLisp::SymbolNode>(function)->Val;
    // TrackMover isn't a function: EffectMoveUnit evaluates it.
    if (!KvLisp::RT::Main().Find(name) && name.text() != "TrackMover")
      scriptFault(function, fmt::format("there is no function {}", name.text()));
  }

  NeededAssets& needed = neededAssets();
  needed.isOpen = true;
  std::set<std::string> spells;
  const auto guarded = [&](std::string_view row, const auto& make) {
    try {
      SkillTestScene field;
      if (const std::shared_ptr<Ability> ability = make(*field.caster)) tryOut(field, ability);
    } catch (const std::exception& failure) {
      packing.fault(fmt::format("{}: {}: {}", kScripts, row, failure.what()));
    }
  };
  for (const SpellTableItem& spell : ExcelData::GetSpellDic()) {
    spells.emplace(spell.SkillName);
    guarded(spell.ListID, [&](Unit& caster) { return AbilityManagerHelper::CreateBySpellBase(spell, caster); });
  }
  for (const SkillBasicTableItem& row : ExcelData::GetSkillBasicDic())
    if (!spells.contains(std::string(row.ListID)))
      guarded(row.ListID, [&](Unit& caster) { return AbilityManagerHelper::CreateBySkillBase(&row, caster); });
  needed.isOpen = false;

  const auto name = [&](const NeededAssets::Counts& kind, const char* folder) {
    for (const auto& [asset, count] : kind)
      packing.named.try_emplace(
          fmt::format("{}/{}", folder, asset), fmt::format("{}: {}", kScripts, needed.places[asset]));
  };
  name(needed.effects, "ParticleForBattle");
  name(needed.sounds, "Sound");
  name(needed.voices, "Voice");
  UnitHelper::Clear();
}
