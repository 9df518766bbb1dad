#include "hud/Panel_RecorderViewScript.h"

#include "core/GameColors.h"
#include "match/BattleData.h"
#include "record/Recorder.h"
#include "replay/PlunderRecordScene.h"
#include "scenes/GameSceneManager.h"
#include "tables/MatchTableItem.h"
#include "tables/TableHelper.h"
#include "ui/Screens.h"
#include "widgets/PlayerHeadItem.h"

namespace Ostra {

using GameBattle::BattleData;

// --- One side.

void RecorderSide::Show(const Player& player) {
  constexpr float kHeadSize = 0.6f;
  PlayerHeadItem::GetPlayerIcon(Rect_HeadGroup)
      ->InitHeadIcon(player.title, player.head, true, player.level)
      ->SetScale(kHeadSize);
  Text_Name->text = player.name;
  Text_ClanName->text = player.clan.empty() ? textOf("UI_Panel_PlayerMainViewScript_01") : player.clan;
  Text_Honor->text = std::to_string(player.honor);
  Text_HonorChange->text = player.change;
  Image_HonorIcon->sprite = iconOf(IconType::TokenIcon, "icon_Honor");
  Image_Gold->sprite = iconOf(IconType::TokenIcon, "icon_Gold");
  Image_Food->sprite = iconOf(IconType::TokenIcon, "icon_Elixir");
  if (const MatchTableItem* const section = TableHelper::GetMatchTableItem(player.honor))
    Image_StageIcon->sprite = iconOf(IconType::Stage, std::string(section->IconStage));
}

void RecorderSide::CountTo(int32_t gold, int32_t food, float time) {
  Text_Gold->StartPlay(static_cast<float>(gold), time);
  Text_Food->StartPlay(static_cast<float>(food), time);
}

const MemberTable<RecorderSide> kRecorderSide = Members<&RecorderSide::Text_Title, &RecorderSide::Text_Name,
    &RecorderSide::Text_ClanName, &RecorderSide::Text_Honor, &RecorderSide::Text_HonorChange, &RecorderSide::Text_Res,
    &RecorderSide::Rect_HeadGroup, &RecorderSide::Image_HonorIcon, &RecorderSide::Image_StageIcon,
    &RecorderSide::Image_Gold, &RecorderSide::Image_Food, &RecorderSide::Text_Gold, &RecorderSide::Text_Food,
    &RecorderSide::Rect_Res>{};

// --- The screen.

void Panel_RecorderViewScript::Open() {
  const BattleData& battle = BattleData::Instance();
  const auto& defender = battle.Defender->PlayerData;
  const auto& attacker = *battle.Attacker;
  const CityFightResult& result = Recorder::Instance().cityResult;
  const bool isWin = result.isCityBattleWin;
  const int32_t honour = std::abs(result.Honour);
  // With a certain law, the defender gains a different amount of honour than the attacker loses.
  const int32_t gain = result.IsHaveHonorBuff == 1 ? battle.Defender->CityFailHonor() : honour;
  Defender->Show({.title = PlayerHeadHelper::GetTitle(defender.activityTitle, defender.title),
      .head = defender.head,
      .name = defender.name,
      .clan = defender.clanName,
      .level = defender.level,
      .honor = defender.honorScore,
      .change = isWin ? fmt::format("-{}", honour) : fmt::format("+{}", gain)});
  Attacker->Show({.title = PlayerHeadHelper::GetTitle(attacker.ActivityTitle, attacker.Title),
      .head = attacker.Head,
      .name = attacker.name,
      .clan = attacker.legion,
      .level = attacker.level,
      .honor = attacker.honor,
      .change = fmt::format("{}{}", isWin ? '+' : '-', honour)});
  Defender->Text_HonorChange->color = *GameUtility::ColorRed;
  Attacker->Text_HonorChange->color = *GameUtility::ColorGreen;
  Defender->Text_Title->text = textOf("UI_RecorderView_11");
  Defender->Text_Res->text = textOf("UI_RecorderView_4");
  Attacker->Text_Title->text = textOf("UI_RecorderView_12");
  Attacker->Text_Res->text = textOf("UI_RecorderView_6");
  Defender->CountTo(battle.Defender->MaxPlunderCoin, battle.Defender->MaxPlunderFood, 0.1f);
  Attacker->CountTo(0, 0, 0.1f);

  Text_Return->text = textOf("UI_RecorderView_1");
  Button_RecorderAccelerate->onEnableClick += {this, &Panel_RecorderViewScript::OnClickRecorderAccelerate};
  Button_Pause->onEnableClick += {this, &Panel_RecorderViewScript::OnClickPauseRecorder};
  Button_Return->onEnableClick += [] {
    World::current().clock.setTimeScale(1);
    if (const auto scene = KvLib::GameSceneManager::Instance().Cur<PlunderRecordScene>()) scene->OnUIEndBattle();
  };
  setSpeed(1);
  UpdateViewByState(args.empty() ? 0 : args.front().as<int32_t>());
  news_ = KvEventManager::Inst().Listen({
      {"Panel_BattleMainViewScript.FadeOut", {this, &Panel_RecorderViewScript::hide}},
      {"BattleScene.EnterBattle", {this, &Panel_RecorderViewScript::EnterBattle}},
      {"BattleScene.PlunderResChange", {this, &Panel_RecorderViewScript::OnPlunderResChange}},
      {"BattleScene.BattleOver", {this, &Panel_RecorderViewScript::hide}},
      {"BattleScene.ResetRecorderView", {this, &Panel_RecorderViewScript::Reset}},
  });
}

void Panel_RecorderViewScript::Close() { news_.drop(); }

void Panel_RecorderViewScript::UpdateViewByState(int32_t state) {
  constexpr int32_t kWithoutStores = 2, kWithStores = 3;
  if (state != kWithoutStores && state != kWithStores) return;
  for (const Ref<RecorderSide>& side : {Defender, Attacker}) side->Rect_Res->setActive(state == kWithStores);
}

void Panel_RecorderViewScript::setParam(const Value& state) {
  args = {state};  // Open() reads it if the screen isn't open yet
  SetActive(true);
  UpdateViewByState(state.as<int32_t>());
  setParamFinsihed();
}

void Panel_RecorderViewScript::OnPlunderResChange(const ValueList& args) {
  constexpr float kTime = 1;
  const auto gold = args.at(0).as<int32_t>(), food = args.at(1).as<int32_t>();
  const GameBattle::BattleDefenderItem& defender = *BattleData::Instance().Defender;
  Defender->CountTo(gold, food, kTime);
  Attacker->CountTo(std::max(defender.MaxPlunderCoin - gold, 0), std::max(defender.MaxPlunderFood - food, 0), kTime);
}

// --- Speed.

void Panel_RecorderViewScript::setSpeed(float timeScale) {
  World::current().clock.setTimeScale(timeScale);
  if (timeScale > 0) Text_RecorderAccelerate->text = timeScale == 1 ? "x1" : timeScale < 2 ? "x2" : "x4";
  Text_Pause->text = textOf(timeScale > 0 ? "UI_RecorderView_2" : "UI_RecorderView_9");
  // While the replay is paused, the marks keep showing the speed before the pause.
  if (timeScale > 0) Image_RecorderAccelerateNormal->setActive(timeScale == 1);
  if (timeScale > 0) Image_RecorderAccelerateFast->setActive(timeScale > 1);
  Image_PauseNormal->setActive(timeScale > 0);
  Image_PauseFast->setActive(timeScale == 0);
}

void Panel_RecorderViewScript::OnClickRecorderAccelerate() {
  constexpr float kFast = 1.5f, kFastest = 2;
  const float now = World::current().clock.timeScale();
  setSpeed(now == 0 || now == 1 ? kFast : now == kFast ? kFastest : 1);
}

void Panel_RecorderViewScript::OnClickPauseRecorder() {
  const float now = World::current().clock.timeScale();
  if (now > 0) bakTimeScale = now;
  setSpeed(now > 0 ? 0 : bakTimeScale);
}

using RecorderView = Panel_RecorderViewScript;
const MemberTable<Panel_RecorderViewScript, KvLib::BaseWidget> kPanel_RecorderViewScript =
    Members<&RecorderView::Defender, &RecorderView::Attacker, &RecorderView::Button_RecorderAccelerate,
        &RecorderView::Button_Pause, &RecorderView::Button_Return, &RecorderView::Text_RecorderAccelerate,
        &RecorderView::Text_Pause, &RecorderView::Image_RecorderAccelerateNormal,
        &RecorderView::Image_RecorderAccelerateFast, &RecorderView::Image_PauseNormal, &RecorderView::Image_PauseFast,
        &RecorderView::Text_Return>{};

}  // namespace Ostra
