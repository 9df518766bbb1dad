#include "SkillTest.h"

namespace Ostra::GameLib::KvUnit {
namespace {

// The expected effect of a skill. After the cast, the test measures the value `what` of the units that `side` selects
// for some seconds. `sign`: 1 if the skill raises the value, -1 if it lowers it. For flags such as "Stun", the test
// measures how long the units have the flag.
struct Skill {
  std::string group;
  int levels;
  enum Side { Caster, Friends, Enemies, Tower, Player } side;
  const char* what;
  int sign;
  // An event that the test causes after the cast. Some skills only react to such an event.
  enum Meanwhile { Nothing, IsStruck, Falls, Strikes, Casts } meanwhile = Nothing;

  friend void PrintTo(const Skill& skill, std::ostream* out) { *out << skill.group << ": " << skill.what; }
};

// All skills in the tables, except for the skill of tower guards.
const Skill kSkills[] = {
    {"Skill_yunque_active", 6, Skill::Enemies, "HP", -1},
    {"Skill_shizhu_active", 6, Skill::Enemies, "Ridicule", 1},
    {"Skill_shizhu_active", 6, Skill::Caster, "DamageDerate", 1},
    {"Skill_liehuo_active", 6, Skill::Enemies, "HP", -1},
    {"Skill_baizhi_active", 6, Skill::Friends, "HP", 1},
    {"Skill_zhuifeng_active", 6, Skill::Enemies, "HP", -1},
    {"Skill_tiechui_active", 6, Skill::Tower, "HP", -1},
    {"Skill_hanshuang_active", 6, Skill::Enemies, "Stun", 1},
    {"Skill_hanshuang_active", 6, Skill::Enemies, "MoveSpeed", -1},
    {"Skill_xiaoman_active", 6, Skill::Enemies, "HP", -1},
    {"Skill_xiaoman_active", 6, Skill::Enemies, "Stun", 1},
    {"Skill_moyan_active", 6, Skill::Friends, "AttackPlus", 1},
    {"Skill_feihu_active", 6, Skill::Enemies, "HP", -1},
    {"Skill_feihu_active", 6, Skill::Enemies, "Stun", 1},

    {"Skill_yunque_passive", 6, Skill::Caster, "CritRatePlus", 1},
    {"Skill_shizhu_passive", 6, Skill::Caster, "AttackDerate", 1},
    {"Skill_liehuo_passive", 6, Skill::Caster, "DamagePlus", 1},
    {"Skill_liehuo_passive", 6, Skill::Caster, "DestroyPlus", 1},
    {"Skill_baizhi_passive", 6, Skill::Caster, "TreatmentAbility", 1},
    {"Skill_zhuifeng_passive", 6, Skill::Caster, "MoveSpeed", 1},
    {"Skill_tiechui_passive", 6, Skill::Caster, "MaxHP", 1},
    {"Skill_hanshuang_passive", 6, Skill::Caster, "Crit", 1},
    {"Skill_xiaoman_passive", 6, Skill::Caster, "Invincible", 1, Skill::IsStruck},
    {"Skill_moyan_passive", 6, Skill::Player, "StrategyPoint", 1},
    {"Skill_feihu_passive", 6, Skill::Caster, "FixedDamage", 1},

    {"Skill_yunque_extra", 3, Skill::Enemies, "HP", -1},
    {"Skill_shizhu_extra", 3, Skill::Enemies, "HP", -1, Skill::IsStruck},
    {"Skill_liehuo_extra", 3, Skill::Enemies, "HP", -1},
    {"Skill_baizhi_extra", 3, Skill::Caster, "HP", 1, Skill::Falls},
    {"Skill_zhuifeng_extra", 3, Skill::Caster, "DamagePlus", 1, Skill::Casts},
    {"Skill_zhuifeng_extra", 3, Skill::Caster, "DestroyPlus", 1, Skill::Casts},
    {"Skill_tiechui_extra", 3, Skill::Caster, "DestroyCity", 1},
    {"Skill_hanshuang_extra", 3, Skill::Enemies, "MoveSpeed", -1, Skill::IsStruck},
    {"Skill_xiaoman_extra", 3, Skill::Caster, "Invisible", 1, Skill::IsStruck},
    {"Skill_moyan_extra", 3, Skill::Caster, "Ready", 1},
    {"Skill_feihu_extra", 3, Skill::Caster, "HP", 1, Skill::Strikes},

    {"Skill_Spe_huojian", 5, Skill::Enemies, "HP", -1},
    {"Skill_Spe_zhiliao", 5, Skill::Friends, "HP", 1},
    {"Skill_Spe_hanliu", 5, Skill::Enemies, "MoveSpeed", -1},
    {"Skill_Spe_zhangu", 5, Skill::Friends, "DamagePlus", 1},
    {"Skill_Spe_zhangu", 5, Skill::Friends, "DestroyPlus", 1},
    {"Skill_Spe_dizhen", 5, Skill::Tower, "HP", -1},
    {"Skill_Spe_yinshen", 5, Skill::Friends, "Invisible", 1},
    {"Skill_Spe_yinshen", 1, Skill::Tower, "Stun", 1},
    {"Skill_shenqi", 3, Skill::Friends, "HP", 1},

    {"Skill_yunque_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_shizhu_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_liehuo_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_baizhi_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_zhuifeng_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_tiechui_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_hanshuang_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_xiaoman_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_moyan_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_feihu_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_daodun_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_gongshou_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_qibing_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_changqiang_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_yiguan_normal", 1, Skill::Friends, "HP", 1},
    {"Skill_chongche_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_shibing_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_kulou_normal", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_Tower", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_TowerMachinebow", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_TowerCrossbow", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_Cannon", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_CannonHeavy", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_CannonHeavy", 1, Skill::Enemies, "Stun", 1},
    {"Skill_build_CannonMotar", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_CannonSpeed", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_Magic", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_MagicIce", 1, Skill::Enemies, "MoveSpeed", -1},
    {"Skill_build_MagicIceMotar", 1, Skill::Enemies, "MoveSpeed", -1},
    {"Skill_build_MagicInferno", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_MagicInferno", 1, Skill::Caster, "DamagePlus", 1},
    {"Skill_build_MagicLaser", 1, Skill::Enemies, "HP", -1},
    {"Skill_build_MagicHeal", 1, Skill::Friends, "HP", 1},
};

class SkillsTest : public SkillTest, public testing::WithParamInterface<Skill> {
protected:
  static constexpr int kSeconds = 40;

  // Casts the skill, and returns how much it changes the value `skill.what` in the expected direction, summed over the
  // measured seconds. A wounded friend stands beside the caster. Two enemies and a tower stand in front of it.
  double cast(const Skill& skill, int level) {
    Recorder::Instance().InitRandomSeed(11);
    battleState().StrategyPoint = 0;
    const Ref<Fighter> caster = stand(Camp::Self, 50, "Caster"), friendly = stand(Camp::Self, 49),
                       near = stand(Camp::Enemy, 51.5f), far = stand(Camp::Enemy, 53), tower = stand(Camp::Enemy, 52);
    tower->ObjType = ObjType::Building;
    tower->SetProperty("BattleUnitType", 4);
    tower->transform().setPosition({52, 0, 1});
    for (const Ref<Fighter>& fighter : {caster, friendly, near, far, tower}) {
      for (const auto& [name, value] : {std::pair{"MaxHP", 10'000.0f}, {"HP", 4'800.0f}, {"SecondAttack", 100.0f},
               {"SecondCityAttack", 100.0f}, {"MoveSpeed", 200.0f}})
        fighter->SetProperty(name, value);
      fighter->movement->isCanCrash = false;
    }
    const bool heals = skill.side == Skill::Friends;
    caster->Target = heals ? friendly : skill.side == Skill::Tower ? tower : near;
    // The caster's active skill is on cooldown, because `Skill_moyan_extra` shortens that cooldown.
    caster->ActiveATKAbility = learn(caster, "Skill_yunque_active1");
    caster->ActiveATKAbility->addCoolDownTime = 0;
    near->Target = caster;
    const auto blow = this->skill(near, "(EffectDamage {:AttackValue 20.0})");
    const std::shared_ptr<Ability> own = learn(caster, "Skill_feihu_normal1");
    const auto before = figures(skill, *caster);

    learn(caster, fmt::format("{}{}", skill.group, level))->Run(1, nullptr);
    double sum = 0;
    for (int step = 0; step < kSeconds * 30; ++step) {
      if (step % 15 == 10 && skill.meanwhile == Skill::IsStruck) blow->Run(0, nullptr);
      if (step == 60 && skill.meanwhile == Skill::Falls) caster->BeAttack(near, {.amount = 9999});
      if (step % 60 == 50 && skill.meanwhile == Skill::Strikes) own->Run(0, nullptr);
      if (step == 60 && skill.meanwhile == Skill::Casts) caster->ActiveATKAbility->Run(0, nullptr);
      steps(1);
      sum += skill.sign * (figures(skill, *caster) - before);
    }
    for (const Ref<Fighter>& fighter : {caster, friendly, near, far, tower})
      scene.RemoveUnit(fighter), destroy(fighter->object());
    return sum / 30;
  }

  double figures(const Skill& skill, const Fighter& caster) const {
    if (skill.side == Skill::Player) return battleState().StrategyPoint;
    if (skill.what == std::string_view("Ready")) return caster.ActiveATKAbility->addCoolDownTime;
    double sum = 0;
    for (const Ref<Unit>& unit : scene.SceneUnits()) {
      if (unit == hero || unit == enemy || unit->ObjType == ObjType::Bullet) continue;
      const bool isSelf = unit->groupType == Camp::Self, isTower = unit->ObjType == ObjType::Building;
      const bool isMeant = skill.side == Skill::Caster    ? unit.get() == &caster
                           : skill.side == Skill::Friends ? isSelf && unit.get() != &caster
                           : skill.side == Skill::Tower   ? isTower
                                                          : !isSelf && !isTower;
      if (isMeant) sum += figure(*unit, skill.what);
    }
    return sum;
  }

  static double figure(const Unit& unit, std::string_view what) {
    for (const EnumMember& flag : typeOf<UnitFlag>().enumMembers())
      if (flag.name == what) return unit.GetFlag(static_cast<UnitFlag>(flag.value));
    return unit.GetProperty_float(what);
  }
};

TEST_P(SkillsTest, EachSkillWorksAndGrowsWithItsLevel) {
  // `cast` returns this value if the caster dies after 2 seconds: 4800 HP less in each remaining second.
  constexpr double kFallen = -4800 * (kSeconds - 2);
  double before = GetParam().meanwhile == Skill::Falls ? kFallen : 0.01;
  for (int level = 1; level <= GetParam().levels; ++level) {
    const double now = cast(GetParam(), level);
    EXPECT_GT(now, before) << "level " << level;
    before = now;
  }
}

INSTANTIATE_TEST_SUITE_P(All, SkillsTest, testing::ValuesIn(kSkills),
    [](const auto& test) { return fmt::format("{}_{}_{}", test.param.group, test.param.what, test.index); });

TEST_F(SkillTest, EverySkillOfTheTablesIsTested) {
  std::set<std::string> tried{"Skill_build_Guard"}, all;  // the guard's skill only plays the animation of a shot
  for (const Skill& skill : kSkills) tried.insert(skill.group);
  for (const SkillBasicTableItem& row : ExcelData::GetSkillBasicDic())
    all.insert(row.ListID.str().substr(0, row.ListID.view().find_last_not_of("0123456789") + 1));
  EXPECT_EQ(tried, all);
}

}  // namespace
}  // namespace Ostra::GameLib::KvUnit
