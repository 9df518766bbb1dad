#pragma once

#include <atomic>
#include <functional>

#include "WorldTest.h"
#include "app/Platform.h"
#include "service/LocalService.h"

namespace Ostra {

// The whole client with the packed content, as a program starts it, beside a service of its own. A test does what a
// player does, and reads what a player reads:
//
//   start();
//   enter("Panel_Login/Input_Name", "ann");
//   tap("Panel_Login/Button_OK");
//   EXPECT_EQ(message(), "提示: 账号或密码不对，请重新输入。 [确定]");
//   tap("确定");
//
// A thing on the screen is named by what is written on it, or by its object: "Panel_Login/Button_OK" is a Button_OK
// somewhere below a Panel_Login. Each call waits until the thing is in sight. When that never happens the test fails
// with what is there instead, and leaves a picture of it.
class ClientTest : public WorldTest {
protected:
  // `tell` gets the service's log line for each request, on the service's thread. `fight` is the program that fights
  // the raids of bots on absent players; without it, there are none.
  explicit ClientTest(std::function<void(const std::string&)> tell = {}, const std::filesystem::path& fight = {});
  ~ClientTest() override;

  static const std::filesystem::path& packedContent();

  void followGuide(bool isTaught = true);  // of clients that start from now on; without it, nobody is taught anything

  // A client that runs already ends first, as one that is closed and opened again.
  void start() { start(dataFolder() / "player"); }
  void start(const std::filesystem::path& data);  // where the player's things lie
  LocalService& local() { return *local_; }
  // It ends, and begins again without the rows that were added. From the first time on it keeps its players.
  void restartService();
  PlatformKind platform = PlatformKind::Desktop;  // as which the client starts
  bool listens = false;                           // to what is said before and after battles; else he skips it
  int longestFrameOfWaiting = 50;                 // ms; few where the service stays silent until the time-out

  void waitFor(const std::string& thing);
  void waitUntil(const std::function<bool()>& isSo, const std::string& what);
  bool sees(const std::string& thing) const { return bool(find(thing)); }  // now
  bool isInReach(const std::string& thing) const;                          // nothing lies over it
  static bool isReached(const Object& thing);
  void tap(const std::string& thing);
  void tapFirst(const std::string& list, const std::string& button);  // in the first cell: "Panel_Shop/Box/List_Offers"
  void enter(const std::string& field, const std::string& text);      // in place of what stands there
  std::string read(const std::string& thing);                         // the text there

  std::string message();  // of the box that came up: "提示: 要离开游戏吗？ [取消] [确定]"

  // For the client and for the service, who live by one clock. What was asked is answered before.
  void pass(std::chrono::minutes time);

  void savePicture(const std::filesystem::path& file, int width = 1136);  // of a screen that is 640 high
  void step(int frames = 1);  // the client doesn't get ahead of those who still have to answer

  // The pixel where a finger reaches it, once it stands still.
  vec2 aim(const std::function<Ref<Object>()>& find, const std::string& what);

private:
  Ref<Object> find(const std::string& thing) const;
  vec2 aim(const std::string& thing) {
    return aim([&] { return find(thing); }, thing);
  }
  bool isWaiting() const;
  void skipTalk() const;
  void letTheServiceAnswer() const;

  const std::shared_ptr<std::atomic<WallTime>> now_;  // for the service: what the client read last
  LocalService::Options service_;
  std::unique_ptr<LocalService> local_;
  bool isRunning_ = false;
  int framesOfWaiting_ = 0;
};

}  // namespace Ostra
