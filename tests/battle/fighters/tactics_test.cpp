#include "SiegeTest.h"
#include "abilities/Ability.h"
#include "assets/SoundManager.h"
#include "core/LetterCase.h"

namespace Ostra::GameBattle {
namespace {

// All levels of one tactic have the same sound.
TEST_F(SiegeTest, EachTacticHasItsOwnSound) {
  constexpr int32_t kTacticsAI = 16;
  loadTable("Sound", readFile("content/tables/Sound.tsv").value());
  std::set<std::string> heard;
  for (const char* const tactic : {"huojian", "zhiliao", "hanliu", "zhangu", "dizhen", "yinshen"}) {
    const std::string skill = fmt::format("spell_{}", tactic);
    UnitHelper::addSkillFile(KvLisp::RT::LoadASTTreeFromTxt(
        skill, readFile(fmt::format("content/GameAssets/TxtData/{}.txt", skill)).value()));
    const std::string file = fmt::format("SOUND_SPELL_{}", tactic);
    replaceFile(
        dataFolder() / "package/gameassets/sound" / lowerCase(file), Archive::write({{file + ".wav", wav(0.1)}}));
    const Ref<Fighter> caster = makeFighter(tactic, {5, 5});
    caster->InitAI(kTacticsAI, Kind::Spell, Camp::Self, fmt::format("Spe_{}3", tactic));
    scene.AddUnit(caster);
    caster->ActiveATKAbility->Run(0, nullptr);
    for (const Ref<AudioSource>& source : SoundManager::Instance().object().componentsBelow<AudioSource>(Search::All))
      if (source->isPlaying()) heard.insert(source->clip->name);
    EXPECT_TRUE(heard.contains(file)) << testing::PrintToString(heard);
  }
}

}  // namespace
}  // namespace Ostra::GameBattle
