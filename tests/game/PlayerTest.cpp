#include "PlayerTest.h"

#include "Finger.h"
#include "account/CommonMessageHandle.h"
#include "account/PlayerDataSnapshot.h"
#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "camera/CameraMove.h"
#include "canvas/Text.h"
#include "field/BattleManager.h"
#include "field/BattleScene.h"
#include "fighters/BattleUnits.h"
#include "ground/GridQueries.h"
#include "ground/Ground.h"
#include "guide/GuidePointer.h"
#include "login/Panel_LoginWindowScript.h"
#include "objects/ObjectSearch.h"
#include "scenes/GameSceneManager.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingMenu.h"
#include "town/BuildingObjects.h"
#include "ui/UIManager.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

void PlayerTest::haveRole(int server) {
  local().add(fmt::format(R"([
    {{"when": {{"path": "*/getSysNoticeByServer"}}, "answer": []}},
    {{"when": {{"path": "*/regUserNewJSON"}}, "with": {{"userServers": [{{"serverId": {}, "userName": "{}"}}]}}}},
    {{"when": {{"message": "1"}}, "with": {{"data.city.name": "{}"}}}},
    {{"when": {{"message": "C2S_Return_Home"}}, "with": {{"data.city.name": "{}"}}}}
  ])",
      server, kInTheGame, kInTheGame, kInTheGame));
}

void PlayerTest::enterCity(std::string_view city) {
  haveRole();
  if (!city.empty()) local().player("ann", city);
  start();
  if (const std::string told = goOn(); told != kInTheGame)
    throw Error("The city didn't open. The screen shows the message '{}'", told);
}

JsonObject PlayerTest::tavern(std::initializer_list<const char*> heroes) {
  constexpr int kTavern = 10002;
  JsonArray all;
  for (const char* const name : heroes)
    all.push_back({{"instanceId", all.size() + 1}, {"codeName", name}, {"level", 30}});
  return {{"instanceId", kTavern}, {"heros", all}};
}

JsonObject PlayerTest::warrior(const JsonObject& more) {
  constexpr int kLab = 20000, kInLine = 5;
  JsonArray lineup;
  for (int64_t id = 1; id <= kInLine; ++id)
    lineup.push_back({{"heroId", id}, {"attackIndex", id}, {"pos", {{"x", 0}, {"y", 0}}}});
  const JsonArray tactics{{{"codeName", "Spe_huojian"}, {"level", 1}}};
  JsonArray things{tavern({"Her_yunque", "Her_tiechui", "Her_liehuo", "Her_baizhi", "Her_shizhu", "Her_yunque",
                       "Her_hanshuang", "Her_xiaoman", "Her_moyan"}),
      {{"instanceId", kLab}, {"codename", "TechLab"}, {"level", 1}, {"pos", {{"x", 12}, {"y", 26}}},
          {"techLabLevels", tactics}, {"levelUpCodeName", ""}, {"lasttime", 0}}};
  // The airship (FeiTing). It is required for the search for opponents.
  things.push_back({{"codename", "FeiTing"}, {"pos", {{"x", 33}, {"y", 10}}}});
  const JsonObject attack{{"lineupHeros", lineup}, {"spells", {"Spe_huojian"}}};
  JsonObject player{{"level", 2}, {"exp", 40}, {"instances", things}, {"attackLineup", attack}};
  for (const auto& [key, value] : more) {
    if (key != "instances") {
      player[key] = value;
      continue;
    }
    JsonArray& all = player["instances"].as_array();
    all.insert(all.end(), value.as_array().begin(), value.as_array().end());
  }
  return player;
}

std::string PlayerTest::goOn() {
  constexpr const char *kAccount = "Panel_Login/Input_Name", *kBegin = "Button_BeginGame";
  const auto isTold = [this] {
    return sees("Dialog_MessageUI") || sees("Dialog_MessageUI_01") || sees(kLord) || sees(kHall) || sees(kLayouts);
  };
  waitUntil([&] { return isTold() || isInReach(kAccount) || isInReach(kBegin); }, "the next step into the game");
  if (!isTold() && isInReach(kAccount)) {
    enter(kAccount, "ann");
    enter("Panel_Login/Input_Password", "pw");
    tap("进入游戏");
    waitUntil([&] { return isTold() || isInReach(kBegin); }, "the answer to the login");
  }
  if (!isTold()) {
    const auto window = KvLib::UIManager::Instance().Get<Panel_LoginWindowScript>("Panel_LoginWindow");
    if (!window->Toggle_PrivacyAgreement->isOn()) tap("我已阅读并同意");
    tap(kBegin);
    waitUntil(isTold, "the city or an error message");
  }
  if (sees(kLayouts) || sees(kHall)) return kInTheGame;
  return sees(kLord) ? read(kLord) : message();
}

void PlayerTest::signUp() {
  tap("快速注册");
  waitFor("player1001");
  tap("进入游戏");
  tap("确定");  // closes the notice that appears after the login
  tap("我已阅读并同意");
  tap("开始游戏");
  tap("跳过");  // skips the prelude
  tap("确定");
}

void PlayerTest::comeBack() {
  tap("进入游戏");
  tap("确定");
  tap("开始游戏");
  waitFor(kLord);
}

void PlayerTest::leave() {
  tap("Panel_PlayerMainView/Button_Settings");
  tap("退出登录");
  tap("Dialog_MessageUI/Button_OK");
  waitUntil([this] { return !sees(kLord); }, "the end of the city scene");
}

std::shared_ptr<BattleScene> PlayerTest::battle() { return KvLib::GameSceneManager::Instance().Cur<BattleScene>(); }

vec2 PlayerTest::freeGround() {
  constexpr vec2 kFrom(300, 200), kTo(920, 480);  // the part of the screen without buttons
  constexpr float kStep = 20;
  const auto isFree = [](vec2 pixel) {
    const auto place = CameraMove::Instance()->GetMapPosition(pixel, true);
    return place && GridQueries::CheckPutSoliderStatus(*place) == 0 && battle()->DropInHot(pixel);
  };
  for (vec2 pixel = kFrom; pixel.y < kTo.y; pixel.y += kStep)
    for (pixel.x = kFrom.x; pixel.x < kTo.x; pixel.x += kStep)
      if (isFree(pixel)) return pixel;
  return kFrom;
}

void PlayerTest::attack() {
  constexpr const char* kThroughTheGate = "Button_StartPlunder";
  waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the battlefield");
  const auto areHeroesThere = [this] {
    const bool hasNone = battle()->sceneParam->MaxHeroNumber == 0;  // in some battles the player uses only tactics
    if (!hasNone && GameBattle::battleUnits().Players.empty()) Finger().click(freeGround());
    step(10);
    return hasNone || !GameBattle::battleUnits().Players.empty();
  };
  const bool hasGate = sees(kThroughTheGate);
  if (hasGate) tap(kThroughTheGate);
  if (!hasGate || battle()->sceneParam->BattleSort == BattleSort::HeroBattle)
    waitUntil(areHeroesThere, "heroes on the field");
  waitUntil([] { return battle()->IsInBattle; }, "the fight");
}

void PlayerTest::beatEverybody() {
  step(60);                 // the service rejects a battle that is won at once
  const auto isOver = [] {  // some enemies revive, and others arrive only when the first ones are dead
    if (!battleState().isBattleOver) GameBattle::BattleManager::Instance().KillAllEnemy();
    return battleState().isBattleOver;
  };
  waitUntil(isOver, "the end of the fight");
}

void PlayerTest::win() {
  attack();
  beatEverybody();
  waitFor("Panel_BattleResultUI");
  EXPECT_TRUE(battle()->IsBattleWin) << fmt::format(
      "{} stars after {:.0f} s", battleState().BattleStar, battleState().seconds());
}

void PlayerTest::lose() {
  attack();
  tap("撤退");
  tap("确定");
  waitFor("Panel_BattleResultUI");
  EXPECT_FALSE(battle()->IsBattleWin);
}

void PlayerTest::comeHome() {
  const bool isReplay = battle()->SceneType() == KvLib::GameSceneType::PlunderRecordScene;
  const auto scene = battle()->SceneType();
  const std::string opens = CommonMessageHandle::Instance().ComeBackTo;
  tap(isReplay ? "Panel_RecordResultUI/Button_OK" : "Panel_BattleResultUI/Button_OK");
  if (scene == KvLib::GameSceneType::Arena) tap("Panel_Arena/Button_Home");
  if (scene == KvLib::GameSceneType::PerformingScene) tap("Panel_Performing/Button_Home");
  const auto isHome = [this] {  // the game may show a new hero and a chest before the city
    for (const char* const prize : {"Panel_HeroComes", "Dialog_BoxAward/Button_CanGet"})
      if (isInReach(prize)) tap(prize);
    return isInTheGame();
  };
  waitUntil(isHome, "the return to the city");
  if (opens != "Panel_WorldMap") return;
  waitFor(opens);
  close(opens);
}

std::optional<vec2> PlayerTest::hand() {
  const Ref<GuidePointer> pointer = findComponent<GuidePointer>();
  if (!pointer || !pointer->Image_Hand->object().activeInTree()) return {};
  return Finger::middleOf(pointer->object());
}

void PlayerTest::follow(const std::function<bool()>& isThere, const std::string& what) {
  // The test taps when the tutorial's hand has stayed in place for this number of frames.
  constexpr int kFramesBeforeTap = 20;
  vec2 place{0};
  int stillFor = 0;
  waitUntil(
      [&] {
        if (isThere()) return true;
        const auto shown = hand();
        stillFor = shown && *shown == place ? stillFor + 1 : 0;
        place = shown.value_or(vec2(0));
        if (stillFor < kFramesBeforeTap) return false;
        stillFor = 0;
        Finger().click(place);
        return false;
      },
      what);
}

bool PlayerTest::isRested() {
  const auto& player = PlayerInfo::Pd();
  return player.ap() >= player.max_ap() && player.ep() >= player.max_ep() && player.fp() >= player.max_fp() &&
         std::ranges::all_of(PlayerInfo::Instance().MapRawData()->GetBuildingDatas(),
             [](const auto& building) { return building->is_Creating == 0; });
}

// Returns the player's data, without values that can be different after the next login, such as the time at which a
// mine was last emptied.
Json PlayerTest::playerData() {
  Json all = PlayerDataSnapshot::ToJson();
  for (auto& building : all.at("city").as_object()) building.value().as_object().erase("collected");
  JsonObject& numbers = all.at("properties").at("numbers").as_object();
  numbers.erase("ResetTownHallLevel");  // the town hall's level when the city was last loaded
  numbers.erase("UnitDraft1");          // a new day resets it
  // If the player has stopped the study of a new tactic, the client keeps the tactic at level 0 until the next login.
  JsonObject& tactics = all.at("tactics").as_object();
  for (auto each = tactics.begin(); each != tactics.end();)
    each = each->value() == 0 ? tactics.erase(each) : std::next(each);
  return all;
}

std::string PlayerTest::differences(const Json& now, const Json& before, const std::string& path) {
  if (now == before) return "";
  const JsonObject *const here = now.if_object(), *const there = before.if_object();
  if (!here || !there) return fmt::format("\n{} is {} and was {}", path, writeJson(now), writeJson(before));
  std::string all;
  for (const auto& [key, value] : *here)
    all += differences(
        value, there->contains(key) ? there->at(key) : Json(), fmt::format("{}/{}", path, std::string_view(key)));
  for (const auto& [key, value] : *there)
    if (!here->contains(key)) all += differences(Json(), value, fmt::format("{}/{}", path, std::string_view(key)));
  return all;
}

int32_t PlayerTest::levelOf(const std::string& codeName) {
  return PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName(codeName)->level;
}

Ref<BuildingInfo> PlayerTest::buildingOf(const std::string& codeName) {
  return BuildingObjects::Get(PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName(codeName)->Guid);
}

vec2 PlayerTest::pixelOf(vec2 place) {
  const vec3 point = ground().MapCenter->transform.position() + vec3(place.x, 0, place.y);
  return vec2(CameraMove::Instance()->GetCamera()->worldToScreen(point));
}

void PlayerTest::tapBuilding(const std::string& codeName) {
  const Ref<BuildingInfo> building = buildingOf(codeName);
  const vec3 middle = building->transform().position() + vec3(building->gridW, 0, building->gridH) * 0.5f;
  const auto isSelected = [&] {
    const Ref<BuildingMenu> menu = BuildingMenu::Instance();  // hidden if the building's work has just ended
    return menu && menu->object().active() && BuildingBuilder::Instance()->GetSelectBuilding() == building;
  };
  int drags = 0;
  const auto tapIt = [&] {  // drags the ground until the building is on the screen, then taps it
    // If the building were lower on the screen, the buttons of the main view would cover its menu.
    constexpr vec2 kMiddle(568, 320), kFar(360, 100);
    const vec2 place(CameraMove::Instance()->GetCamera()->worldToScreen(middle));
    const vec2 way = kMiddle - place;
    if (std::abs(way.x) < kFar.x && std::abs(way.y) < kFar.y) return Finger().click(place);
    // A drag that starts on a bubble doesn't move the ground, so each second one starts beside the middle.
    const vec2 start = kMiddle + vec2(drags++ % 2 * 120, 0);
    Finger().drag(start, start + glm::clamp(way, -kFar, kFar));
  };
  waitUntil(
      [&] {  // repeated, because a tap misses the building if the camera is still moving
        if (!isSelected()) tapIt();
        return isSelected();
      },
      codeName + " to be selected");
}

Ref<Object> PlayerTest::buttonOf(const std::string& offer) {
  for (const Ref<Text>& text : findComponents<Text>()) {
    Ref<Object> cell = text->text == offer ? text->object().parent() : nullptr;
    while (cell && !cell->child("Button_Take")) cell = cell->parent();
    const Ref<Object> found = cell ? cell->child("Button_Take") : nullptr;
    if (found && isReached(*found)) return found;
  }
  return {};
}

void PlayerTest::take(const std::string& offer) {
  const std::string kList = "List_Offers", kContent = kList + "/Content";
  vec2 pull(0, 90);
  const auto scrollToTheOffer = [&]() -> Ref<Object> {
    Ref<Object> button = buttonOf(offer);
    if (!button && isInReach(kList)) {
      const vec2 before = Finger::middleOf(kContent);
      Finger().drag(kList, pull);
      frames(10, 0.1);  // waits until the list stands still
      const bool isAtTheEnd = Finger::middleOf(kContent) == before;
      if (isAtTheEnd) pull = -pull;
      button = buttonOf(offer);
    }
    // The service may not have sent the materials for the price yet. So the list stays there until the button is
    // enabled.
    return button && button->component<GameButton>()->IsButtonEnable ? button : nullptr;
  };
  waitFor(kList);
  frames(10, 0.1);
  Finger().click(aim(scrollToTheOffer, offer));
  frames(10, 0.1);
}

void PlayerTest::close(const std::string& screen) {
  tap(screen + "/Button_Close");
  waitUntil([&] { return !sees(screen); }, screen + " to close");
}

void PlayerTest::confirmPlacement() {
  constexpr const char* kShop = "Panel_Shop";
  tap("Panel_BuildMessage/Button_OK");
  waitUntil([&] { return sees(kShop) || isInReach("Panel_PlayerMainView/Button_Build"); }, "the service's answer");
  if (sees(kShop)) close(kShop);
}

void PlayerTest::editACopy() {
  tap("Panel_PlayerMainView/Button_Layout");
  tap("EditIndexChoose/Button_Copy");
  tap("Slot_2/Button_Paste");
  tap("确定");
  tap("Slot_2/Button_Choose");
  tap("EditIndexChoose/Button_Edit");
}

void PlayerTest::recruit() {
  tapBuilding("TrainHero");
  tap("招募");
  tapFirst("Panel_RecruitUI/Box/List_Ways", "Button_Take");
  close("Dialog_HeroDetailInfoUI");
  close("Panel_RecruitUI");
}

}  // namespace Ostra
