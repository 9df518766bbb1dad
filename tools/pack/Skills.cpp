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

// One who casts, a friend, and an enemy of each kind around them.
class Field : public IUnitScene {
public:
  Field() {
    caster = put(ObjType::Hero, UnitCamp::Self, {0, 0, 0});
    put(ObjType::Zabing, UnitCamp::Self, {1, 0, 0});
    caster->Target = put(ObjType::Hero, UnitCamp::Enemy, {0, 0, 2});
    put(ObjType::Zabing, UnitCamp::Enemy, {1, 0, 2});
    put(ObjType::Building, UnitCamp::Enemy, {-1, 0, 2});
  }
  Ref<Unit> caster;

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

// Casts it, and lets happen what it sets off; then whatever its buffs wait for.
void tryOut(Field& field, const std::shared_ptr<Ability>& ability) {
  constexpr int kSteps = 45;
  field.caster->AddAbility(ability);
  ability->Run(1, nullptr);
  for (int i = 0; i < kSteps; ++i) field.step();
  for (const auto& trigger : GameTriggerManager::Inst().allGameTrigger) trigger->run();
  for (int i = 0; i < kSteps; ++i) field.step();
  for (const Ref<Unit>& unit : std::vector(field.SceneUnits())) unit->Clear();
  GameTriggerManager::Inst().Dispose();
}

struct Scripts {
  Packing& packing;
  std::map<std::string, std::string> files;  // where each skill has to be defined, by its row

  void read(const std::string& name, void (*add)(const KvLisp::ASTTree&)) {
    const auto path = packing.content / kScripts / (name + ".txt");
    const auto text = readFile(path);
    if (!text) return packing.fault(fmt::format("{} is missing, and a table names it", path.generic_string()));
    try {
      add(KvLisp::RT::LoadASTTreeFromTxt(name, *text));
    } catch (const std::exception& failure) {
      packing.fault(fmt::format("{}: {}", path.generic_string(), failure.what()));
    }
  }
};

}  // namespace

// Each skill is cast here once, among friends and enemies: what its script asks for and doesn't exist is a fault.
void packSkills(Packing& packing) {
  TableFiles tables;
  for (const auto& [place, bytes] : packing.files)
    if (place.parent_path() == "GameAssets/ExcelData")
      tables[place.stem()] = std::make_shared<const std::string>(bytes);
  ExcelData::LoadAllLocalData(tables);

  std::set<std::string> said;
  const auto listening = Log::listen(Log::From::MainThread, [&](const LogLine& line) {
    if (line.kind != LogKind::Log && said.insert(line.text).second)
      packing.fault(fmt::format("{}: {}", kScripts, line.text));
  });

  Scripts scripts{packing};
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
  std::vector<KvLisp::NodeRef> called;  // the functions of all forms
  KvLisp::RT::DefineMacro([&](KvLisp::ASTNode& node, KvLisp::ASTNode*) {
    if (node.NodeType != KvLisp::ASTNodeType::ListNode) return;
    const auto& form = static_cast<KvLisp::ListNode&>(node).nodes;
    if (!form.empty() && KvLisp::as<KvLisp::SymbolNode>(form[0])) called.push_back(form[0]);
  });
  scripts.read("Validator", UnitHelper::addValidators);
  scripts.read("CommonBehaviors", UnitHelper::addCommonBehaviors);
  for (const std::string& name : tactics) scripts.read(name, UnitHelper::addSkillFile);
  for (const std::string& name : units) scripts.read(name, UnitHelper::addUnitFile);
  for (const KvLisp::NodeRef& function : called) {
    const KvLisp::Name& name = KvLisp::as<KvLisp::SymbolNode>(function)->Val;
    if (!KvLisp::RT::Main().Find(name) && name.text() != "TrackMover")  // which only movers know
      scriptFault(function, fmt::format("there is no function {}", name.text()));
  }

  Field field;
  NeededAssets& needed = neededAssets();
  needed.isOpen = true;
  std::set<std::string> spells;
  const auto guarded = [&](std::string_view row, const auto& make) {
    try {
      if (const std::shared_ptr<Ability> ability = make()) tryOut(field, ability);
    } catch (const std::exception& failure) {
      packing.fault(fmt::format("{}: {}: {}", kScripts, row, failure.what()));
    }
  };
  for (const SpellTableItem& spell : ExcelData::GetSpellDic()) {
    spells.emplace(spell.SkillName);
    guarded(spell.ListID, [&] { return AbilityManagerHelper::CreateBySpellBase(spell, *field.caster); });
  }
  for (const SkillBasicTableItem& row : ExcelData::GetSkillBasicDic())
    if (!spells.contains(std::string(row.ListID)))
      guarded(row.ListID, [&] { return AbilityManagerHelper::CreateBySkillBase(&row, *field.caster); });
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
