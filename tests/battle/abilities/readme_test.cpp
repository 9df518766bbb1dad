#include "SkillTest.h"

namespace Ostra::GameLib::KvUnit {
namespace {

// Returns the code blocks of the README in their order.
std::vector<std::string> examples() {
  const std::string text = readFile("src/battle/abilities/README.md").value();
  std::vector<std::string> found;
  for (size_t at = text.find("\n```"); at != std::string::npos; at = text.find("\n```", at + 1)) {
    const size_t begin = text.find('\n', at + 1) + 1;
    at = text.find("\n```", begin);
    found.push_back(text.substr(begin, at + 1 - begin));
  }
  return found;
}

// Defines an example of the README and casts its skill.
void cast(size_t example, const char* skill, Fighter& hero) {
  UnitHelper::addUnitFile(KvLisp::RT::LoadASTTreeFromTxt("hero_feihu", examples().at(example)));
  const auto ability = std::make_shared<AbilEffectInstant>();
  ability->Init(hero.UnitContext(), hero);
  ability->SetEffect(EffectManager::Inst().CreateEffect(skill, ability->AbilityContext(), ability.get(), &hero));
  hero.AddAbility(ability);
  ability->Run(0, nullptr);
}

TEST_F(SkillTest, SkillInTheReadmeWorks) {
  hero->transform().setPosition({1, 0, 0});
  cast(0, "Skill_feihu_stamp1", *hero);
  steps(15);
  EXPECT_LT(enemy->HP(), 100);
  EXPECT_EQ(enemy->GetProperty_float("MoveSpeed"), 100);
}

TEST_F(SkillTest, BuffInTheReadmeDamagesItsCarrierEachSecond) {
  hero->Target = enemy;
  cast(4, "Skill_feihu_ignite1", *hero);
  steps(100);
  EXPECT_EQ(enemy->HP(), 100 - 3 * 20);
  EXPECT_EQ(hero->HP(), 100);
}

TEST_F(SkillTest, MistakeInASkillIsReportedAsInTheReadme) {
  std::string skill = examples().at(0);
  const std::string right = "EffectWait {:Time";
  skill.replace(skill.find(right), right.size(), "EffectWait {:Tme");
  UnitHelper::addUnitFile(KvLisp::RT::LoadASTTreeFromTxt("hero_feihu", skill));
  EffectManager::Inst().CreateEffect("Skill_feihu_stamp1", hero->UnitContext(), nullptr, hero.get());
  std::string told;
  for (const std::string& line : log.faults()) told += line + "\n";
  EXPECT_EQ(told, examples().at(3));
  log.clear();
}

}  // namespace
}  // namespace Ostra::GameLib::KvUnit
