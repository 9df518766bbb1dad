#include "../ground/GroundTest.h"
#include "camera/CameraMove.h"
#include "camera/CameraShots.h"
#include "canvas/CanvasGroup.h"
#include "core/RunTimer.h"
#include "heroes/HeroData.h"
#include "overlays/FollowObjectManager.h"
#include "overlays/Panel_BloodControllerFollowObject.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "overlays/Panel_BuildTopInfo.h"
#include "overlays/PaoPaoManager.h"
#include "state/PlayerData.h"
#include "tables/ContentTables.h"
#include "tables/heroTableItem.h"
#include "ui/IconSets.h"

namespace Ostra {

class TestHealth : public UnitHealth {
public:
  float hp = 100, most = 100;
  float HP() const override { return hp; }
  float MaxHP() const override { return most; }
  void set(float value) {
    hp = value;
    OnChange();
  }
};

namespace {

using Kind = GameLib::KvUnit::ObjType;
using Camp = GameLib::KvUnit::UnitCamp;
using State = Panel_BloodControllerFollowObject::HeroBloodState;

// Bars, names and bubbles over units and buildings, on a ground of 40 x 40 cells.
class OverlaysTest : public GroundTest {
protected:
  OverlaysTest() {
    loadTables();
    haveIconSets(dataFolder(), {"TokenIcon", "Quality", "Career", "BuildOperatButton", "MapBubbleIcon"});
    screens["Panel_BloodController"] = *readFile("content/GameAssets/GameUI/Panel_BloodController.template.json");
    draw(std::vector<std::string>(40, std::string(40, '.')));
    camera = CameraMove::Instance();
    camera->m_param = makeObject("Param")->add<CameraMoveParam>();
    camera->Init(map->child("MapRoot"));
    CameraShots::Instance()->StartCameraAnimEnd();
    panel = manager().Show<Panel_BloodControllerScript>("Panel_BloodController");
    waitForCamera();
  }

  void waitForCamera() { frames(20, 0.05); }

  Ref<Object> house(float x, float y) {
    const Ref<Object> made = makeObject("House");
    made->transform.setPosition(at(x, y));
    panel->AddFollowObject(made, Kind::Building, Camp::Self);
    itemOf<Panel_BuildingFollowObject>(made).BuildTopInfo->RefreshBubbleStatus(1, "info_tips_01", {}, {}, false);
    FollowObjectManager::Instance().UpdateAllPos();
    return made;
  }
  Ref<Object> fighter(Kind kind, Camp camp, float x, float y) {
    const Ref<Object> made = makeObject("Fighter");
    made->transform.setPosition(at(x, y));
    GameBattle::BaseObject& unit = *made->add<GameBattle::BaseObject>();
    unit.ObjType = kind;
    made->add<TestHealth>();
    panel->AddFollowObject(made, kind, camp);
    panel->GetBloodUIByObj(made)->SetBloodFollowState(State::Battle, kind, camp);
    return made;
  }
  Ref<Object> hero(float x, float y) {
    const Ref<Object> object = makeObject("Hero");
    object->transform.setPosition(at(x, y));
    GameBattle::BaseObject& unit = *object->add<GameBattle::BaseObject>();
    unit.ObjType = Kind::Hero;
    unit.HeroData = std::make_shared<HeroData>();
    unit.HeroData->heroTableItem = ExcelData::GetheroTableItem("Her_yunque");
    unit.HeroData->NameTextID = unit.HeroData->heroTableItem->NameTextID;
    unit.HeroData->HeroCareer = unit.HeroData->heroTableItem->HeroCareer;
    unit.HeroData->Quality = unit.HeroData->heroTableItem->Quality;
    unit.HeroData->Level = 12;
    unit.HeroData->Star = 3;
    panel->AddFollowObject(object, Kind::Hero, Camp::Self);
    return object;
  }
  template <class T = Panel_FollowObjectBase>
  T& itemOf(Ref<Object> target) {
    return static_cast<T&>(*panel->GetFollowObjectByObj(target));
  }
  bool isSeen(Ref<Object> target) {
    const vec2 place = Finger::middleOf(itemOf(target).object());
    const ScreenSize& screen = service<ScreenSize>();
    return itemOf(target).object().activeInTree() &&
           Rect{0, 0, float(screen.width), float(screen.height)}.contains(place);
  }

  Ref<CameraMove> camera;
  Ref<Panel_BloodControllerScript> panel;
};

TEST_F(OverlaysTest, OverlaysFollowTheirObjectsAtEveryZoomAndScreenSize) {
  std::vector<Ref<Object>> all;
  for (const vec2 cell : {vec2(18, 18), vec2(20, 20), vec2(22, 21), vec2(20, 24)}) all.push_back(house(cell.x, cell.y));
  all.push_back(fighter(Kind::Zabing, Camp::Enemy, 21, 19));
  for (const ivec2 size : {ivec2(1136, 640), ivec2(1024, 768), ivec2(2520, 1080)}) {
    service<ScreenSize>() = {size.x, size.y};
    for (const float distance : {22.0f, 40.0f, 64.0f}) {
      camera->ZoomTo(distance);
      camera->CenterTarget(at(20, 20), {});
      waitForCamera();
      waitForCamera();
      all.back()->component<TestHealth>()->set(50);  // shows the health bar for 3 seconds
      frames(1, 0.02);
      for (const Ref<Object>& target : all) {
        const Panel_FollowObjectBase& item = itemOf(target);
        ASSERT_TRUE(isSeen(target)) << size.x << " at " << distance;
        const vec2 expected(camera->GetCamera()->worldToScreen(target->transform.position() + item.SelfOffset));
        EXPECT_LT(glm::distance(Finger::middleOf(item.object()), expected), 1) << size.x << " at " << distance;
      }
    }
  }
}

// The camera rests, and the overlay of a building isn't positioned in each frame.
TEST_F(OverlaysTest, HealthBarOfABuildingAppearsOverTheBuilding) {
  camera->CenterTarget(at(20, 20), {});
  waitForCamera();
  waitForCamera();
  const Ref<Object> tower = fighter(Kind::Building, Camp::Enemy, 22, 21);
  tower->component<TestHealth>()->set(50);
  ASSERT_TRUE(isSeen(tower) && panel->GetBloodUIByObj(tower)->Group_Hp->activeInTree());
  const vec2 expected(camera->GetCamera()->worldToScreen(tower->transform.position()));
  EXPECT_LT(glm::distance(Finger::middleOf(itemOf(tower).object()), expected), 1);
}

TEST_F(OverlaysTest, OverlayIsHiddenTogetherWithItsObject) {
  camera->CenterTarget(at(20, 20), {});
  waitForCamera();
  waitForCamera();
  const Ref<Object> building = house(20, 20), soldier = fighter(Kind::Zabing, Camp::Enemy, 21, 21);
  soldier->component<TestHealth>()->set(50);
  frames(1, 0.02);
  EXPECT_TRUE(isSeen(building) && isSeen(soldier));

  camera->SetPosition(camera->GetPosition() + vec3(2, 0, 0));  // as if a finger moved the camera
  frames(2, 0.02);
  EXPECT_FALSE(isSeen(building) || isSeen(soldier));
  waitForCamera();
  EXPECT_TRUE(isSeen(building) && isSeen(soldier));

  const vec3 place = soldier->transform.position();
  soldier->transform.setPosition(place + vec3(0, 0, 300));
  frames(1, 0.02);
  EXPECT_FALSE(isSeen(soldier));
  soldier->transform.setPosition(place);
  frames(1, 0.02);
  EXPECT_TRUE(isSeen(soldier));
  soldier->setActive(false);
  frames(1, 0.02);
  EXPECT_FALSE(isSeen(soldier));
  soldier->setActive(true);
  frames(1, 0.02);
  EXPECT_TRUE(isSeen(soldier));

  for (const char* view : {"Panel_PlayerMainView", "Panel_Other"})
    declare(view, {.layer = UILayerType::MainViewLayer, .style = UIStyleType::Panel});
  for (const char* view : {"Panel_Other", "Panel_PlayerMainView"}) {
    manager().Show(view);
    frames(10, 0.05);
    manager().Close(view);
    frames(1, 0.02);
    EXPECT_EQ(isSeen(building), view == std::string_view("Panel_Other"));
  }
  manager().Show("Panel_PlayerMainView");
  frames(10, 0.05);
  EXPECT_TRUE(isSeen(building));
}

TEST_F(OverlaysTest, HealthBarOfADeadUnitIsReused) {
  const auto count = [&] { return panel->Group_Root->object().childCount(); };
  const size_t before = count();
  const Ref<Object> first = fighter(Kind::Zabing, Camp::Enemy, 20, 20),
                    second = fighter(Kind::Zabing, Camp::Enemy, 21, 20);
  EXPECT_EQ(count(), before + 2);
  const Ref<Object> bar = &itemOf(first).object();
  itemOf(second).object().setActive(false);  // outside the view, but still in use
  destroyNow(first);
  EXPECT_FALSE(bar->active());
  const Ref<Object> third = fighter(Kind::Zabing, Camp::Self, 22, 20);
  EXPECT_EQ(&itemOf(third).object(), bar.get());
  EXPECT_EQ(count(), before + 2);
  const Ref<Object> building = house(10, 10);
  EXPECT_EQ(count(), before + 3);
  destroyNow(building);
  frames(1, 0.02);
  EXPECT_EQ(count(), before + 2);
  EXPECT_FALSE(panel->GetBloodUIByObj(makeObject("Stone")));
}

TEST_F(OverlaysTest, HealthBarAnimatesDamageAndHides) {
  const Ref<Object> soldier = fighter(Kind::Zabing, Camp::Enemy, 20, 20);
  const Ref<Panel_BloodControllerFollowObject> bar = panel->GetBloodUIByObj(soldier);
  TestHealth& health = *soldier->component<TestHealth>();
  EXPECT_FALSE(bar->Group_Hp->active());
  health.set(40);
  EXPECT_TRUE(bar->Group_Hp->active());
  EXPECT_FLOAT_EQ(bar->Image_HPBar->fillAmount, 0.4f);
  frames(4, 0.1);
  EXPECT_FLOAT_EQ(bar->Image_HPAnimBg->fillAmount, 1);
  frames(5, 0.1);
  EXPECT_NEAR(bar->Image_HPAnimBg->fillAmount, 0.6f, 0.11f);
  frames(6, 0.1);
  EXPECT_FLOAT_EQ(bar->Image_HPAnimBg->fillAmount, 0.4f);
  health.set(70);
  frames(1, 0.1);
  EXPECT_FLOAT_EQ(bar->Image_HPAnimBg->fillAmount, 0.7f);
  frames(28, 0.1);
  EXPECT_TRUE(bar->Group_Hp->active());
  frames(3, 0.1);
  EXPECT_FALSE(bar->Group_Hp->active());
  health.most = 0;
  health.set(0);
  EXPECT_EQ(bar->Image_HPBar->fillAmount, 0);
  soldier->component<GameBattle::BaseObject>()->isDie = true;
  bar->ShowBloodUI(true);
  EXPECT_FALSE(bar->Group_Hp->active());
}

TEST_F(OverlaysTest, HeroTagShowsNameLevelAndStars) {
  const Ref<Object> object = hero(20, 20);
  GameBattle::BaseObject& unit = *object->component<GameBattle::BaseObject>();
  const Ref<Panel_BloodControllerFollowObject> tag = panel->GetBloodUIByObj(object);
  const std::string name = tag->Text_Name->text;
  EXPECT_FALSE(name.empty());
  EXPECT_EQ(tag->Text_Lv->text, "12");
  EXPECT_TRUE(tag->Rect_Star->GrayT->child(2)->active() && !tag->Rect_Star->GrayT->child(3)->active());
  for (const auto& [awakened, end] : {std::pair(1, "+1"), {9, "+1"}, {10, "+2"}}) {
    unit.HeroData->AwakenCount = awakened;
    tag->RefreshUIInfo(unit.HeroData, 0);
    EXPECT_EQ(tag->Text_Name->text, name + end);
  }
  struct Case {
    State state;
    bool name = false, life = false;
  };
  for (const Case& expected : {Case{.state = State::View, .name = true}, {.state = State::Battle, .life = true},
           {.state = State::Normal, .name = true}, {.state = State::None}}) {
    tag->SetBloodFollowState(expected.state, Kind::Hero, Camp::Self);
    EXPECT_EQ(tag->Group_Name->active(), expected.name);
    EXPECT_EQ(tag->Group_Hp->active(), expected.life);
  }
}

TEST_F(OverlaysTest, PalaceBubbleAppearsWhenItsFunctionIsUnlocked) {
  camera->CenterTarget(at(20, 20), {});
  waitForCamera();
  waitForCamera();
  declare("Panel_CityBattleTitleMain", {.style = UIStyleType::Panel});
  const Ref<Object> bubbles = make(
      R"({"name": "PaoPao", "PaoPaoManager": {"PaoPaoList": ["Palace"]}, "children": [{"name": "Palace", "PaoPaoCell": {}}]})");
  const Ref<Object> palace = bubbles->child("Palace");
  palace->transform.setPosition(at(20, 20));
  GameData::PlayerData::Instance().SetLevel(2);
  bubbles->component<PaoPaoManager>()->Init();
  bubbles->component<PaoPaoManager>()->SetPaoPaoData(0, std::make_shared<Sprite>());
  GameData::PlayerData::Instance().OnLevelup();
  waitForCamera();
  FollowObjectManager::Instance().UpdateAllPos();
  EXPECT_FALSE(itemOf(palace).object().active());
  GameData::PlayerData::Instance().SetLevel(3);
  GameData::PlayerData::Instance().OnLevelup();
  FollowObjectManager::Instance().UpdateAllPos();
  waitForCamera();
  const Ref<GameButton> button = itemOf<Panel_BuildingFollowObject>(palace).BuildTopInfo->Button_Unit;
  button->PlaySoundNameIndex = 0;
  Finger().click(Finger::middleOf(button->object()));
  waitForCamera();
  EXPECT_TRUE(manager().IsShow("Panel_CityBattleTitleMain"));
}

}  // namespace

const MemberTable<TestHealth> kTestHealth = {};

}  // namespace Ostra
