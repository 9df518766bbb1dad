#include "town/PlayerScene.h"

#include <algorithm>

#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "assets/GameObjectPool.h"
#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "assets/SoundManager.h"
#include "camera/CameraMove.h"
#include "camera/CameraShots.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/KvEventManager.h"
#include "core/PersistentRoot.h"
#include "core/RunTimer.h"
#include "ground/GameMapRoot.h"
#include "ground/GameSceneHelper.h"
#include "heroes/LineupHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptNoticeData.h"
#include "hotscript/proxies/IHotScriptShenqiData.h"
#include "net/HttpMessage.h"
#include "net/ServerPath.h"
#include "scenes/GameSceneManager.h"
#include "state/PlayerData.h"
#include "tables/TableHelper.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "town/GameMapManager.h"
#include "town/MapRawDataSceneLoader.h"
#include "town/ShenQiBuildingScript.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "units/BaseObject.h"

namespace Ostra {

using KvLib::GameSceneAfterAnimEndCameraAnimType;

Global<Event<Ref<Object>>> PlayerScene::OnOpened;

namespace {

constexpr const char *kCityView = "Panel_PlayerMainView", *kHallView = "Panel_InternalView",
                     *kRefreshHeroes = "InternalHeroCtrl.RefreshHeroInfo";

// Assets that the city needs immediately, and assets whose loading would delay the first tap on "build".
const std::vector<NeedLoadAssetsItem> kAssets = {
    {AssetType::GameUI, {kCityView, "Panel_BloodController", "Panel_BuildMessage", "ItemBox"}},
    {AssetType::Music, {"MUSIC_BASE", "MUSIC_ZHENGTING"}},
    {AssetType::Sound, {"SOUND_OPERATE_BUTTON_BACK", "SOUND_OPERATE_BUTTON_COMMON"}},
    {AssetType::UnitModel, {"unit_nancunmin", "unit_nvcunmin"}},
    {AssetType::ParticleForUI, {"Effect_UI_zhuxianshengji", "Effect_UI_zhuxiantishi"}},
    {AssetType::IconObjectDictionary, {"BuildingIcon", "HeadIcon", "Stage", "TitleIcon"}},
};

// Requests the notices. The city opens without waiting for them.
void requestNotices() {
  const auto& notices = HotScriptClassMapping::NoticeData;
  if (!notices || notices->IsInit()) return;
  const ServerInfo* const server = player().CurServerInfo();
  HttpMessage::RequestHttpThread(ServerPath::GetNotice({server ? server->Id : 0}), HttpMethods::Get, "",
      [](const std::string& answer) { HotScriptClassMapping::NoticeData->LoadNoticeList(answer); });
}

}  // namespace

void PlayerScene::Enter(const PlayerSceneParam& param) {
  KvLib::GameSceneManager::Instance().LoadScene<PlayerScene>(std::make_shared<PlayerSceneParam>(param));
}

void PlayerScene::ChangeToBattleScene(
    BattleModeType battleModeType, const std::string& recordRootName, const Json& jsonData) {
  KvLib::GameSceneManager& scenes = KvLib::GameSceneManager::Instance();
  if (const auto city = scenes.Cur<PlayerScene>()) city->RecordRootName = recordRootName;
  if (battleModeType == BattleModeType::Edit)
    return void(scenes.LoadScene2(KvLib::GameSceneType::EditScene, scenes.kClouds));
  battleHooks().leaveCity(battleModeType, recordRootName, jsonData);
}

void PlayerScene::init(const Value& objParam) {
  if (objParam.is<std::shared_ptr<PlayerSceneParam>>()) param_ = *objParam.as<std::shared_ptr<PlayerSceneParam>>();
  if (objParam.is<bool>()) param_.InInternal = objParam.as<bool>();
  ground().InInternal = param_.InInternal;
  PlayerInfo::Instance().IsMyCityReal(PlayerInfo::Instance().IsMyCity());
  if (param_.InInternal) cameraAnimType_ = GameSceneAfterAnimEndCameraAnimType::None;
  if (const auto city = PlayerInfo::Instance().MapRawData()) GenOutCityHeroAltar(*city);
  const auto loader = std::make_shared<MapRawDataSceneLoader>(MapRawDataSceneLoader::OfCity());
  loader->OnMapFinished += [] { GameSceneHelper::Instance()->InitBattleHerroPoints(); };
  const Callback<> done = [loader = std::weak_ptr(loader)] {
    if (const auto waiting = loader.lock()) waiting->ExtraLoadDone();
  };
  // If the city can't be loaded, another scene replaces this one. Then these steps do nothing.
  using Step = Callback<const Callback<>&>;
  for (const Step& load : {Step(this, &PlayerScene::loadHall), Step(this, &PlayerScene::loadAssets)})
    loader->AddExtraLoad([load, done] { load(done); });
  requestNotices();
  sceneLoader = loader;
  using Edition = GameConfigManager::MajiaType;
  if (*GameConfigManager::IsReviewStatus && *GameConfigManager::majiaType == Edition::Majia_01)
    screens().Show("Panel_MajiaMain");
}

// Adds altars for the heroes before the gate. If the city was shown before, it already has these altars.
void PlayerScene::GenOutCityHeroAltar(MapRawData& city) {
  const std::vector<MapRawData::Hero> there = city.GetInCityHeroDataList();
  for (const MapRawData::Hero& hero : city.GetOutCityHeroDataList()) {
    if (std::ranges::count(there, hero)) continue;
    const auto altar = std::make_shared<BuildingData>();
    altar->FillFromHeroData(hero);
    city.AddHeroData(altar);
  }
}

void PlayerScene::loadHall(const Callback<>& done) {
  GameObjectPoolManager::Instance().CacheGameObject({{AssetType::MapPrefab, "Internal", 1}}, [done] {
    GameObject_DonotDestroyOnLoadScript::Instance().start(GameMapManager::Instance().LoadInternalMap(done));
  });
}

void PlayerScene::loadAssets(const Callback<>& done) {
  const auto loading = std::make_shared<ProgressItem_LoadAssetsAsync>(kAssets);
  const Callback<const Callback<>&> loaded(this, &PlayerScene::openFirst);
  loading->OnStatusChange += [loaded, done](IProgressItemBase& item) {
    if (item.Status() == Progress::ProgressItemStatus::Finished) loaded(done);
  };
  loading->Start(true);
}

// Opens the screen `OpenUIID`. The city counts as loaded when this screen is open.
void PlayerScene::openFirst(const Callback<>& done) {
  if (param_.OpenUIID.empty()) return EventHelper::Do(done);
  cameraAnimType_ = GameSceneAfterAnimEndCameraAnimType::None;
  showThen(param_.OpenUIID, param_.UIParams, done);
}

// Opens a screen, and calls `then` when it is open.
void PlayerScene::showThen(const std::string& uiID, const ValueList& params, Callback<> then) {
  awaited_ = uiID;
  whenOpen_ = std::move(then);
  screens().OnShowUIFinished -= {this, &PlayerScene::handleOnShowUIFinished};
  screens().OnShowUIFinished += {this, &PlayerScene::handleOnShowUIFinished};
  // If the screen can't be opened, that was logged.
  if (!screens().Show(uiID, params) && !screens().IsAsync(uiID)) handleOnShowUIFinished(uiID);
}

void PlayerScene::handleOnShowUIFinished(std::string uiID) {
  if (uiID != awaited_) return;
  screens().OnShowUIFinished -= {this, &PlayerScene::handleOnShowUIFinished};
  EventHelper::Do(std::exchange(whenOpen_, {}));
}

void PlayerScene::load() {
  if (PlayerInfo::Instance().IsMyCity()) {
    player().OnLevelup += {this, &PlayerScene::handleOnLevelup};
    player().OnTitleChange += {this, &PlayerScene::handleOnTitleChange};
    if (const auto& artefact = HotScriptClassMapping::ShenqiData)
      artefact->OnUpdate += {this, &PlayerScene::handleOnShenqiUpdate};
  }
  showMainView();
  opening_ = RunTimer::Instance().start(open());
}

// Shows the main screen of the city or of the town hall. The editions for reviewers don't have it.
void PlayerScene::showMainView() const {
  if (*GameConfigManager::IsReviewStatus && *GameConfigManager::majiaType != GameConfigManager::MajiaType::None) return;
  screens().Show(param_.InInternal ? kHallView : kCityView);
  if (param_.InInternal && !*GameConfigManager::IsReviewStatus) KvEventManager::Inst().CallEvent(kRefreshHeroes);
}

// Opens the city. The work is spread over several frames, so that the camera flight into the city stays smooth.
Routine PlayerScene::open() {
  const Ref<GameMapRoot> map = GameMapRoot::Instance();
  if (!map || !map->BuildRoot) co_return;
  Object& buildings = *map->BuildRoot;
  if (!buildings.component<BuildingBuilder>()) buildings.add<BuildingBuilder>();
  co_await nextFrame();
  BuildingBuilder::Instance()->EnableAction(true);
  const CommonMessageHandle& next = CommonMessageHandle::Instance();
  if (next.IsOpenShop) screens().Show("Panel_Shop");
  if (next.IsOpenExplorer) screens().Show("Dialog_ExplorerUI");
  if (const Ref<CameraMove> camera = CameraMove::Instance()) camera->UpdateBattleStage();
  co_await nextFrame();
  screens().Show("Panel_BloodController");
  EventHelper::Do(*OnOpened, buildings);
  co_await nextFrame();
  screens().Show(UIID::Panel_BuildMessage);
}

// --- The city and its hall.

void PlayerScene::showView(const std::string& uiID, const std::string& music) {
  screens().CloseAllOtherUI({"Panel_BloodController", "Panel_PlayerGuide"});
  SoundManager::Instance().PlayMusic(music, true);
  showThen(uiID, {}, [] {
    using KvLib::GameSceneManager, KvLib::LoadGameSceneStatus;
    // If the player leaves the city meanwhile, the screen stays covered until the next scene is loaded.
    if (GameSceneManager::Instance().Status() != LoadGameSceneStatus::Loading) screens().SetSwitchMaskHide();
  });
}

void PlayerScene::ChangeToInternal() {
  if (const Ref<BuildingBuilder> builder = BuildingBuilder::Instance()) builder->ClearPressInfo();
  ground().InInternal = true;
  KvEventManager::Inst().CallEvent(kRefreshHeroes);
  CameraShots::Instance()->SwitchFromCityToInternal(0, {});
  showView(kHallView, "MUSIC_ZHENGTING");
  EventHelper::Do(OnChangeFinish, *this);
}

void PlayerScene::ChangeToCity() {
  ground().InInternal = false;
  CameraShots::Instance()->SwitchFromInternalToCity(0, {});
  RefreshHeroBuildInfo();
  showView(kCityView, MusicName());
  screens().Show(UIID::Panel_BuildMessage);
  EventHelper::Do(OnChangeFinish, *this);
}

void PlayerScene::RefreshHeroBuildInfo() {
  std::vector<int64_t> left, defending;
  for (const auto& [guid, altar] : ground().BuildingList) {
    const std::shared_ptr<HeroData> hero = altar->tid == BuildTID::ShenJiang ? altar->AssocHeroData : nullptr;
    if (!hero) continue;
    const bool isDefending = hero->IsDefending();
    (isDefending ? defending : left).push_back(guid);
    const Ref<BuildingInfo> object = altar->buildingInfo;
    if (isDefending && object && object->AssociateHero) object->AssociateHero->RefreshUIInfo(hero, 0);
  }
  for (const int64_t guid : left) {
    city().RemoveHero(ground().BuildingList[guid]->AssociateHeroKey);
    if (const Ref<BuildingInfo> altar = BuildingObjects::RemoveBuilding(guid)) destroy(&altar->object());
  }
  for (const std::shared_ptr<HeroData>& hero : LineupHelper::GetHeroDataList(BattleLineupType::Attack)) {
    if (!hero || !hero->IsDefense1Status()) continue;
    const auto altar = std::make_shared<BuildingData>();
    altar->FillFromHeroData(hero);
    if (std::ranges::count(defending, altar->Guid)) continue;
    city().AddHeroData(altar);
    ground().BuildingList[altar->Guid] = altar;
    BuildingObjects::CreateBuilding(altar, true);
  }
}

void PlayerScene::handleOnLevelup() {
  constexpr int32_t kFirstLevelWithDialog = 4;  // the first levels follow each other quickly, so they have no dialog
  player().EndLevel = player().level();
  if (player().EndLevel < kFirstLevelWithDialog) return;
  screens().Show("Dialog_LevelUpInfo");
}

// The wall shows the title of the city's owner.
void PlayerScene::handleOnTitleChange() {
  GameMapManager::Instance().ChangeWallTexture(TableHelper::GetWallTextureName(player().Title()));
}

// When a visit begins, the artefact is already the other player's, but the scene still shows the player's own city.
void PlayerScene::handleOnShenqiUpdate() {
  if (!PlayerInfo::Instance().IsMyCityReal() || !PlayerInfo::Instance().IsMyCity()) return;
  for (const auto& [guid, building] : ground().BuildingList) {
    if (building->CodeName != "Shenqi" || !building->buildingInfo) continue;
    if (const auto shown = building->buildingInfo->object().componentBelow<ShenQiBuildingScript>(Search::All))
      shown->SetData(HotScriptClassMapping::ShenqiData->ShenqiID(), -1);
  }
}

void PlayerScene::exit() {
  opening_.stop();
  screens().OnShowUIFinished -= {this, &PlayerScene::handleOnShowUIFinished};
  player().OnLevelup -= {this, &PlayerScene::handleOnLevelup};
  player().OnTitleChange -= {this, &PlayerScene::handleOnTitleChange};
  if (const auto& artefact = HotScriptClassMapping::ShenqiData)
    artefact->OnUpdate -= {this, &PlayerScene::handleOnShenqiUpdate};
  if (GameMapManager::Instance().IsLoad()) GameMapManager::Instance().Dispose();
}

const MemberTable<PlayerSceneParam> kPlayerSceneParam =
    Members<&PlayerSceneParam::InInternal, &PlayerSceneParam::OpenUIID, &PlayerSceneParam::UIParams>{};

const MemberTable<PlayerScene, KvLib::GameSceneBase> kPlayerScene = {
    Members<&PlayerScene::OnOpened, &PlayerScene::RecordRootName, &PlayerScene::Enter, &PlayerScene::OnChangeFinish,
        &PlayerScene::ChangeToInternal, &PlayerScene::ChangeToCity, &PlayerScene::RefreshHeroBuildInfo>{},
    {"Instance", +[] { return KvLib::GameSceneManager::Instance().Cur<PlayerScene>(); }},
    {"ChangeToBattleScene", +[](BattleModeType mode) { PlayerScene::ChangeToBattleScene(mode); }},
    {"ChangeToBattleScene",
        +[](BattleModeType mode, std::string name) { PlayerScene::ChangeToBattleScene(mode, name); }},
    {"ChangeToBattleScene", &PlayerScene::ChangeToBattleScene},
};

}  // namespace Ostra
