#include <filesystem>
#include <set>

#include "../PlayerTest.h"
#include "Finger.h"
#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "app/OperatingSystem.h"
#include "boot/ScreenViewer.h"
#include "canvas/Text.h"
#include "hotscript/HotScriptManager.h"
#include "interpreter/ScriptDomain.h"
#include "net/SendJsonDataToServerHelper.h"
#include "objects/ObjectSearch.h"
#include "scenes/GameSceneManager.h"
#include "town/PlayerScene.h"
#include "ui/FrontWindow.h"
#include "ui/Screens.h"
#include "ui/widgets/GameButton.h"
#include "values/Json.h"

namespace Ostra {
namespace {

// Tests the screens in content/GameAssets/GameUI/ except for kSkipped. New screens are tested automatically. Most tests
// open them with the parameters that src/game/boot/ScreenViewer.cpp lists.
class AllScreens : public PlayerTest {
protected:
  void enterRichCity(int32_t hall = 9) { enterCity(writeJson(warrior(riches(hall)))); }

  // Returns a city with many kinds of items and buildings. Its gate is being repaired.
  static JsonObject riches(int32_t hall) {
    const int64_t end =
        (WallTime(std::chrono::sys_days{std::chrono::year{2026} / 3 / 14}) + std::chrono::hours(1)).time_since_epoch() /
        std::chrono::milliseconds(1);
    JsonObject riches = parseJson(kThings, "the player's things").as_object();
    riches["units"] = some(14, {"Uni_daodun", "Uni_gongshou", "Uni_qibing"});
    riches["equipments"] = some(12, {"Equ_longyin", "Equ_chitu", "Equ_taolue", "Equ_yuxi"});
    riches["instances"] = JsonArray{{{"instanceId", 10000}, {"level", hall}},
        {{"codename", "Gate"}, {"pos", {{"x", 2}, {"y", 22}}}, {"endTime", end}},
        {{"codename", "Work"}, {"pos", {{"x", 15}, {"y", 14}}}},
        {{"codename", "Market"}, {"pos", {{"x", 20}, {"y", 14}}}},
        {{"codename", "Altar"}, {"pos", {{"x", 25}, {"y", 14}}}},
        {{"codename", "Tower"}, {"pos", {{"x", 28}, {"y", 26}}}},
        {{"codename", "Draft"}, {"pos", {{"x", 9}, {"y", 14}}}},
        {{"codename", "Shenqi"}, {"pos", {{"x", 9}, {"y", 20}}}}};
    return riches;
  }
  static JsonArray some(size_t count, const std::vector<const char*>& kinds) {
    JsonArray all;
    while (all.size() < count)
      all.push_back({{"instanceId", all.size() + 1}, {"codeName", kinds[all.size() % kinds.size()]}, {"level", 1},
          {"advanceCount", 0}, {"isLock", 0}, {"speciality", JsonArray()}});
    return all;
  }
  static constexpr const char* kThings = R"({"level": 30, "exp": 400000, "gold": 900000, "food": 900000, "gem": 90000,
      "tokens": [{"type": "Tok_1", "num": 90000}, {"type": "Tok_4", "num": 900}, {"type": "Tok_5", "num": 900}],
      "item": {"goods": [{"type": "Ite_peiyang", "num": 50}, {"type": "Ite_miji", "num": 50},
          {"type": "Ite_trainhero_1", "num": 20}, {"type": "Ite_baoxiang_1", "num": 9}, {"type": "Ite_sneak_1", "num": 5},
          {"type": "Ite_unitdraft_1", "num": 30}]},
      "armorFragments": [{"codeName": "Fra_Arm_tou_2", "num": 20}],
      "equipmentFragments": [{"codeName": "Fra_Equ_longyin", "num": 20}],
      "spoils": [{"instanceId": 1000050, "codeName": "Spo_1", "endTime": 0},
          {"instanceId": 1000051, "codeName": "Spo_3", "endTime": 0}],
      "userArmour": {"places": {"1": {"level": 3, "stars": 1, "piece": 5}, "2": {"level": 1, "stars": 0, "piece": 0},
          "3": {"level": 1, "stars": 0, "piece": 0}, "4": {"level": 1, "stars": 0, "piece": 0}},
          "pieces": [{"instanceId": 5, "codeName": "Arm_tou_2"}, {"instanceId": 6, "codeName": "Arm_tou_4"}]}})";

  static std::set<std::string> all() {
    std::set<std::string> ids;
    for (const auto& file : std::filesystem::directory_iterator("content/GameAssets/GameUI")) {
      const std::string name = file.path().filename().string();
      ids.insert(name.substr(0, name.find('.')));
    }
    for (const char* const id : kSkipped) ids.erase(id);
    return ids;
  }

  void rest(int frames = 10) { step(frames); }
  void open(const std::string& id) {
    viewScreen(id, {});
    for (int i = 0; i < 100 && !screens().IsShow(id); ++i) step();
    rest();
    EXPECT_TRUE(screens().IsShow(id));
    if (const Ref<KvLib::BaseWidget> screen = screens().Get(id))
      for (const Ref<Text>& text : screen->object().componentsBelow<Text>(Search::Active)) {
        EXPECT_FALSE(breaksNumber(*text)) << text->object().name << ": " << text->text;
        EXPECT_FALSE(isTooLong(*text)) << text->object().path() << ": " << text->text;
      }
    keepPicture(id);
  }
  // Returns true if a number is split into two lines.
  static bool breaksNumber(Text& text) {
    const std::vector<StyledText::Letter> letters = StyledText(text.text, {}, text.richText).letters;
    const auto isDigit = [&](size_t place) { return letters.at(place).code >= '0' && letters.at(place).code <= '9'; };
    return std::ranges::any_of(text.layout().lines, [&](const TextLayout::Line& line) {
      return line.begin > 0 && line.begin < line.end && isDigit(line.begin - 1) && isDigit(line.begin);
    });
  }
  // Returns true if the text is wider than its rectangle, or has more lines than fit into it.
  static bool isTooLong(Text& text) {
    if (text.fitWidth || text.fitHeight || text.clips) return false;
    const TextLayout& layout = text.layout();
    const Rect room = text.rect();
    return layout.width > room.width + 1 || (layout.lines.size() > 1 && layout.height > room.height + 1);
  }
  // If OSTRA_PICTURES names a folder, saves pictures of the screen on a tablet, a long phone and a desktop. Keeps
  // existing pictures.
  void keepPicture(const std::string& id) {
    const char* const folder = std::getenv("OSTRA_PICTURES");
    if (!folder || std::filesystem::exists(std::filesystem::path(folder) / (id + ".png"))) return;
    for (const auto& [shape, width] : {std::pair{"-4x3", 853}, {"-20x9", 1422}, {"", 1136}})
      savePicture(std::filesystem::path(folder) / (id + shape + ".png"), width);
  }
  // Returns the position of the button that accepts the screen's offer. none: there is no such button, or it can't be
  // tapped.
  static std::optional<vec2> mainButton(const std::string& id) {
    const Ref<KvLib::BaseWidget> screen = screens().Get(id);
    if (!screen) return {};
    for (const Ref<GameButton>& button : screen->object().componentsBelow<GameButton>(Search::Active)) {
      const bool takes = button->object().name == "Button_Take" || button->object().name == "Button_OK";
      if (takes && button->IsButtonEnable && isReached(button->object())) return Finger::middleOf(button->object());
    }
    return {};
  }
  // Returns the position of a button with a name that isn't in `tapped` yet, and adds the name.
  static std::optional<vec2> newButton(const std::string& id, std::set<std::string>& tapped) {
    const Ref<KvLib::BaseWidget> screen = screens().Get(id);
    if (!screen) return {};
    for (const Ref<GameButton>& button : screen->object().componentsBelow<GameButton>(Search::Active))
      if (button->IsButtonEnable && isReached(button->object()) && tapped.insert(button->object().name).second)
        return Finger::middleOf(button->object());
    return {};
  }
  void arrive() {
    rest(30);
    pass(std::chrono::minutes(0));  // waits for the answers to all requests
    rest();
    using enum KvLib::LoadGameSceneStatus;
    waitUntil([] { return KvLib::GameSceneManager::Instance().Status() != Loading; }, "the end of the scene switch");
    rest(30);
  }
  // Returns to the player's city if the last button has led to another scene, and closes the screens in front of `id`.
  void comeBackTo(const std::string& id) {
    arrive();
    const bool isAtHome = PlayerInfo::Instance().IsMyCity() && KvLib::GameSceneManager::Instance().Cur<PlayerScene>();
    if (!isAtHome) {
      CommonMessageHandle::Instance().SendOnC2S_Return_Home();
      arrive();
    }
    // After a failure, the screens may stay open, for example in the login scene. So the number of attempts is limited.
    for (int i = 0; i < 30 && frontWindow() && frontWindow()->TargetUIID() != id; ++i) {
      const std::string front = frontWindow()->TargetUIID();
      press(Key::Escape);
      rest();
      if (kNeedAnswer.contains(front)) screens().Close(front);
    }
  }
  // Taps twice in quick succession, so that the second tap may come before the answer to the first request.
  void tapTwice(vec2 place) {
    for (int i = 0; i < 2; ++i) {
      Finger().click(place);
      frames(10, 1. / 30);
    }
  }
  // Closes the screen, with the back key if possible. The key doesn't close screens that wait for an answer or belong
  // to the scene.
  void close(const std::string& id) {
    for (int i = 0; i < 5 && frontWindow() && !kNeedAnswer.contains(frontWindow()->TargetUIID()); ++i) {
      press(Key::Escape);
      rest();
    }
    screens().Close(id);
    rest();
    EXPECT_FALSE(screens().IsShow(id));
    EXPECT_FALSE(frontWindow()) << frontWindow()->TargetUIID();
  }
  void expectNoFaults() {
    for (const std::string& fault : log.faults()) ADD_FAILURE() << fault;
    log.clear();
    EXPECT_FALSE(service<OperatingSystem>().quitting);
  }

  // Lists the screens of the script module that are still in memory. If a closed screen is among them, it is still
  // referenced, for example by a list of listeners.
  static constexpr const char* kLeakDetector = R"(
      local alive, begin = setmetatable({}, {__mode = "k"}), Screen.InitBehaviour
      function Screen:InitBehaviour(adaptor)
        alive[self] = true
        begin(self, adaptor)
      end
      local Watch = class("Test.Watch")
      function Watch.Alive()
        local names = ""
        for screen in pairs(alive) do names = names .. screen.__name .. " " end
        return names
      end)";
  static std::string leakedScreens() {
    const auto& module = HotScriptManager::Instance().appdomain();
    module->collect();
    return module->invoke("Test.Watch", "Alive").as<std::string>();
  }
  static size_t countObjects() {
    size_t count = 0;
    for (const Ref<Object>& root : rootObjects()) root->walk([&](const Object&) { return ++count > 0; });
    return count;
  }

  // Templates that the tests skip: parts of screens, and screens that the player can't open in the city.
  static constexpr const char* kSkipped[] = {"ItemBox", "ListItemBox", "PlayerHeadItem", "Panel_PlayerMainView",
      "Panel_Spotlight", "Panel_Prelude", "Panel_LoginWindow", "Panel_Login", "Panel_SetName",
      "Dialog_MajiaHeroLevelupInfo", "Panel_MajiaPlayerGuide", "Panel_MajiaMain", "Panel_MajiaBattleOver"};
  inline static const std::set<std::string> kNeedAnswer = {"Panel_Prelude", "Panel_Arena", "Panel_Performing",
      "Panel_Conversation", "Panel_RecorderView", "Panel_PVESelectUnit", "Panel_BattleResultUI", "Panel_RecordResultUI",
      "Panel_SneakView"};
  // Screens that lead to a battle or to another city.
  inline static const std::set<std::string> kOpenOtherScenes = {"Dialog_BuildingBattle", "Dialog_Expedition",
      "Dialog_ExplorerUI", "Dialog_SearchEnemy", "Panel_Duel", "Panel_Rank", "Panel_WorldMap"};
  inline static const std::set<std::string> kEditorScreens = {
      "Dialog_PveEditor", "Panel_EditModel", "Panel_MapGridEdit", "Panel_PVEEditorMainView", "Panel_PVESelectUnit"};
  // Screens with buttons that work only in a scene that the tests don't load, such as the arena.
  inline static const std::set<std::string> kSceneScreens = {
      "Panel_Arena", "Panel_BattleResultUI", "Panel_Performing", "Panel_RecordResultUI", "Panel_SneakView"};
};

// Many screens show things that a new player doesn't have yet. They must still open, except for screens about buildings
// that the player lacks.
TEST_F(AllScreens, ScreensOpenForANewPlayer) {
  const std::set<std::string> later = {"Dialog_GateRepair", "Dialog_ShenqiInfo", "Panel_SpecialShop"};
  enterCity();
  for (const std::string& id : all()) {
    if (screens().IsShow(id) || later.contains(id)) continue;
    SCOPED_TRACE(id);
    open(id);
    close(id);
    expectNoFaults();
  }
}

TEST_F(AllScreens, ClosedScreensAreReleased) {
  enterRichCity();
  const auto visitAll = [this](const std::function<void(const std::string& id)>& visit) {
    for (const std::string& id : all()) {
      if (screens().IsShow(id)) continue;
      SCOPED_TRACE(id);
      visit(id);
      close(id);
      expectNoFaults();
    }
  };
  HotScriptManager::Instance().appdomain()->run(kLeakDetector, "the test");
  open("Dialog_Bag");
  EXPECT_THAT(leakedScreens(), testing::HasSubstr("Dialog_Bag"));
  close("Dialog_Bag");
  size_t before = 0, now = 0;
  for (int round = 0; round < 3; ++round) {  // the first round creates objects that are reused later
    visitAll([this](const std::string& id) { open(id); });
    before = std::exchange(now, countObjects());
  }
  EXPECT_EQ(now, before);
  EXPECT_EQ(leakedScreens(), "");

  visitAll([this](const std::string& id) {
    open(id);
    if (kOpenOtherScenes.contains(id) || kSceneScreens.contains(id)) return;
    if (const auto button = mainButton(id)) tapTwice(*button);
    comeBackTo(id);  // a task in Panel_RandomTask leads to the arena
  });
}

// Opens each screen of the script module without parameters, with an unknown table row, and with the id of a missing
// hero. If the screen reports a fault, its window must not stay open.
TEST_F(AllScreens, ScreensWithInvalidParametersDontStayEmpty) {
  enterRichCity();
  const ValueList kNothing[] = {{}, {"no such row"}, {int64_t{-1}}};
  for (const std::string& id : all()) {
    if (screens().IsShow(id) || !UIIDAttributeManager::Instance().IsHotUI(id)) continue;
    for (const ValueList& nothing : kNothing) {
      SCOPED_TRACE(id);
      screens().Show(id, nothing);
      rest();
      EXPECT_TRUE(log.faults().empty() || !sees(id + "/Button_Close"));
      screens().Close(id);
      rest();
      log.clear();
    }
  }
}

// A screen can also fail when its layout is already complete. It must still close.
TEST_F(AllScreens, FailedScreensClose) {
  enterRichCity();
  HotScriptManager::Instance().appdomain()->run(R"(
      local begin = Screen.InitBehaviour
      function Screen:InitBehaviour(adaptor)
        getmetatable(self).Open = function(_) error("A row is missing") end
        begin(self, adaptor)
      end)",
      "the test");
  for (const std::string& id : all()) {
    const bool isNative = !UIIDAttributeManager::Instance().IsHotUI(id) || id == "Dialog_MatchTipUI";
    if (screens().IsShow(id) || isNative) continue;
    SCOPED_TRACE(id);
    viewScreen(id, {});
    rest();
    EXPECT_FALSE(sees(id + "/Button_Close"));
    EXPECT_TRUE(log.take("A row is missing"));
    screens().Close(id);
    rest();
    log.clear();
  }
}

// Taps the buttons of most screens twice, except for the logout. If several buttons have the same name, taps only one
// of them. If a button opens another screen, also taps the main button there.
TEST_F(AllScreens, EveryButtonOfEachScreenWorks) {
  enterRichCity();
  const Subscription refusals = SendJsonDataToServerHelper::Instance().OnResponseCommandID2Error.add(
      [this](int32_t error) { ADD_FAILURE() << "Refused (" << error << "): " << writeJson(local().requests().back()); });
  HotScriptManager::Instance().appdomain()->run(kLeakDetector, "the test");
  for (const std::string& id : all()) {
    if (screens().IsShow(id) || kSceneScreens.contains(id) || kEditorScreens.contains(id)) continue;
    SCOPED_TRACE(id);
    std::set<std::string> tapped{"Button_Logout"};
    std::optional<vec2> button;
    do {
      if (!screens().IsShow(id)) viewScreen(id, {});
      rest(20);
      if ((button = newButton(id, tapped))) {
        tapTwice(*button);
        rest(30);
        const Ref<KvLib::BaseWidget> opened = frontWindow();
        if (opened && opened->TargetUIID() != id)
          if (const auto next = mainButton(opened->TargetUIID())) tapTwice(*next);
        comeBackTo(id);
      }
      log.take("There is no screen 'Dialog_GateRepair'");  // an earlier tap has finished the repair
      expectNoFaults();
    } while (button);
    screens().Close(id);
  }
  rest();
  const std::string kept = leakedScreens();
  EXPECT_TRUE(kept.empty() || kept == "HotScript.GameModule.Main.UI.Panel_PlayerMainView ") << kept;
}

// If the service refuses a request, the client returns to the login. The old screens must then be closed, and must no
// longer listen to events.
TEST_F(AllScreens, RefusedRequestClosesTheOpenScreen) {
  constexpr const char* kAsk[] = {"Dialog_BuildingUpgrade", "Dialog_HeroAdvance", "Panel_Draft", "Panel_NormalShop",
      "Panel_RandomTask", "Panel_RecruitUI", "Panel_WorldMap"};
  constexpr int32_t kCanBeRaised = 6;
  enterRichCity(kCanBeRaised);
  HotScriptManager::Instance().appdomain()->run(kLeakDetector, "the test");
  for (const std::string id : kAsk) {
    SCOPED_TRACE(id);
    open(id);
    rest(30);
    const auto button = mainButton(id);
    ASSERT_TRUE(button);
    local().add(R"({"when": {"message": "C2S_*"}, "but": {"status": -1}, "times": 1})");
    Finger().click(*button);
    EXPECT_NE(message(), "");
    tap("Dialog_MessageUI/Button_OK");
    waitUntil([this] { return !sees(kLord); }, "the return to the login");
    ASSERT_EQ(goOn(), kInTheGame);
    EXPECT_FALSE(screens().IsShow(id));
    log.clear();
  }
  rest();
  EXPECT_EQ(leakedScreens(), "HotScript.GameModule.Main.UI.Panel_PlayerMainView ");
}

TEST_F(AllScreens, DoubleTapStartsOnlyOneBattle) {
  enterRichCity();
  int arrivals = 0;
  const Subscription arriving =
      KvLib::GameSceneManager::Instance().OnLoadFinished.add([&](KvLib::GameSceneType) { ++arrivals; });
  for (const std::string& id : kOpenOtherScenes) {
    SCOPED_TRACE(id);
    open(id);
    std::optional<vec2> button;
    waitUntil([&] { return bool(button = mainButton(id)); }, "what " + id + " offers");
    arrivals = 0;
    tapTwice(*button);
    waitUntil([&] { return arrivals > 0; }, "the next scene");
    rest(60);
    EXPECT_EQ(arrivals, 1);
    CommonMessageHandle::Instance().SendOnC2S_Return_Home();
    waitUntil([&] { return arrivals > 1 && isInTheGame(); }, "the return to the city");
    screens().CloseByUILayerType(UILayerType::WindowLayer);  // the screen from which the player left the city
    rest();
    expectNoFaults();
  }
}

}  // namespace
}  // namespace Ostra
