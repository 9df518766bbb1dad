#include "WorldTest.h"
#include "app/OperatingSystem.h"
#include "app/Platform.h"
#include "core/ClientData.h"
#include "core/GameQualitySetting.h"
#include "core/RunPlatformHelper.h"
#include "core/Session.h"
#include "core/Stopwatch.h"
#include "core/UtilityPath.h"
#include "drawing/Drawing.h"
#include "resources/Resources.h"

namespace Ostra {
namespace {

using GameData::ClientData;

class Device : public WorldTest {
protected:
  static Platform& platform() { return service<Platform>(); }
};

TEST_F(Device, MemorySizeIsLookedUpByModelThenByPlatform) {
  struct List : AssetSource {
    std::optional<std::string> read(const std::string& path) override {
      if (path != "DeviceInfo.json") return std::nullopt;
      return R"({"Pad 5": {"DeviceModel": "Pad", "RAMSize": 1024}, "Unknown": {"DeviceModel": "?", "RAMSize": 4096},
          "Unknown_Android": {"DeviceModel": "Phone", "RAMSize": 3000}})";
    }
  };
  struct Case {
    const char* model;
    PlatformKind kind;
    int memory;
  };
  for (const auto& [model, kind, memory] :
      {Case{"Pad 5", PlatformKind::Ios, 1024}, {"pad 5", PlatformKind::Desktop, 4096},
          {"pad 5", PlatformKind::Android, 3000}, {"pad 5", PlatformKind::Ios, 2048}}) {
    restart();
    service<Resources>().add(std::make_unique<List>());
    platform().deviceModel = model;
    platform().kind = kind;
    EXPECT_EQ(RunPlatformHelper::DeviceInfo().RAMSize, memory);
  }
  restart();
  EXPECT_EQ(RunPlatformHelper::DeviceInfo().DeviceModel, "UnknownNull");
}

TEST_F(Device, QualityFollowsTheHardwareUntilThePlayerChooses) {
  struct Case {
    int processors, megahertz;
    GameQualityType quality;
  };
  for (const auto& [processors, megahertz, quality] :
      {Case{8, 2200, GameQualityType::Hight}, {8, 2199, GameQualityType::Low}, {7, 9000, GameQualityType::Low}}) {
    restart();
    platform().kind = PlatformKind::Android;
    platform().processors = processors;
    platform().processorMegahertz = megahertz;
    EXPECT_EQ(GameQualitySetting::Instance().QualityType(), quality);
  }
  restart();
  EXPECT_EQ(GameQualitySetting::Instance().QualityType(), GameQualityType::None) << "on computers, the module chooses";
  dataFolder();
  GameQualitySetting::Instance().SetQualityType(GameQualityType::Low);
  restart();
  EXPECT_TRUE(ClientData::Instance().Quality());
}

TEST_F(Device, QualitySettingShowsAndHidesMarkedObjects) {
  const Ref<Object> building =
      make(R"({"name": "b", "components": [{"type": "QualityObject"}], "children": [{"name": "High"}]})");
  const Ref<Object> shield =
      make(R"({"name": "Effect_Bui_hudun_1", "children": [{"name": "a", "children": [{"name": "p"}]}]})");
  auto& setting = GameQualitySetting::Instance();
  const auto shown = [&](GameQualityType type) {
    setting.SetQualityType(type);
    setting.BuildQualitySet({building->component<QualityObject>(), shield->child("a/p")->add<QualityObject>()});
    return std::array{building->child("High")->active(), building->active(), shield->child("a/p")->active()};
  };
  EXPECT_EQ(shown(GameQualityType::Low), (std::array{false, false, true}));
  EXPECT_EQ(service<DrawingQuality>().samples, 0);
  EXPECT_EQ(shown(GameQualityType::Hight), (std::array{true, true, true}));
  EXPECT_EQ(service<DrawingQuality>().samples, 2);
}

TEST_F(Device, SettingsAreStoredOnTheDeviceAndBattleSpeedPerUser) {
  dataFolder();
  int told = 0;
  auto* settings = &ClientData::Instance();
  EXPECT_TRUE(settings->AutoBattleSettings());
  EXPECT_EQ(settings->MusicVolume(), 1);
  settings->OnMusicMuteChange += [&] { ++told; };
  settings->SetMusicMute(true);
  settings->AutoBattleSettings(false);
  session().setUserId(3'000'000'000);
  settings->BattleSpeed(2);
  EXPECT_EQ(told, 1);

  restart();
  settings = &ClientData::Instance();
  EXPECT_TRUE(settings->MusicIsMute());
  EXPECT_FALSE(settings->AutoBattleSettings());
  EXPECT_EQ(settings->BattleSpeed(), 1);
  session().setUserId(3'000'000'000);
  EXPECT_EQ(settings->BattleSpeed(), 2);
}

TEST_F(Device, DataFolderUrlConvertsBackToItsPath) {
  platform().dataFolder = "/data/game";
  for (const PlatformKind kind :
      {PlatformKind::Desktop, PlatformKind::Editor, PlatformKind::Android, PlatformKind::Ios}) {
    platform().kind = kind;
    EXPECT_EQ(UtilityPath::GetDir(UtilityPath::GetExterPath()), "/data/game/");
  }
  EXPECT_EQ(UtilityPath::ConvertLanguageImageDir("Assets/GameAssets/UI"), "Assets/GameAssets/_LanguageImage/UI");
  platform().dataFolder.clear();
}

class Timing : public WorldTest {};

TEST_F(Timing, TimeBudgetExpiresAfterItsMilliseconds) {
  StopwatchItem budget(StopwatchUseType::HalfTheFrame, true);
  const StopwatchItem idle(StopwatchUseType::HalfTheFrame, false);
  stopwatch += 0.011;
  EXPECT_FALSE(budget.CheckTimeOver());
  stopwatch += 0.001;
  EXPECT_TRUE(budget.CheckTimeOver());
  budget.ResetAndStart();
  EXPECT_FALSE(budget.CheckTimeOver());
  EXPECT_FALSE(idle.CheckTimeOver());
  const StopwatchItem unknown(StopwatchUseType{9}, true);
  stopwatch += 1e6;
  EXPECT_FALSE(unknown.CheckTimeOver());
  EXPECT_TRUE(log.take("未找到使用类型:9"));
}

TEST_F(Timing, FunctionCallsAreCountedAndTimed) {
  TestFunction function("A.b");
  for (const double seconds : {0.004, 0.004, 0.002}) {
    function.Call();
    stopwatch += seconds;
    function.Finished();
    stopwatch += 1;
  }
  EXPECT_EQ(
      TestFunction::OutExcelText(), "方法名\t调用次数\t执行时间(毫秒)\t平均执行时间(毫秒)\nA.b\t3\t10\t3.333333\n");
  TestFunction::ResetAll();
  EXPECT_EQ(function.ToString(), "方法名:A.b\t调用次数:0\t执行时间:0毫秒\t平均执行时间:0毫秒");

  StopwatchHelper::Start("loading");
  stopwatch += 1.5;
  StopwatchHelper::Stop("loading");
  stopwatch += 1;
  EXPECT_EQ(StopwatchHelper::ElapsedSeconds("loading"), 1.5f);
  EXPECT_EQ(StopwatchHelper::ElapsedSeconds("never"), 0);
  EXPECT_EQ(StopwatchHelper::StopwatchFunc([&] { stopwatch += 0.02; }), 20);
  const auto timed = StopwatchHelper::StopwatchFunc([&]() -> Value { throw Error("a timed fault"); });
  EXPECT_FALSE(timed.result);
  EXPECT_TRUE(log.take("a timed fault"));
}

}  // namespace
}  // namespace Ostra
