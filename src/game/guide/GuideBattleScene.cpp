#include "guide/GuideBattleScene.h"

#include "assets/SoundManager.h"
#include "camera/CameraMove.h"
#include "core/FormatText.h"
#include "heroes/HeroDataHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "match/GameBattleHelper.h"
#include "scenes/GameSceneManager.h"
#include "tables/Globals.h"
#include "widgets/SwitchSceneAnim_UseHeros.h"

namespace Ostra {

namespace {

std::string constant(const char* name) { return std::string(Globals::text(name)); }

vec3 pointIn(const std::string& text) {
  const std::vector<std::string> numbers = splitText(text, ',');
  if (numbers.size() != 3) throw Error("'{}' isn't a position: it needs three numbers", text);
  const auto number = [&](size_t i) { return std::strtof(numbers[i].c_str(), nullptr); };
  return {number(0), number(1), number(2)};
}

}  // namespace

GuideBattleData::GuideBattleData() {
  constexpr int64_t kFirstId = 1000;
  for (const std::string& id : splitText(constant("GUIDE_BATTLE_FIRST_HERO"), '#')) {
    const auto hero = HeroDataHelper::FillFromTableDataMonster(id);
    hero->GUID = kFirstId + std::ssize(GuideBattlePlayerHeroList);
    GuideBattlePlayerHeroList.push_back(hero);
  }
  for (const std::string& point : splitText(constant("GUIDE_BATTLE_FIRST_HERO_POS"), '#'))
    GuideBattlePlayerHeroPosList.push_back(pointIn(point));
  if (GuideBattlePlayerHeroPosList.size() < GuideBattlePlayerHeroList.size())
    throw Error("The first battle has {} heroes, but positions for only {}", GuideBattlePlayerHeroList.size(),
        GuideBattlePlayerHeroPosList.size());
}

void GuideBattleScene::open() {
  using Heroes = SwitchSceneAnim::SwitchSceneAnim_UseHerosParam;
  const auto& heroes = GuideBattleData::Instance().GuideBattlePlayerHeroList;
  auto& scenes = KvLib::GameSceneManager::Instance();
  scenes.LoadScene2<GuideBattleScene>(scenes.kHeroes, std::make_shared<Heroes>(heroes),
      GameBattleHelper::FillBattleData_GuideBattleTableItem<BattleSceneParam>(
          BattleModeType::PVE, constant("GUIDE_BATTLE_FIRST_STAGE_ID"), heroes));
}

void GuideBattleScene::load() {
  OnSkillReadyFinish += {this, &GuideBattleScene::handleOnSkillReady};
  CityAttackScene::load();
}

void GuideBattleScene::begin() {
  SoundManager::Instance().PlayMusic("MUSIC_BATTLE", true);
  CityAttackScene::begin();
  const GuideBattleData& guideBattle = GuideBattleData::Instance();
  for (size_t i = 0; i < guideBattle.GuideBattlePlayerHeroList.size(); ++i)
    dropUnit(
        guideBattle.GuideBattlePlayerHeroPosList[i], std::to_string(guideBattle.GuideBattlePlayerHeroList[i]->GUID));
  // Centres the camera on the first hero, so that the fight is visible between the clock and the cards.
  if (!guideBattle.GuideBattlePlayerHeroPosList.empty())
    CameraMove::Instance()->CenterTarget(guideBattle.GuideBattlePlayerHeroPosList.front(), {});
}

void GuideBattleScene::handleOnSkillReady(Ref<Object>) {
  const auto& guide = HotScriptClassMapping::PlayerGuideManager;
  if (readySkills_++ == 0 && guide) guide->StartGuide("1");
}

}  // namespace Ostra
