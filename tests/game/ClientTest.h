#pragma once

#include <atomic>
#include <functional>
#include <map>

#include "WorldTest.h"
#include "app/Platform.h"
#include "service/LocalService.h"

namespace Ostra {

// Runs the whole client with the packed content, like the real program, and a local game server of its own. The test
// taps and types like a player, and reads the texts on the screen:
//
//   local().player("ann");
//   start();
//   enter("Panel_Login/Input_Name", "ann");
//   enter("Panel_Login/Input_Password", "pw");
//   tap("进入游戏");
//   tap("确定");  // closes the operator's notice
//   tap("我已阅读并同意");
//   tap("开始游戏");
//   EXPECT_EQ(read("Panel_PlayerMainView/Text_Name"), "ann");
//
// Objects on the screen are named by their text or by their path: "Panel_Login/Button_OK" is an object Button_OK
// somewhere below an object Panel_Login. Unless a function says otherwise, it waits until the object is visible. If the
// object doesn't appear, the test fails, lists the visible texts and saves a picture.
class ClientTest : public WorldTest {
protected:
  // `tell` gets each line of the service's log, usually on the service's thread. `fight` is the path of the program
  // that simulates raids on absent players; empty: there are no such raids.
  explicit ClientTest(std::function<void(const std::string&)> tell = {}, const std::filesystem::path& fight = {});
  ~ClientTest() override;

  static const std::filesystem::path& packedContent();

  // Turns the tutorial and its first battle on or off, for clients that are started later.
  void followGuide(bool isOn = true);

  // Starts the client. If a client is already running, it is closed first.
  void start() { start(dataFolder() / "player"); }
  void start(const std::filesystem::path& data);  // `data`: folder of the player's files
  LocalService& local() { return *local_; }
  // Lets the service offer an update with these files: their contents by their paths.
  void offerUpdate(int version, const std::map<std::string, std::string>& files);
  // Restarts the service without the answers that the test has added. Players are lost at the first restart, and saved
  // in a file from then on.
  void restartService();
  PlatformKind platform = PlatformKind::Desktop;  // the platform on which the client starts
  // True: the dialogues before and after battles stay open; false: the test closes them.
  bool listens = false;
  // Maximum ms for which the test pauses in each frame while the client waits for an answer. A lower value shortens
  // tests that wait for a time-out.
  int longestFrameOfWaiting = 50;

  // True: frames run faster, but the service may take more of them to get a message. For long games.
  bool isHasty = false;

  void waitFor(const std::string& thing);
  void waitUntil(const std::function<bool()>& isSo, const std::string& what);
  bool sees(const std::string& thing) const { return bool(find(thing)); }  // doesn't wait
  bool isInReach(const std::string& thing) const;  // visible, and nothing covers its middle; doesn't wait
  static bool isReached(const Object& thing);
  void tap(const std::string& thing);
  // Taps a button in the first cell of a list, such as "Panel_Shop/Box/List_Offers".
  void tapFirst(const std::string& list, const std::string& button);
  void enter(const std::string& field, const std::string& text);  // replaces the old text
  std::string read(const std::string& thing);                     // returns the object's text

  std::string message();  // title, text and buttons of the open message box: "提示: 要离开游戏吗？ [取消] [确定]"

  // Moves the clocks of the client and the service forward. If the client is connected to the game server, first waits
  // until the server has answered earlier messages.
  void pass(std::chrono::minutes time);

  void savePicture(const std::filesystem::path& file, int width = 1136);  // the height is 640 pixels
  void step(int frames = 1);  // runs frames; while the client waits for an answer, they take real time

  // Waits until the object has stopped moving and can be touched. Returns the pixel at which to touch it.
  vec2 aim(const std::function<Ref<Object>()>& find, const std::string& what);

private:
  Ref<Object> find(const std::string& thing) const;
  vec2 aim(const std::string& thing) {
    return aim([&] { return find(thing); }, thing);
  }
  bool isWaiting() const;
  void skipTalk() const;

  // The client's time when it last read its clock; the service uses the same time.
  const std::shared_ptr<std::atomic<WallTime>> now_;
  LocalService::Options service_;
  std::unique_ptr<LocalService> local_;
  bool isRunning_ = false, followsGuide_ = false;
  int framesOfWaiting_ = 0;
};

}  // namespace Ostra
