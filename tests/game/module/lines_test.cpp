#include "../PlayerTest.h"
#include "field/BattleScene.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/HotScriptManager.h"
#include "interpreter/ScriptDomain.h"
#include "match/BattleState.h"
#include "record/LocalRecordModel.h"
#include "record/Recorder.h"

namespace Ostra {
namespace {

// Runs Lua code that a later version of the script module may contain. It uses functions of the client that the present
// module doesn't use.
class ScriptFunctionsTest : public PlayerTest {
protected:
  static std::string run(const std::string& line) {
    const auto& module = HotScriptManager::Instance().appdomain();
    module->run("Line = Line or class('Test.Line') Line.Run = function() " + line + " end", line);
    return module->invoke("Test.Line", "Run").as<std::string>();
  }
};

struct ScriptTestCase {
  const char* script;  // Lua code; may use variables that earlier cases have set
  const char* gives;
};

// Each entry is Lua code and the text that it must return.
constexpr ScriptTestCase kLines[] = {
    // Scripts that use the ground, buildings and soldiers.
    {"G = native.GameSceneHelper return tostring(G.Instance() ~= nil and G.Grid_X == G.GridArray:width())", "true"},
    {"return G.GridArray:find(3, 4):key() .. tostring(G.GridArray:find(-1, 0))", "3@4nil"},
    {"return tostring(G.InInternal) .. tostring(next(G.BuildingList) ~= nil)", "falsetrue"},
    {"local hall = native.PlayerInfo.Instance():MapRawData():GetTownHall()"
     " return tostring(G.GetBuildingDataByGuid(hall.Guid).tid == hall.tid)",
        "true"},
    {"local hall = native.PlayerInfo.Instance():MapRawData():GetTownHall() local found = G.GetBuilding(hall.Guid)"
     " return found:GetTID() .. tostring(G.BuildArray(hall.PosX .. '@' .. hall.PosY) == found:object())",
        "TID_BUILDING_TOWNHALLtrue"},
    {"local tree = native.PlayerInfo.Instance():MapRawData():GetBuildingDataByBuildCodeName('Tree')"
     " local gone = G.RemoveBuilding(G.GetBuilding(tree.Guid))"
     " return gone:GetTID() .. tostring(G.GetBuilding(tree.Guid)) .. tostring(G.BuildArray(tree.PosX .. '@' .. "
     "tree.PosY))",
        "TID_OBSTACLE_TREEnilnil"},
    {"Below = native.BuildingInfo.Of(native.PlayerInfo.Instance():MapRawData():GetTownHall()).BuildBottomPanel"
     " Below:RefreshButton_LevelState(true, 7) return Below.Guid .. tostring(Below:GetCurState())",
        "7true"},
    {"User = native.UserData.Instance() User.userInfo.user_characters = {Archer = native.UserTroops{num = 12, level = "
     "3}}"
     " return User:getCharactersCount('') .. User:getTidLevel('Archer') .. User.userInfo.user_name",
        "123USER_NAME"},
    // Scripts that use web services and gems.
    {"return tostring(native.ServerPath.getRankTrainUnit ~= nil)", "true"},
    {"return tostring(pcall(native.ServerPath.At, 'http://elsewhere.example', 'news'))", "false"},
    {"return tostring(pcall(native.ServerPath.At, 'URL', '/elsewhere.example/news'))", "false"},
    {"native.WebRequests.Get(native.ServerPath.At('AccountCentre', 'jsonp/UserBean/getNews?param0={0}'), {5},"
     " function(answer) News = answer end) return ''",
        ""},
    {"return News", "fresh"},
    {"local gems = native.ScepterGemHelper"
     " local icon = native.Icons.Get(native.IconType.Scepter, gems.GetScepterIcon(7))"
     " return gems.GetAttrText(6, 0.05, true) .. tostring(icon ~= nil)",
        "攻击加成+5%true"},
    // Scripts that read and change the player's data.
    {"Player, Hall = native.PlayerInfo.Instance(), native.PlayerInfo.Instance():MapRawData():GetTownHall()"
     " native.Messages.Ask('C2S_Return_Home', Hall.Group, Hall.Guid, {}, function(home)"
     "   Player:InitFromLoginJson({data = home}, function() Came = 'home' end) end)"
     " return ''",
        ""},
    {"return Came", "home"},
    {"native.Messages.Ask('C2S_Return_Home', Hall.Group, Hall.Guid, {}, function(home)"
     "   Player:InitFromCityJson(home.city, function() Came = 'anew' end) end)"
     " return ''",
        ""},
    {"return Came .. tostring(Player:IsMyCity())", "anewtrue"},
    {"local P, Kind = native.PlayerInfo, native.ShowItemType"
     " return tostring(P.HasNum(Kind.Token, 'Gold') > 0 and P.HasNum(Kind.Token, 'Gold') == P.HasNum('Gold', 'Gold'))",
        "true"},
    {"local works = {[3] = native.WorkShopModel.Of(3, 'Work_1', 0, 600000, false)}"
     " native.PlayerInfo.Instance().PlayersWorks = works"
     " return native.PlayerInfo.Instance().PlayersWorks['3'].WorkTable.OutPutReq",
        "req_work_out_1"},
    {"native.PlayerInfo.Instance().PlayersWorks = {} return tostring(native.PlayerInfo.Instance():IsMyCityReal())",
        "true"},
    {"local event = native['GameData::QuestMissionVO']{codeName = 'Fair', passStage = {'1', '2'}, rewarded = {'1'}}"
     " return #event.passStage .. event.rewarded[1]",
        "21"},
    {"local events = native['GameData::EventData'].Instance()"
     " events.EventList = {{codeName = 'Fair', passStage = {'1', '2'}, rewarded = {'1'}}}"
     " return #events:PassStageDic().Fair .. events:RewardedDic().Fair[1]",
        "21"},
    {"local lineup = native['GameData::LineupData'].Instance():GetDataByKey(native.BattleLineupType.Attack)"
     " return #lineup.lineupHeros .. lineup.spells[1]",
        "5Spe_huojian"},
    {"Hero = native['GameData::PlayerHeroData'].Instance():GetAllValues()[1]"
     " Hero:ChangeHeroFosterState('1') return tostring(Hero.fosterSlot['1'])",
        "true"},
    {"local told = native['XqProtocol::S2C_HeroData']{instanceId = 77, codeName = 'Her_yunque', level = 7}"
     " local hero = native.HeroDataHelper.NewHeroData(told, {}, {}) return hero.GUID .. ' ' .. hero.Level",
        "77 7"},
    {"local skills = native.PlayerBattleSkillData.Instance()"
     " skills:StartStudySkill('Spe_huojian', 2, native.PlayerInfo.Instance():ServerTime(), 300)"
     " local length = skills.StudyTime:GetAllSecond() skills:StopStudy() return string.format('%d', length)",
        "300"},
    {"local gain = {type = native.TokenType.Gold, num = 5, catalog = 'Gold', extend = '', extend2 = '', extendinfo = "
     "{}}"
     " gain = native['QDNWDef::DefInstance'].createDefReqs({gain})[1] return gain.codename .. ' ' .. gain.num",
        "Gold 5"},
    {"return string.format('%d', native.ReckonByTimeModel.Of(function() end):GetAllSecond())", "0"},
    // Scripts that use screens and widgets.
    {"native.Screens.OnShowUIFinished():add(function(id) Shown = id end) native.Screens.Show('Dialog_Bag') return ''",
        ""},
    {"native.Screens.Close(native.Screens.Get('Dialog_Bag')) return Shown", "Dialog_Bag"},
    {"return tostring(native.Screens.IsShow('Dialog_Bag'))", "false"},
    {"Question = native['HotScript::UI::Param::Dialog_IconMessageUIParam']{Title = 'Gold', Context = 'Buy?',"
     " ContextEX = 'Today only', OnRefreshCallBack = function() Anew = 'shown anew' end}"
     " native.Screens.Show('Dialog_IconMessageUI', Question) return ''",
        ""},
    {"local asks = native.Screens.Get('Dialog_IconMessageUI').Text_Context.text"
     " native.Screens.SetParam('Dialog_IconMessageUI', Question) return asks",
        "Buy?\nToday only"},
    {"native.Screens.Close('Dialog_IconMessageUI') return Anew", "shown anew"},
    {"local head = native.PlayerHeadModel() head.HeadTableItem = native.Tables.All('head_icon')[2]"
     " return tostring(head.HeadTableItem.ListID == native.Tables.All('head_icon')[2].ListID)",
        "true"},
    {"local tween = G.BuildRootTrans():add('UTweenAlpha') tween.onFinished = function() Ended = 'once' end"
     " tween.onFinished() return Ended",
        "once"},
    {"local fates = native['HotScript::UI::Param::Dialog_HeroFateInfoParam']{HeroData = Hero, NoMyData = true}"
     " return tostring(fates.HeroData.codeName == Hero.codeName)",
        "true"},
    // Scripts that use the time.
    {"Hub = native.RunTimer.Instance() Hub.OnUpdate:add(function() Seen = Hub:NowTime() end)"
     " return tostring(Hub.IsUpdate)",
        "false"},
    {"return tostring(Seen == Hub:NowTime())", "true"},
    // Scripts that use texts, tasks and other helpers.
    {"return native.GameHelper.GetDecimalToPercent(0.1225, 1) .. native.GameHelper.GetDecimalToPercent(0.256, 0)",
        "12.3%25%"},
    {"local H = native.GameHelper return H.GetServerID('10000000042') .. ' ' .. H.GetServerID('1000000042x')", "42 0"},
    {"return tostring(native.GameHelper.GetServerText('10000000042') == native.GameHelper.GetServerText(10000000042))",
        "true"},
    {"local L = native['QDNWDef::DefUILanguage'] return L.GetTimeString(3900000, L.NORMAL) .. L.Pause", "1小时5分、"},
    {"local Chest = native.RandomTaskActiveVO"
     " return tostring(Chest{ListID = '1', state = Chest.STATE_ALREADY_RECEIVE}.state)",
        "2"},
    {"native.RandomTaskVO.OnTaskStateChange:add(function() Told = 'told' end) native.RandomTaskVO.OnTaskStateChange()"
     " return Told",
        "told"},
    {"return native.GotoItemHelper.ParamToString(native['HotScript::UI::Param::Panel_FeatParam']{Page = 3})",
        R"(HotScript::UI::Param::Panel_FeatParam#{"Page":3})"},
    {"local levels = native.PveData levels.Instance():IsOpenShop(true)"
     " return levels.GetLevelEndStar('PVE_1') .. tostring(levels.Instance():IsOpenShop())",
        "1true"},
    {"local shown = native.ArenaHeroData.Of(Hero) return shown.ID .. ' ' .. shown.HeroCodeName", "1 Her_yunque"},
    {"local Module = native.HotScriptManager.Instance()"
     " return Module:GetTypesByAttribute('HotScriptUICtrlAttribute')[1].TargetUIID",
        "Panel_SetName"},
    {"return tostring(native.HotScriptClassMapping.PlayerSpoilData() == require('Spoils').Instance)", "true"},
    {"local C = native.Channel return tostring(C.Instance():GetChannelID() == C.GetChannelID())", "true"},
    {"local R = native.Recorder return R.Decompress(R.CompressText('1530,4,88,2411,'))", "1530,4,88,2411,"},
    {"return tostring(native.BattleParameterModel.GetInstance().MOVE_SPEED_MAX)", "6.0"},
};

TEST_F(ScriptFunctionsTest, ScriptsCanCallFunctionsThatTheModuleDoesntUse) {
  local().add(R"([{"when": {"path": "*/getNews", "param0": "5"}, "answer": "fresh"}])");
  enterCity(writeJson(warrior()));
  for (const ScriptTestCase& line : kLines) {
    SCOPED_TRACE(line.script);
    try {
      EXPECT_EQ(run(line.script), line.gives);
    } catch (const std::exception& fault) {
      ADD_FAILURE() << fault.what();
    }
    pass(std::chrono::minutes(0));  // waits for the answers to all requests
    step(20);
  }
  using Mapping = HotScriptClassMapping;  // the functions of the script module that the client can call
  EXPECT_EQ(Mapping::HotScript_GameModule_Expedition_UI_Dialog_Expedition_Dialog_ExpeditionCtrl_GetNowPass(), 0);
}

TEST_F(ScriptFunctionsTest, ScriptsCanStartBattles) {
  using Scene = KvLib::GameSceneType;
  enterCity(writeJson(warrior()));
  const auto lead = [this](
                        const std::string& way, Scene scene, const std::function<void()>& look = [] {}) {
    SCOPED_TRACE(way);
    run(way + " return ''");
    waitUntil([&] { return battle() && battle()->SceneType() == scene && battle()->IsLoad(); }, "the battlefield");
    look();
    run("native.CommonMessageHandle.Instance():SendOnC2S_Return_Home() return ''");
    waitUntil([this] { return isInTheGame(); }, "the city");
  };

  Json found;
  std::string kept;
  lead(
      "local hall = native.PlayerInfo.Instance():MapRawData():GetTownHall()"
      " native.Messages.Send('C2S_Search_opponents', hall.Group, hall.Guid, {ignored = '0', direction = 0})",
      Scene::PlunderScene, [&] {
        found = parseJson(Recorder::Instance().matchJson, "the match");
        battleState().isRecorded = true;
        Recorder::Instance().MakeJson();
        kept = std::to_string(LocalRecordModel::all().at(0).ReportTime);
      });
  const auto isPvp = [](const char* expected) {
    return [expected] { EXPECT_EQ(run("return tostring(native.StageScene.Instance():IsPvp())"), expected); };
  };
  lead("native.Raids.StartPVPByJson({stageCodename = 'PVE_1'}, native.BattleModeType.PVP)", Scene::PveScene,
      isPvp("true"));

  const auto change = [&](const std::string& arguments, Scene scene) {
    lead("native.PlayerScene.ChangeToBattleScene(native.BattleModeType." + arguments + ")", scene);
  };
  const auto quoted = [](const Json& json) { return "[==[" + writeJson(json) + "]==]"; };
  change("PVE, 'PVE_1'", Scene::PveScene);
  change("Record, '" + kept + "'", Scene::PlunderRecordScene);
  // A battle report also contains the attacker's name, level and honour.
  found.as_object().insert({{"name", "Ann"}, {"level", 7}, {"honor", 0}});
  change("Record, '', {exInfo = " + quoted(found) + ", cityInfo = " + quoted(found.at("oppCity")) + "}",
      Scene::PlunderRecordScene);
  local().add(writeJson(JsonObject{{"when", {{"message", "C2S_Revenge"}}}, {"answer", {{"data", found}}}}));
  change("Revenge, '5', {forceFlag = '0', costGem = '0'}", Scene::PlunderScene);
}

}  // namespace
}  // namespace Ostra
