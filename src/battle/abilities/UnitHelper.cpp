#include "abilities/UnitHelper.h"

#include "abilities/AbilityManagerHelper.h"
#include "abilities/Behavior.h"
#include "abilities/EffectManager.h"
#include "abilities/GameTrigger.h"
#include "abilities/UnitManager.h"
#include "abilities/Validator.h"
#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "core/ThreadRun.h"
#include "match/NeededAssets.h"
#include "record/Recorder.h"
#include "tables/ExcelData.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/SpellTableItem.h"

namespace Ostra {

using namespace GameLib::KvUnit;
using KvLisp::ASTTree;
using KvLisp::RT;

void UnitHelper::begin() {
  UnitManager::DefineMacro();
  RT::InitRuntime();
  ScriptBuiltin::defineAll(RT::Main());
  hooks().recordId = [](const Unit& unit) { return unit.GetRecordId(); };
  hooks().recordedRandom = [](int64_t recordId, const std::string& tag) {
    return static_cast<float>(Recorder::Instance().GetRandomValue(recordId, tag));
  };
}

void UnitHelper::addValidators(const ASTTree& file) { ValidatorManager::ValidatorTable->AppendFromRoot(file.root(0)); }
void UnitHelper::addCommonBehaviors(const ASTTree& file) {
  BehaviorManager::BehaviorTable->AppendFromRoot(file.root(0));
}

namespace {

void addFile(const ASTTree& file, ScriptDefinitions& first) {
  first.AppendFromRoot(file.root(0));
  BehaviorManager::BehaviorTable->AppendFromRoot(file.root(1));
  UnitManager::UnitsTable->AppendFromRoot(file.root(2));
}

}  // namespace

void UnitHelper::addSkillFile(const ASTTree& file) { addFile(file, *SpellManager::SpellsTable); }
void UnitHelper::addUnitFile(const ASTTree& file) { addFile(file, EffectManager::Inst().EffectsTable); }

void UnitHelper::Load(Names battleSkillFileNames, Names battleUnitFileNames) {
  begin();
  addValidators(RT::LoadASTTree("Validator"));
  addCommonBehaviors(RT::LoadASTTree("CommonBehaviors"));
  for (const std::string& name : battleSkillFileNames)
    if (!name.empty()) addSkillFile(RT::LoadASTTree(name));
  AddUnitFileNames(battleUnitFileNames);
}

void UnitHelper::AddUnitFileNames(Names battleUnitFileNames) {
  for (const std::string& name : battleUnitFileNames)
    if (!name.empty()) addUnitFile(RT::LoadASTTree(name));
}

namespace {

// Creates each ability for a temporary unit, as the battle will do. While the scripts run, they add the effects and
// sounds that they need to neededAssets().
template <class Make>
void noteAll(UnitHelper::Names rows, const Make& make) {
  NeededAssets& needed = neededAssets();
  auto others = std::exchange(GameTriggerManager::Inst().allGameTrigger, {});
  const Ref<Unit> reader = makeObject("Reader")->add<Unit>();
  needed.isOpen = true;
  for (const std::string& row : rows) {
    std::shared_ptr<Ability> ability;
    EventHelper::Do([&] { ability = make(row, *reader); });
    if (!ability) continue;
    needed.note(&NeededAssets::effects, ability->PreSkillEffectPath, 1);
    needed.note(&NeededAssets::effects, std::string(ability->SkillBase->SpellSecondHintEffect), 1);
  }
  needed.isOpen = false;
  GameTriggerManager::Inst().Dispose();
  GameTriggerManager::Inst().allGameTrigger = std::move(others);
  destroy(reader->object());
}

}  // namespace

void UnitHelper::NoteSkills(Names skillBasicRows) {
  noteAll(skillBasicRows,
      [](const std::string& row, Unit& unit) { return AbilityManagerHelper::CreateBySkillBase(row, unit); });
}

void UnitHelper::NoteSpells(Names spellRows) {
  noteAll(spellRows, [](const std::string& row, Unit& unit) {
    const SpellTableItem* const spell = ExcelData::GetSpellTableItem(row);
    return spell ? AbilityManagerHelper::CreateBySpellBase(*spell, unit) : nullptr;
  });
}

void UnitHelper::Clear() {
  RT::Clear();
  EffectManager::Inst().Clear();
  SpellManager::SpellsTable->clear();
  BehaviorManager::BehaviorTable->clear();
  UnitManager::Clear();
  ValidatorManager::ValidatorTable->clear();
  GameTriggerManager::Inst().Dispose();
  ThreadMainFuns::Instance().ClearAbilityFun();
}

Hook<UnitHelper::SummonSkill>& UnitHelper::initHeroSummonSkill() {
  struct SummonHook {
    Hook<SummonSkill> hook{"skills that summon soldiers"};
  };
  return service<SummonHook>().hook;
}

}  // namespace Ostra
