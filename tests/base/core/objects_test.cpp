#include "WorldTest.h"
#include "app/Input.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "core/GameUtility.h"
#include "core/OstraUtil.h"
#include "core/WEFTHelper.h"
#include "drawing/PictureFile.h"
#include "drawing/Renderer.h"
#include "physics/Collider.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ListEntry : public Component {
public:
  int value = 0;
};
const MemberTable<ListEntry> kListEntry = Members<&ListEntry::value>{};

class ObjectHelpers : public WorldTest {
protected:
  static std::vector<std::string> shown(Ref<Object> parent) {
    std::vector<std::string> names;
    for (const auto& child : parent->children())
      if (child->active()) names.push_back(child->name);
    return names;
  }
  Ref<Object> parentOf(std::initializer_list<const char*> names) {
    const Ref<Object> parent = makeObject("parent");
    for (const char* name : names) makeObject(name, parent);
    return parent;
  }

  std::vector<int> heard;
};

TEST_F(ObjectHelpers, NewChildIsResetAndTakesTheLayerOfItsParent) {
  const Ref<Object> parent = makeObject("parent");
  parent->layer = 5;
  parent->transform.setLocalPosition({1, 2, 3});
  const Ref<Object> prefab = make(R"({"name": "p", "position": [9, 9, 9], "angles": [0, 90, 0], "scale": [2, 2, 2],
      "children": [{"name": "below"}]})");
  for (const bool isScaleOne : {true, false}) {
    const Ref<Object> child = WEFTHelper::AddChild(parent, prefab, isScaleOne);
    EXPECT_EQ(child->transform.localPosition(), vec3(0));
    EXPECT_EQ(child->transform.localAngles(), vec3(0));
    EXPECT_EQ(child->transform.localScale(), vec3(isScaleOne ? 1 : 2));
    EXPECT_EQ(child->layer, 5);
    EXPECT_EQ(child->child("below")->layer, 0);
  }
  EXPECT_FALSE(WEFTHelper::AddChild<ListEntry>(parent, nullptr));
  EXPECT_TRUE(log.take("未找到类型的脚本:ListEntry"));
}

TEST_F(ObjectHelpers, FillingAListReusesItsEntriesAndHidesSurplusOnes) {
  const Ref<Object> parent = makeObject("list");
  const Ref<Object> prefab = make(R"({"name": "entry", "components": [{"type": "ListEntry"}]})");
  const auto fill = [&](std::vector<int> datas) {
    WEFTHelper::SetData<ListEntry>(parent, prefab, datas, [&](Ref<ListEntry> entry, int data, int index) {
      entry->value = data + index;
      if (data == 7) throw Error("a faulty entry");
    });
    heard.clear();
    for (const auto& child : parent->children())
      if (child->active()) heard.push_back(child->component<ListEntry>()->value);
  };
  fill({10, 20, 30, 40});
  EXPECT_THAT(heard, ElementsAre(10, 21, 32, 43));
  fill({7, 8});
  EXPECT_THAT(heard, ElementsAre(7, 9));
  EXPECT_TRUE(log.take("a faulty entry"));
  EXPECT_EQ(parent->childCount(), 4);
}

TEST_F(ObjectHelpers, HelpersFindHideAndRemoveChildObjects) {
  const Ref<Object> parent = parentOf({"a", "b", "c", "d", "e"});
  const Ref<Object> deep = makeObject("Leaf_12", parent->child("b"));
  EXPECT_EQ(OstraUtil::FindChild(parent, "^Leaf_\\d+$", true), deep);
  EXPECT_FALSE(OstraUtil::FindChild(parent, "^Leaf_\\d+$", false));
  EXPECT_EQ(OstraUtil::FindChildIndexOfName(parent, "eaf", true), deep);
  EXPECT_EQ(WEFTHelper::GetHierarchy(deep), "parent\\b\\Leaf_12");

  OstraUtil::ActiveChildren(parent, false, 2, {parent->child("d")});
  EXPECT_THAT(shown(parent), ElementsAre("a", "b", "d"));
  EXPECT_EQ(OstraUtil::GetChildCount(parent, false), 3);
  OstraUtil::ClearChildren(parent, parent->child("d"));
  EXPECT_THAT(shown(parent), ElementsAre("d"));
  OstraUtil::ClearChildrenImmediate(parent);
  EXPECT_EQ(parent->childCount(), 0);
}

TEST_F(ObjectHelpers, TransformMatrixHoldsOnlyTheRotation) {
  const Ref<Object> object = makeObject("object");
  object->transform.setPosition({5, 6, 7});
  object->transform.setLocalScale(vec3(3));
  object->transform.setRotation(glm::angleAxis(glm::half_pi<float>(), vec3(0, 1, 0)));
  const vec3 turned(OstraUtil::GetTransformMatrix(object->transform) * vec4(1, 0, 0, 1));
  EXPECT_LT(glm::distance(turned, vec3(0, 0, -1)), 1e-5f);
}

TEST_F(ObjectHelpers, FailedCreationIsLoggedAndReturnsNull) {
  const Ref<Object> parent = parentOf({});
  parent->layer = 5;
  parent->transform.setLocalScale({2, 2, 2});
  const Ref<Object> prefab = make(R"({"name": "p", "position": [9, 9, 9], "children": [{"name": "below"}]})");
  EXPECT_EQ(OstraUtil::CreateObject(prefab, parent, true)->child("below")->layer, 5);
  EXPECT_EQ(OstraUtil::CreateObjectWithoutUniform(prefab, parent, false)->transform.localScale(), vec3(2));

  EXPECT_FALSE(OstraUtil::CreateObject(Prefab(), parent, true));
  EXPECT_TRUE(log.take("Try to Instantiate null Object."));
  EXPECT_FALSE(OstraUtil::CreateObject("Nowhere"));
  EXPECT_TRUE(log.take("Load Nowhere failed."));
  EXPECT_TRUE(log.take("No Template 'Nowhere'"));
  EXPECT_FALSE(OstraUtil::CreateObject<ListEntry>(prefab, parent, true));
  EXPECT_TRUE(log.take("Missing Component 'ListEntry', name = p"));
  EXPECT_EQ(parent->childCount(), 2);
  EXPECT_TRUE(OstraUtil::TouchComponent<ListEntry>(parent));
  EXPECT_EQ(OstraUtil::TouchComponent<ListEntry>(parent), parent->component<ListEntry>());
}

TEST_F(ObjectHelpers, CallsAreDelayedByFramesOrSeconds) {
  const Ref<ListEntry> host = makeObject("host")->add<ListEntry>();
  const auto say = [&](int what) { return Callback<>([this, what] { heard.push_back(what); }); };
  OstraUtil::DelayFrameCall(0, host, say(0));
  EXPECT_THAT(heard, ElementsAre(0));
  OstraUtil::DelayFrameCall(2, host, say(2));
  OstraUtil::DelayTimeCall(0, host, say(1));
  frames();
  EXPECT_THAT(heard, ElementsAre(0, 1));
  frames();
  EXPECT_THAT(heard, ElementsAre(0, 1, 2));

  host->object().setActive(false);
  OstraUtil::DelayFrameCall(0, host, say(9));
  EXPECT_FALSE(OstraUtil::DelayTimeCall(0, host, say(9)));
  EXPECT_FALSE(OstraUtil::DelayTimeCall(0, nullptr, say(9)));
  frames(2);
  EXPECT_EQ(heard.size(), 3);
  EXPECT_TRUE(log.take("host"));
}

TEST_F(ObjectHelpers, NearbyObjectsAreFoundByTagAndDirection) {
  const auto enemy = [](const char* name, vec3 position, const char* tag) {
    const Ref<Object> object = makeObject(name);
    object->transform.setPosition(position);
    object->tag = tag;
    object->add<SphereCollider>()->setRadius(0.5f);
    return object;
  };
  const Ref<Object> ahead = enemy("ahead", {0, 0, 4}, "Enemy"), aside = enemy("aside", {4, 0, 0}, "Enemy");
  enemy("friend", {0, 0, 2}, "Friend");
  enemy("far", {0, 0, 9}, "Enemy");
  const Ref<Object> searcher = makeObject("searcher");
  EXPECT_THAT(
      GameUtility::getObjsByDisClrcle(searcher->transform, "Enemy", 5), testing::UnorderedElementsAre(ahead, aside));
  EXPECT_THAT(GameUtility::getObjsByDisAndAngle(searcher->transform, "Enemy", 5, 90), ElementsAre(ahead));
}

TEST_F(ObjectHelpers, PicturesAndArchivesAreReadFromFiles) {
  const std::string folder = dataFolder().string() + "/";
  replaceFile(folder + "face.png", writePng(Texture(3, 2)));
  replaceFile(folder + "torn.png", "\x89PNG");
  EXPECT_EQ(GameUtility::LoadTextureByIO(folder + "face.png")->width(), 3);
  for (const char* file : {"torn.png", "none.png"}) {
    EXPECT_FALSE(GameUtility::LoadTextureByIO(folder + file));
    EXPECT_TRUE(log.take(file));
  }
  replaceFile(folder + "gate", Archive::write({{"gate.txt", "closed"}}));
  EXPECT_EQ(AppPersistentDataPathFileHelper::GetLocalAssetBundle("gate")->read("gate.txt"), "closed");
  EXPECT_FALSE(AppPersistentDataPathFileHelper::GetLocalAssetBundle("door"));
}

TEST_F(ObjectHelpers, ModelsCastNoShadowsExceptForBalloons) {
  const Ref<Object> building = makeObject("building");
  const Ref<MeshRenderer> wall = makeObject("wall", building)->add<MeshRenderer>();
  const Ref<MeshRenderer> balloon = makeObject("model_bld_qiqiu", building)->add<MeshRenderer>();
  OstraUtil::DetailQuality(building);
  EXPECT_FALSE(wall->castsShadow);
  EXPECT_TRUE(balloon->castsShadow);
}

TEST_F(ObjectHelpers, HelpersComputeDistancesAnglesAndDigits) {
  std::vector<Ref<Object>> list;
  for (const float x : {8, 1, 100, 3, 4}) {
    list.push_back(makeObject());
    list.back()->transform.setPosition({x, 0, 0});
  }
  const Transform& origin = makeObject()->transform;
  EXPECT_EQ(GameUtility::getMinTransform(origin, list), list[1]);
  EXPECT_EQ(GameUtility::getCircleCenter(origin, list), vec3(4, 0, 0));

  using Angles = std::vector<float>;
  EXPECT_EQ(GameUtility::GetAngleArrayByParm(5, 10), (Angles{10, -10, 20, -20, 0}));
  EXPECT_EQ(GameUtility::GetAngleArrayByParm(4, 30), (Angles{15, -15, 45, -45}));
  EXPECT_THAT(GameUtility::getNumGroup(105), ElementsAre(1, 0, 5));
  EXPECT_THAT(GameUtility::getNumGroup(-5), IsEmpty());
  EXPECT_EQ(GameUtility::getNumLength(INT32_MIN), 10);
  EXPECT_EQ(GameUtility::LoadVector3ByStr("1#-2.5#3"), vec3(1, -2.5f, 3));
  EXPECT_EQ(GameUtility::LoadVector3ByStr("1#2"), vec3(0));
  EXPECT_THROW(GameUtility::LoadVector3ByStr("1#2#x"), Error);
}

}  // namespace
}  // namespace Ostra
