#include <set>

#include "WorldTest.h"
#include "app/OperatingSystem.h"
#include "app/Platform.h"
#include "app/Preferences.h"
#include "world/Files.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

class App : public WorldTest {};

TEST_F(App, PreferencesSurviveARestartAndADamagedFileResetsThem) {
  dataFolder();
  service<Preferences>().setInt("rounds", 3);
  service<Preferences>().setFloat("volume", 0.1f);
  service<Preferences>().setText("name", "城");
  frames();
  service<Preferences>().remove("rounds");
  restart();  // changes that weren't saved yet are saved when the world ends
  EXPECT_EQ(service<Preferences>().getInt("rounds", 7), 7);
  EXPECT_EQ(service<Preferences>().getFloat("volume"), 0.1f);
  EXPECT_EQ(service<Preferences>().getText("name"), "城");
  EXPECT_EQ(service<Preferences>().getInt("name", 4), 4);  // a text isn't a number

  replaceFile(dataFolder() / "preferences.json", "{\"na");
  restart();
  EXPECT_EQ(service<Preferences>().getText("name", "none"), "none");
  EXPECT_TRUE(log.take("The preferences can't be read"));
}

TEST_F(App, FrequentPreferenceChangesAreWrittenOncePerSecond) {
  const auto written = [file = dataFolder() / "preferences.json"] { return readFile(file).value_or("none"); };
  std::set<std::string> files;
  for (int frame = 0; frame < 25; ++frame) {
    service<Preferences>().setInt("volume", frame);
    frames();
    files.insert(written());
  }
  EXPECT_EQ(files.size(), 3u);
  frames(10);
  EXPECT_THAT(written(), testing::HasSubstr("24"));
}

TEST_F(App, PreferencesAreWrittenWhenTheDiskHasSpaceAgain) {
  const auto unfinished = dataFolder() / "preferences.json.part";
  std::filesystem::create_directories(unfinished);  // the file can't be created, because a folder has its name
  service<Preferences>().setInt("rounds", 3);
  frames(50);
  EXPECT_TRUE(log.take("The preferences can't be saved"));  // and the fault is logged only once
  std::filesystem::remove(unfinished);
  frames(20);
  EXPECT_THAT(readFile(dataFolder() / "preferences.json").value_or("none"), testing::HasSubstr("rounds"));
}

TEST_F(App, DeviceKeepsItsIdAfterARestart) {
  dataFolder();
  const std::string id = ownDeviceId();
  restart();
  EXPECT_EQ(ownDeviceId(), id);
  service<Preferences>().remove("DeviceId");
  EXPECT_NE(ownDeviceId(), id);
}

TEST_F(App, FailedWriteKeepsTheOldFile) {
  const auto file = dataFolder() / "file";
  replaceFile(file, "old");
  // A folder has the name of the temporary file, so the file can't be created.
  std::filesystem::create_directories(dataFolder() / "file.part");
  EXPECT_THROW(replaceFile(file, "new"), Error);
  EXPECT_EQ(readFile(file), "old");
  EXPECT_EQ(readFile(dataFolder() / "none"), std::nullopt);
}

TEST_F(App, ListenersAreToldOfFocusChangesMessagesAndQuitting) {
  class Bridge : public Component {
  public:
    std::vector<std::string> heard;
    void onFocus(bool focused) override { heard.push_back(focused ? "focus" : "no focus"); }
    void OnPaid(std::string order) { heard.push_back(order); }
    void OnClosed(std::string) { destroyNow(object()); }
  };
  static const MemberTable<Bridge> kBridge = Members<&Bridge::OnPaid, &Bridge::OnClosed>{};
  const Ref<Bridge> bridge = makeObject("Channel")->add<Bridge>();
  OperatingSystem& application = service<OperatingSystem>();
  application.setFocus(false);
  EXPECT_TRUE(application.message("Channel", "OnPaid", "17"));
  EXPECT_THAT(bridge->heard, ElementsAre("no focus", "17"));
  EXPECT_FALSE(application.message("Channel", "OnRefused", ""));
  EXPECT_TRUE(log.take("The message OnRefused has no receiver: no component of an object 'Channel'"));
  bridge->object().add<Bridge>();  // the first of the two components destroys both
  EXPECT_TRUE(application.message("Channel", "OnClosed", ""));

  int exits = 0;
  application.exiting += [&] { ++exits; };
  application.quit();
  application.quit();
  EXPECT_EQ(exits, 1);
}

TEST_F(App, PlatformNamesAreParsed) {
  EXPECT_EQ(platformKindNamed("ios"), PlatformKind::Ios);
  EXPECT_THROW(platformKindNamed("console"), Error);
  EXPECT_GT(Platform::detect().memoryMegabytes, 0);
}

}  // namespace
}  // namespace Ostra
