#include "SkillDemo.h"

#include <filesystem>
#include <limits>
#include <set>

#include "abilities/AbilityManagerHelper.h"
#include "abilities/EffectManager.h"
#include "abilities/GameTrigger.h"
#include "abilities/UnitHelper.h"
#include "assets/PoolManager.h"
#include "fighters/BattleUnits.h"
#include "fighters/FighterDamageVisuals.h"
#include "fighters/Movement.h"
#include "match/BattleState.h"
#include "resources/Resources.h"
#include "tables/ExcelData.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/SpellTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"
#include "units/UnitVisual.h"
#include "world/Files.h"

namespace Ostra {

using namespace GameLib::KvUnit;
using Camp = GameBattle::BaseObject::Camp;

namespace {

namespace fs = std::filesystem;

constexpr const char* kEffects = "content/GameAssets/ParticleForBattle";

std::shared_ptr<Template> look(const std::string& name) {
  const auto found = loadResource<Template>(name);
  return found ? found : throw Error("There is no template '{}'", name);
}

// Returns the model of the skill's owner, which is a hero, a soldier or a tower. Tactics have no owner on the field.
std::shared_ptr<Template> lookOfCaster(const SkillBasicTableItem& skill) {
  if (skill.SkillType == 5) return Template::read("Nobody", JsonObject{{"name", "Nobody"}});
  const std::string_view id = skill.ListID, group = id.substr(0, id.find_last_not_of("0123456789") + 1);
  for (const heroTableItem& hero : ExcelData::GetheroDic())
    for (const std::string_view one : {hero.NormalSkills, hero.ActiveSkills, hero.PassiveSkills, hero.ExtraSkills})
      if (one == group) return look(fmt::format("GameAssets/HeroModel/{}", hero.Model));
  for (const unitTableItem& soldier : ExcelData::GetunitDic())
    if (soldier.AttackSkill == id) return look(fmt::format("GameAssets/UnitModel/{}", soldier.Model));
  return look("Skills/Tower");
}

void readScripts() {
  UnitHelper::Clear();
  UnitHelper::begin();
  const auto read = [](const fs::path& file, void (*add)(const KvLisp::ASTTree&)) {
    add(KvLisp::RT::LoadASTTreeFromTxt(file.stem(), readFile(file).value()));
  };
  const fs::path folder = "content/GameAssets/TxtData";
  read(folder / "Validator.txt", UnitHelper::addValidators);
  read(folder / "CommonBehaviors.txt", UnitHelper::addCommonBehaviors);
  std::set<fs::path> files;
  for (const auto& file : fs::directory_iterator(folder)) files.insert(file.path());
  for (const fs::path& file : files) {
    const std::string name = file.stem();
    if (name.starts_with("spell_")) read(file, UnitHelper::addSkillFile);
    if (!name.starts_with("spell_") && name != "Validator" && name != "CommonBehaviors" && name != "BehaviorTrees")
      read(file, UnitHelper::addUnitFile);
  }
}

// Gives the unit a skill or a tactic. Tactics are created from their rows in the table Spell.
std::shared_ptr<Ability> learn(Unit& unit, const std::string& skill) {
  std::shared_ptr<Ability> ability;
  for (const SpellTableItem& tactic : ExcelData::GetSpellDic())
    if (tactic.SkillName == skill) ability = AbilityManagerHelper::CreateBySpellBase(tactic, unit);
  if (!ability) ability = AbilityManagerHelper::CreateBySkillBase(skill, unit);
  unit.AddAbility(ability);
  return ability;
}

// Returns a unit's stats and flags.
std::vector<std::pair<std::string_view, float>> statsOf(const Unit& unit) {
  std::vector<std::pair<std::string_view, float>> stats;
  for (const std::string_view property : PropertyType::allPropertyTypes())
    stats.emplace_back(property, unit.GetProperty_float(property));
  for (const EnumMember& flag : typeOf<UnitFlag>().enumMembers())
    stats.emplace_back(flag.name, unit.GetFlag(static_cast<UnitFlag>(flag.value)));
  return stats;
}

}  // namespace

SkillDemo::SkillDemo(const std::string& skill)
    : skill_(ExcelData::GetSkillBasicTableItem(skill)), field_(instantiate(*look("Skills/Field"))) {
  if (!skill_) throw Error("The table SkillBasic has no '{}'", skill);
  look_ = lookOfCaster(*skill_);
  for (const auto& file : fs::recursive_directory_iterator(kEffects))
    if (const std::string name = fs::relative(file, kEffects); file.is_regular_file())
      BattleFramework::PoolManager::Instance().AddPool(name.substr(0, name.find('.')),
          look(fmt::format("GameAssets/ParticleForBattle/{}", name.substr(0, name.find('.')))));
  IsInBattle = battleState().IsInBattle = true;
  MaxBattleTime = std::numeric_limits<int16_t>::max();
}

SkillDemo::~SkillDemo() { UnitHelper::Clear(); }

void SkillDemo::onStep() {
  constexpr int kCast = 15;
  // True: a passive or an extra skill. It may react to attacks and hits, so the fighters also use other skills.
  const bool waits = skill_->SkillType == 3 || skill_->SkillType == 4;
  if (step_ == (waits ? 30 * 12 : 30 * 6)) step_ = 0;
  if (step_ == 0) begin();
  const int now = step_++;
  if (waits && now % 30 == 20) reaction_->Run(0, nullptr);
  if (waits && now % 60 == 45) others_[now / 60 % others_.size()]->Run(0, nullptr);
  if (now == kCast) cast_->Run(1, nullptr);
  for (ShownFighter& shown : all_) printChanges(shown, static_cast<float>(now - kCast) / 30);
}

// Prepares the next cast with new fighters. Reads the scripts again, so that changes to them take effect.
void SkillDemo::begin() {
  for (const ShownFighter& shown : all_)
    if (shown.fighter) RemoveUnit(shown.fighter), destroy(shown.fighter->object());
  all_.clear();
  GameTriggerManager::Inst().Dispose();
  readScripts();

  const auto soldier = look("GameAssets/UnitModel/unit_shibing"), friendly = look("GameAssets/UnitModel/unit_gongshou");
  const Ref<Fighter> caster = put("The caster", *look_, Camp::Self, {0, 0, 0}),
                     wounded = put("The friend", *friendly, Camp::Self, {-0.8f, 0, 1}),
                     enemy = put("The enemy", *soldier, Camp::Enemy, {1.5f, 0, 0});
  put("The 2nd enemy", *soldier, Camp::Enemy, {3, 0, -0.5f});
  const Ref<Fighter> tower = put("The tower", *look("Skills/Tower"), Camp::Enemy, {2.8f, 0, 2});
  tower->ObjType = ObjType::Building;
  tower->BlockSize = 1;
  tower->SetProperty("BattleUnitType", 4);

  cast_ = learn(*caster, skill_->ListID.str());
  others_ = {learn(*caster, "Skill_feihu_normal1"), learn(*caster, "Skill_feihu_active1")};
  reaction_ = learn(*enemy, "Skill_shibing_normal1");
  caster->Target = cast_->AbilityCamp == UnitCamp::Self   ? wounded
                   : cast_->AbilityUnitType == "Building" ? tower
                                                          : enemy;
  enemy->Target = caster;
}

Ref<SkillDemo::Fighter> SkillDemo::put(const char* name, const Template& model, Camp camp, vec3 place) {
  const Ref<Object> made = makeObject(name, field_);
  UnitVisual::showSide(*instantiate(model, made), camp == Camp::Enemy);
  const Ref<Fighter> fighter = made->add<Fighter>();
  fighter->ObjType = ObjType::Hero;
  fighter->groupType = camp;
  fighter->transform().setLocalPosition(place);
  fighter->transform().setRotation(quat(glm::radians(vec3(0, camp == Camp::Self ? 90 : -90, 0))));
  for (const std::string_view property : PropertyType::allPropertyTypes())
    fighter->SetProperty_unknowValueType(property, 0);
  for (const auto& [property, value] : {std::pair{"MaxHP", 10'000.0f}, {"HP", 5'000.0f}, {"SecondAttack", 100.0f},
           {"SecondCityAttack", 100.0f}, {"AttackSpeed", 1.0f}, {"AttackDistance", 3.0f}, {"MoveSpeed", 200.0f}})
    fighter->SetProperty(property, value);
  fighter->movement->isCanMove = false;
  fighter->visuals = made->add<GameBattle::FighterDamageVisuals>();
  AddUnit(fighter);
  all_.push_back({fighter, statsOf(*fighter)});
  return fighter;
}

// Prints the fighter's stats that have changed since they were last printed.
void SkillDemo::printChanges(ShownFighter& shown, float seconds) const {
  if (!shown.fighter) return;
  const Stats now = statsOf(*shown.fighter);
  std::string changes;
  for (size_t i = 0; i < now.size(); ++i)
    if (now[i].second != shown.stats[i].second)
      changes += fmt::format("  {} {:g} -> {:g}", now[i].first, shown.stats[i].second, now[i].second);
  if (!changes.empty()) fmt::print("{:5.2f} s  {:14}{}\n", seconds, shown.fighter->object().name, changes);
  shown.stats = now;
}

}  // namespace Ostra
