#include "abilities/AbilityManagerHelper.h"
#include "abilities/Behavior.h"
#include "abilities/IUnitScene.h"
#include "buildings/BuildGroups.h"
#include "buildings/BuildHelper.h"
#include "buildings/MapRawData.h"
#include "buildings/ProducedResource.h"
#include "core/OstraUtil.h"
#include "fighters/BattleUnits.h"
#include "fighters/FighterAttacks.h"
#include "fighters/FighterDamageVisuals.h"
#include "fighters/FighterSounds.h"
#include "fighters/FighterStatusEffects.h"
#include "fighters/GateWallObject.h"
#include "fighters/Gun.h"
#include "fighters/Health.h"
#include "fighters/Movement.h"
#include "fighters/SummonSkill.h"
#include "fighters/Targeting.h"
#include "ground/CurrentScene.h"
#include "ground/GridQueries.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "physics/Collider.h"
#include "record/RecordedPlace.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"
#include "tables/EffectTableItem.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/MonsterBuildTableItem.h"
#include "tables/SpellTableItem.h"
#include "tables/TableHelper.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"
#include "town/BuildingInfo.h"
#include "units/PaoTaAutoRotate.h"
#include "units/UnitVisual.h"

// Initialises fighters: sets the stats, skills and search range of a hero, a soldier or a building.
namespace Ostra::GameBattle {

using GameLib::KvUnit::AbilityManagerHelper;
using GameLib::KvUnit::BehaviorManager;
using GameLib::KvUnit::StatName;

namespace {

constexpr float kWholeField = 64;
constexpr const char* kNone = "-1";  // in tables: no skill or no effect

// In battles between heroes there are no walls, and all units see each other.
bool isBattleOfHeroes() {
  return CurrentScene::CurBattleStage() == BattleStage::OutCastle || CurrentScene::IsStageOfHeroes();
}

float sight(const Fighter& fighter, float ofDefenders) {
  constexpr float kBeforeTheCity = 40;
  if (isBattleOfHeroes()) return kWholeField;
  return fighter.isOutCity ? kBeforeTheCity : fighter.groupType == BaseObject::Camp::Self ? kWholeField : ofDefenders;
}

// Returns the types of units that a fighter attacks. `like`: the value in the table, where 0 stands for all types.
int32_t liked(int32_t like) { return like == 0 ? SearchType::Everybody : like; }

template <class Row>
void setLikes(Fighter& fighter, const Row& row) {
  fighter.LikeType = row.LikeType;
  fighter.Like1 = liked(row.Like1);
  fighter.Like2 = liked(row.Like2);
  fighter.Like3 = liked(row.Like3);
  fighter.targets->isHealer = row.Healing == 1;
  fighter.targets->Distance_Revise = row.Distance_Revise;
}

// Returns the buff of this type that the fighter's side has earned outside of the battle. Null: there is no such buff,
// or it doesn't apply in this kind of battle.
const UserBuff::BuffItem* buffOf(const Fighter& fighter, const char* action) {
  using KvLib::GameSceneType;
  constexpr GameSceneType kScenes[] = {GameSceneType::PlunderScene, GameSceneType::PlunderRecordScene,
      GameSceneType::PlunderMonsterScene, GameSceneType::CityBattleScene, GameSceneType::ExpeditionScene,
      GameSceneType::DuelBattleScene};
  if (std::ranges::find(kScenes, CurrentScene::scene_status()) == std::end(kScenes)) return nullptr;
  const BattleDefenderItem& defender = *BattleData::Instance().Defender;
  return (fighter.groupType == BaseObject::Camp::Self ? defender.buffs_effect_list : defender.oppBuffs_effect_list)
      .find(action);
}

void applyBuff(Fighter& fighter, const char* action, const StatName& property, bool isWhole) {
  if (const UserBuff::BuffItem* const buff = buffOf(fighter, action)) {
    const float value = buff->apply(fighter.GetSrcProperty_float(property));
    fighter.SetProperty(property, isWhole ? std::trunc(value) : value);
  }
}

// Changes the fighter's stats by a row of the table Effect. `times`: factor for the changes.
void applyEffect(Fighter& fighter, std::string_view id, float times = 1) {
  const EffectTableItem* const effect = id.empty() || id == kNone ? nullptr : ExcelData::GetEffectTableItem(id);
  for (int32_t i = 0; effect && i < effect->AttIdCount() && !effect->GetAttIdByIndex(i).empty(); ++i) {
    const StatName property = effect->GetAttIdByIndex(i);
    const float value = fighter.GetSrcProperty_float(property), more = times * effect->GetValueByIndex(i);
    if (effect->GetFormulaByIndex(i) == "1") fighter.SetProperty(property, value + more);
    if (effect->GetFormulaByIndex(i) == "2") fighter.SetProperty(property, value * (1 + more));
  }
}

// Applies the bonuses that a building gets from its terrace, from the level of the city's gate, and from buffs on the
// building.
void applyPlace(Fighter& fighter) {
  const BuildingData& building = *fighter.BuildData;
  const int32_t height = GridQueries::GetGridInfo(building.PosX, building.PosY, true)->GetGridHeightLevel();
  if (height > 0) applyEffect(fighter, height == 3 ? building.Level2Effect : building.Level3Effect);
  const auto city = BattleData::Instance().Defender->PlayerMapRawData;
  if (const auto gate = city ? city->GetChengmen() : nullptr)
    applyEffect(fighter, Globals::text("GATE_BUFF_EFFECT"), static_cast<float>(gate->level));
  for (const auto& [type, buff] : building.BuffList)
    if (buff.IsStillWork()) applyEffect(fighter, buff.Effect);
}

// Applies the defender's buffs for buildings. Some of these buffs are only for certain buildings.
void applyBuildingBuffs(Fighter& fighter) {
  using Action = UserBuff::BuffAction;
  static constexpr std::pair<const char*, const char*> kOfSome[] = {{BuildTID::TownHall, Action::BuildingTownhallHP},
      {BuildTID::DB_GoldVault, Action::BuildingTankHP}, {BuildTID::OilTank, Action::BuildingTankHP}};
  if (fighter.groupType != BaseObject::Camp::Enemy) return;
  applyBuff(fighter, Action::BuildingAttackRange, "AttackDistance", true);
  applyBuff(fighter, Action::BuildingAttack, "SecondAttack", false);
  applyBuff(fighter, Action::BuildingAttackHP, "MaxHP", false);
  for (const auto& [tid, action] : kOfSome)
    if (fighter.BuildData->tid == tid) applyBuff(fighter, action, "MaxHP", false);
  if (!producedResource(*fighter.BuildData).empty()) applyBuff(fighter, Action::BuildingMineHP, "MaxHP", false);
}

// Returns the id of a skill without the blanks that the table may have around it.
std::string_view skillIn(std::string_view cell) {
  cell = cell.substr(0, cell.find_last_not_of(' ') + 1);
  return cell.substr(std::min(cell.find_first_not_of(' '), cell.size()));
}

void giveNumber(Fighter& fighter) { fighter.GUID = Recorder::Instance().M_UidCount++; }

// If `scale` is below 0, the size of the model doesn't change.
void SetPveScale(Fighter& fighter, float scale) {
  if (scale >= 0 && fighter.object().childCount() > 0)
    fighter.object().child(size_t{0})->transform.setLocalScale(vec3(scale));
}

}  // namespace

void Fighter::InitHeroAttr(std::shared_ptr<Ostra::HeroData> hero) {
  HeroData = std::move(hero);
  GUID = HeroData->GUID;
  battleUnitModel = HeroData->GetBattleUnitModel(CurrentScene::scene_status() == KvLib::GameSceneType::GuideBattleScene
                                                     ? BattleLineupType::NoLineup
                                                     : BattleLineupType::Attack);
  SetProperty("Forces", HeroData->Forces);
  battleUnitModel->SetToUnit(*this);
}

void Fighter::InitAI(int32_t aiId, Kind kind, Camp camp, const std::string& unitListID, float buildingSize,
    bool outCity, bool gateHeroReturn) {
  AIId = aiId;
  ObjType = kind;
  groupType = camp;
  listID = unitListID;
  BlockSize = buildingSize == 1 ? 1 : buildingSize / 2;
  isOutCity = outCity;
  IsGateHeroReturn = gateHeroReturn;
  const auto scene = KvLib::GameSceneManager::Instance().Cur<GameLib::KvUnit::IUnitScene>();
  if (scene) Init(*scene);

  if (kind == Kind::Hero) initHero();
  if (kind == Kind::Zabing) initSoldier();
  if (kind == Kind::People) initPeople();
  if (IsBuilding()) initBuilding();
  if (kind == Kind::Child) initChild();
  if (kind == Kind::Spell) initSpell();
  targets->IsFullScreen = isBattleOfHeroes();
  visuals = object().add<FighterDamageVisuals>();
  object().add<FighterSounds>()->Init();
  if (component<PaoTaAutoRotate>()) object().add<Gun>();
  SummonSkill::InitSummonSupport(*this);
  if (movement->isCanMove) {
    if (isRecordedOrReplayed()) transform().setPosition(asRecorded(transform().position()));
    movement->StandHere();
  }
  Recorder::Instance().InitRandomRecord(GetRecordId());
  if (!IsBuilding() && kind != Kind::Child)
    AddEvent(RecordFactory::CreateBirthRecord(GetRecordId(), listID, transform().position()));
  if (AppearTime > 0) battleUnits().AddHideObject(*this);
}

void Fighter::initHero() {
  if (!HeroData) return;
  const Ostra::HeroData& hero = *HeroData;
  OstraUtil::DetailQuality(object());
  constexpr int32_t kHunter = 14;
  targets->searchingRadius = sight(*this, AIId == kHunter ? kWholeField : hero.EnemyInnerAlertDistance);
  BlockSize = hero.ModelRadius;
  setLikes(*this, hero);

  const BattleUnitModel& figures = *hero.BattleData();
  figures.SetToUnit(*this);
  SetProperty("HP", figures.HP);
  movement->isCanMove = figures.MoveSpeed != 0;
  movement->isCanCrash = figures.ImmuneFightBack == 0;
  combat->attackInterval = figures.AttackSpeed;

  const auto skill = [this](const std::string& id, int32_t level) {
    return id == kNone || level == -1 ? nullptr
                                      : AbilityManagerHelper::CreateBySkillBase(fmt::format("{}{}", id, level), *this);
  };
  const bool isSenior = hero.heroTableItem && hero.heroTableItem->UniorHer == 1;
  const auto passive = skill(hero.PassiveSkills, hero.PassiveSkillsLevel);
  if (hero.PassiveSkillsReplace && passive) {
    NormalATKAbility = passive;
  } else {
    NormalATKAbility = isSenior ? skill(hero.NormalSkills, hero.NormalSkillsLevel)
                                : AbilityManagerHelper::CreateBySkillBase(hero.NormalSkills, *this);
    if (isSenior) PassiveATKAbility = passive;
  }
  if (isSenior) {
    ActiveATKAbility = skill(hero.ActiveSkills, hero.ActiveSkillsLevel);
    ExtraATKAbility = skill(hero.ExtraSkills, hero.ExtraSkillsLevel);
  }
  for (const auto& ability : {NormalATKAbility, ActiveATKAbility, PassiveATKAbility, ExtraATKAbility})
    AddAbility(ability);
  // Enemies cast their skills automatically. If IsAutoCast were set before AddAbility, a skill without an initial
  // cooldown would be cast before the fight.
  if (ActiveATKAbility && groupType == Camp::Enemy) ActiveATKAbility->IsAutoCast = true;

  InitBloodUI(ObjType, groupType);
  // Wounded heroes of the player join the battle with full health.
  if (groupType == Camp::Self && HP() != MaxHP()) {
    // Heals the hero completely, because `supplied` is always at least MaxHP().
    const float supplied = HP() + MaxHP() * (figures.Supply * Globals::fraction("SUPPLY_RATE") + 1);
    SetProperty("HP", std::min(supplied, MaxHP()));
  }
  if (groupType == Camp::Self) AddBasicBuff();
  SetPveScale(*this, hero.ScaleNum);
  AppearTime = static_cast<float>(hero.AppearTime);
}

void Fighter::AddBasicBuff() {
  if (ObjType == Kind::Hero) AddBehavior(BehaviorManager::Create("生命恢复Buff", *this), {});
  for (const auto& ability : {ExtraATKAbility, PassiveATKAbility})
    if (ability) ability->Run(0, nullptr);
}

void Fighter::UpdateHeroAttr(Ostra::HeroData& hero) { hero.BattleData()->HP = HP(); }

void Fighter::initSoldier() {
  const unitTableItem* const row = ExcelData::GetunitTableItem(listID);
  if (!row) return;
  OstraUtil::DetailQuality(object());
  battleUnitModel = std::make_shared<BattleUnitModel>();
  battleUnitModel->InitSoldierModel(listID);
  battleUnitModel->SetToUnit(*this);
  SetProperty("AttackDistance", std::max(row->BattleAttackDistance, 1.0f));
  for (const auto& [slot, id] :
      {std::pair(&NormalATKAbility, skillIn(row->AttackSkill)), {&PassiveATKAbility, skillIn(row->PassiveSkill)}})
    if (!id.empty() && id != kNone) AddAbility(*slot = AbilityManagerHelper::CreateBySkillBase(id, *this));
  if (!component<BoxCollider>()) object().add<BoxCollider>()->setSize({1, 1.5f, 1});

  BlockSize = row->ModelRadius;
  movement->isCanMove = movement->isCanCrash = row->BattleMoveSpeed != 0;
  combat->attackInterval = row->BattleAttackSpeed;
  targets->searchingRadius = sight(*this, IsGateHeroReturn ? kWholeField : row->AlertDistance);
  setLikes(*this, *row);
  giveNumber(*this);
  using Action = UserBuff::BuffAction;
  applyBuff(*this, Action::UnitHP, "MaxHP", true);
  SetProperty("HP", MaxHP());
  for (const StatName attack : {StatName("SecondAttack"), StatName("SecondCityAttack")})
    applyBuff(*this, Action::UnitAttack, attack, groupType == Camp::Self);
  if (const Ref<UnitVisual> body = component<UnitVisual>()) body->showRank(row->Level);
  InitBloodUI(ObjType, groupType);
  AddBasicBuff();
}

void Fighter::initPeople() {
  const unitTableItem* const row = ExcelData::GetunitTableItem(listID);
  if (!row) return;
  BlockSize = 1;
  SetProperty("MoveSpeed", row->BattleMoveSpeed);
  movement->isCanMove = row->BattleMoveSpeed != 0;
  targets->searchingRadius = isOutCity ? 40 : groupType == Camp::Self ? kWholeField : row->AlertDistance;
  setLikes(*this, *row);
  giveNumber(*this);
}

void Fighter::initBuilding() {
  movement->isCanMove = movement->isCanCrash = false;
  buildInfo = object().componentAbove<BuildingInfo>(Search::All);
  if (buildInfo) GUID = buildInfo->GUID;
  if (!BuildData) return Log::error("The building '{}' has no BuildData. Set it before InitAI.", listID);
  const BuildingData& building = *BuildData;
  if (building.tid == BuildTID::GATEWALL) object().add<GateWallObject>();

  battleUnitModel = std::make_shared<BattleUnitModel>();
  if (building.BuildingType == BuildingDataType::Obstacles) {
    battleUnitModel->HP = battleUnitModel->MaxHP = 1;
    buildType = BuildBattleType::Obstacles;
  } else {
    if (building.staticMonsterBuild)
      battleUnitModel->InitBuildModelByListId_PVE(building.staticMonsterBuild->ListID);
    else
      battleUnitModel->InitBuildModelByCodenameAndLevel(building.CodeName, building.level);
    buildType = building.BattleType;
  }
  battleUnitModel->SetToUnit(*this);
  if (building.BuildingType == BuildingDataType::Normal) {
    applyPlace(*this);
    applyBuildingBuffs(*this);
  }
  const KvLib::GameSceneType scene = CurrentScene::scene_status();
  const bool isArmed =
      scene != KvLib::GameSceneType::ExpeditionScene && scene != KvLib::GameSceneType::GuideBattleScene;
  const float armour = isArmed ? BattleData::Instance().Defender->TotalArming * Globals::fraction("ARMING_RATE") : 0;
  SetProperty("MaxHP", MaxHP() + battleUnitModel->MaxHP * armour);
  SetProperty("HP", MaxHP());

  if (!building.AttackSkill.empty())
    AddAbility(NormalATKAbility = AbilityManagerHelper::CreateBySkillBase(skillIn(building.AttackSkill), *this));
  if (const std::string relic = BuildHelper::GetShenqiTargetSkillBasicListID(building); !relic.empty())
    AddAbility(ExtraATKAbility = AbilityManagerHelper::CreateBySkillBase(relic, *this));
  if (!component<BoxCollider>())
    object().add<BoxCollider>()->setSize(vec3(building.BuildingW, building.Height, building.BuildingH));
  BlockSize = std::sqrt(2.0f) * static_cast<float>(building.BuildingW) / 2;  // distance from the centre to a corner
  combat->attackInterval = GetProperty_float("AttackSpeed");
  targets->searchingRadius = static_cast<float>(building.AlertDistance);
  targets->minFireRadius = GetProperty_float("MinAttackRange");
  targets->isHealer = building.Healing == 1;
  targets->Distance_Revise = building.Distance_Revise;
  LikeType = building.LikeType;
  Like1 = building.Like1;
  Like2 = building.Like2;
  Like3 = building.Like3;
  static constexpr std::pair<std::string_view, BuildingType> kTypes[] = {
      {BuildBattleType::Function, BuildingType::Function}, {BuildBattleType::Resource, BuildingType::Resource},
      {BuildBattleType::Defense, BuildingType::Defence}, {BuildBattleType::Wall, BuildingType::Wall},
      {BuildBattleType::Hero, BuildingType::Hero}};
  for (const auto& [word, type] : kTypes)
    if (building.BattleType == word) BuildTy = type;
  SetPveScale(*this, building.ScaleNum);
  AppearTime = static_cast<float>(building.AppearTime);
}

// An archer on a tower only plays the animation. The attack of the building causes the damage.
void Fighter::initChild() {
  const Ref<Fighter> building = object().parent()->componentAbove<Fighter>(Search::All);
  movement->isCanMove = movement->isCanCrash = false;
  if (!building) return Log::error("{}: no parent object has a Fighter", object().path());
  GUID = building->GUID;
  SetProperty("AttackDistance", building->targets->FireRadius());
  combat->attackInterval = building->combat->attackInterval;
  AddAbility(NormalATKAbility = AbilityManagerHelper::CreateBySkillBase("Skill_build_Guard1", *this));
}

// Each tactic that the player casts is represented by a fighter that enemies can't attack.
void Fighter::initSpell() {
  const SpellTableItem* const row = ExcelData::GetSpellTableItem(listID);
  OstraUtil::DetailQuality(object());
  giveNumber(*this);
  BattleUnitModel none;
  none.MaxHP = 999;
  none.battleUnitPhysicsType = BattleUnitPhysicsType::None;
  none.SetToUnit(*this);
  movement->isCanMove = false;
  if (!row) return;
  AddAbility(NormalATKAbility = AbilityManagerHelper::CreateBySpellBase(*row, *this));
  AddAbility(ActiveATKAbility = AbilityManagerHelper::CreateBySpellBase(*row, *this));
}

}  // namespace Ostra::GameBattle
