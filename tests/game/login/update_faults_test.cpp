#include <sys/wait.h>
#include <unistd.h>

#include <climits>
#include <csignal>
#include <thread>

#include "../../../tools/pack/ScriptSigner.h"
#include "../PlayerTest.h"
#include "DiskFaults.h"
#include "Finger.h"
#include "account/GameHelper.h"
#include "hotscript/HotScriptManager.h"
#include "resources/Archive.h"
#include "ui/Screens.h"
#include "world/Files.h"

namespace Ostra {
namespace {

namespace fs = std::filesystem;

// Runs `work` in parallel processes, one for each processor, but at most eight. Each process gets its index and the
// number of processes. They are forked from this process, so they share what it has already loaded.
void inParallel(const std::function<void(size_t processIndex, size_t processCount)>& work) {
  const size_t processCount = std::clamp<size_t>(std::thread::hardware_concurrency(), 1, 8);
  std::fflush(stdout);  // otherwise each process would print the buffered text again
  std::vector<pid_t> processes;
  for (size_t processIndex = 0; processIndex < processCount; ++processIndex) {
    processes.push_back(fork());
    if (processes.back() != 0) continue;
    EXPECT_NO_THROW(work(processIndex, processCount));
    std::fflush(stdout);
    _exit(testing::Test::HasFailure());
  }
  for (const pid_t process : processes) {
    int status = 0;
    EXPECT_EQ(waitpid(process, &status, 0), process);
    EXPECT_EQ(status, 0) << "a process failed, see its messages above";
  }
}

// A client with a service that can offer newer versions of its files.
class Updating : public PlayerTest {
protected:
  Updating() { [[maybe_unused]] static const bool isPrepared = prepare(); }

  // Loads what each of the parallel processes would otherwise load again: the models of the login and the city, and the
  // function names for stack traces.
  bool prepare() {
    replaceFile(dataFolder() / "first/VersionData.txt", "damaged");
    haveRole();
    start(dataFolder() / "first");
    goOn();
    restart();
    EXPECT_TRUE(log.take("VersionData.txt"));
    return true;
  }

  // Returns the name and the text of an installed asset, in which `text` replaces the first `old`.
  static std::pair<std::string, std::string> changed(
      const std::string& asset, const std::string& old, const std::string& text) {
    const auto archive = Archive::open(packedContent() / asset);
    std::string content = *archive->read(archive->files().at(0));
    content.replace(content.find(old), old.size(), text);
    return {archive->files().at(0), content};
  }

  using Files = std::map<std::string, std::string>;  // files of an update by their paths

  // Lets the service offer a new version. Its login window contains an additional object with the name `object`.
  void offer(int version, const std::string& object, Files files = {}) {
    const std::string panel = "gameassets/gameui/panel_loginwindow", children = R"("children": [)";
    files[panel] = Archive::write({changed(panel, children, fmt::format(R"({}{{"name": "{}"}},)", children, object))});
    files["gameassets/jsondata/added"] = Archive::write({{"added.json", "{}"}});
    offerUpdate(version, files);
  }

  // Returns the two files of a new message box. Its buttons do nothing if one of the files is older than the other.
  Files messageBox(int version) const {
    const std::string box = "gameassets/gameui/dialog_messageui", module = "gameassets/hotscript/hotscriptdll";
    const std::string oldClass = R"(UI.Dialog_MessageUI")", newClass = fmt::format(R"(UI.Message_{}")", version);
    const auto script = changed(module, oldClass, newClass);
    const std::string signature = signer_.sign(HotScriptManager::DLLAssetName, script.second);
    return {{box, Archive::write({changed(box, oldClass, newClass)})},
        {module, Archive::write({script, {"signature", signature}})}};
  }

  // Lets clients that start from now on run the scripts that this test has signed.
  void trustScripts() {
    JsonObject config = parseJson(*readFile("content/resources/GameConfig.json"), "GameConfig.json").as_object();
    config["ScriptKey"] = signer_.publicKey();
    replaceFile(dataFolder() / "settings/GameConfig.json", writeJson(config));
  }

  // Starts the client. Confirms its messages until the player can log in, but no more than `mostMessages`. Returns the
  // messages.
  std::string play(const fs::path& computer, size_t mostMessages = 3) {
    restart();
    start(computer);
    std::string said;
    for (size_t i = 0; i < mostMessages; ++i) {
      waitUntil([&] { return sees("Dialog_MessageUI") || isInReach("Panel_Login/Input_Name"); }, "the login");
      if (!sees("Dialog_MessageUI")) break;
      said += message();
      tap("Button_OK");
    }
    return said;
  }

  // Plays until the login window contains `object`. Then opens and closes a message.
  void playUntilNew(const fs::path& computer, const std::string& object) {
    const std::string said = play(computer);
    if (said.find("出错") != std::string::npos || !sees(object)) throw Error("No {} after '{}'", object, said);
    screens().Alert("", "Are both files of the message box new?");
    tap("Dialog_MessageUI/Button_OK");
    waitUntil([&] { return !sees("Dialog_MessageUI"); }, "the end of the message");
  }

  const ScriptSigner signer_;
};

TEST_F(Updating, TimedOutDownloadIsRetried) {
  longestFrameOfWaiting = 10;
  offer(99, "Newest");
  local().add(R"({"when": {"path": "/files/gameassets/*"}, "but": {"silent": true}, "answer": "", "times": 3})");
  EXPECT_EQ(play(dataFolder() / "player"), "更新: 有新内容，共0.00MB。点“确定”开始下载。 [确定]");
  EXPECT_TRUE(sees("Newest"));
  EXPECT_TRUE(log.take("下载资源失败: Timeout"));
  log.clear();
}

TEST_F(Updating, BrokenModuleFallsBackToTheInstalledOne) {
  trustScripts();
  const std::string name = HotScriptManager::DLLAssetName, broken = "error('broken')";
  offerUpdate(99, {{"gameassets/hotscript/hotscriptdll",
                      Archive::write({{name + ".txt", broken}, {"signature", signer_.sign(name, broken)}})}});
  for (int start = 0; start < 2; ++start) {
    play(dataFolder() / "player");
    EXPECT_TRUE(isInReach("Panel_Login/Input_Name"));
    EXPECT_TRUE(log.take("The script module can't be started"));
    log.clear();
  }
  offer(100, "Newest", messageBox(100));
  playUntilNew(dataFolder() / "player", "Newest");
  log.clear();
}

// An update has damaged the dialog with the question about the next update. After a restart, the client asks with the
// installed files.
TEST_F(Updating, DamagedQuestionDoesntPreventTheNextUpdate) {
  const fs::path computer = dataFolder() / "player";
  const std::string dialog = "gameassets/gameui/dialog_messageui";
  const auto withoutButtons = changed(dialog, "Widgets/MessageBox", "Widgets/Window");
  offerUpdate(99, {{dialog, Archive::write({withoutButtons})}});
  play(computer);
  offer(100, "Newest");
  restart();
  start(computer);
  waitUntil([&] { return sees("Dialog_MessageUI"); }, "the question");
  EXPECT_FALSE(sees("Button_OK"));
  log.clear();
  play(computer);
  EXPECT_TRUE(sees("Newest"));
  log.clear();
}

// After an update and a visit to the city, one file of the client is deleted, shortened, overwritten or made
// unreadable. The player must still be able to log in.
TEST_F(Updating, DamagedFileNeverPreventsTheLogin) {
  offer(99, "Newest");
  const fs::path before = dataFolder() / "before";
  haveRole();
  crashesAt(INT_MAX, [&] {
    play(before);
    goOn();
    restart();
  });
  struct DamagedFile {
    std::string file;
    const char* what;
  };
  std::vector<DamagedFile> cases;
  for (const auto& entry : fs::recursive_directory_iterator(before))
    if (entry.is_regular_file() && !entry.path().string().ends_with("_Log.txt"))
      for (const char* what : {"gone", "cut", "noise", "unreadable"})
        cases.push_back({entry.path().lexically_relative(before), what});
  ASSERT_GT(cases.size(), 4 * 6u);

  const auto damage = [&](const DamagedFile& each, const fs::path& computer) {
    const fs::path file = computer / each.file;
    const std::string_view what = each.what;
    const size_t size = fs::file_size(file);
    if (what == "gone") fs::remove(file);
    if (what == "cut") fs::resize_file(file, size / 2);
    if (what == "noise") replaceFile(file, std::string(size, '\x7'));
    if (what == "unreadable") makeUnreadable(file);
    play(computer);
    if (!isInReach("Panel_Login/Input_Name") || !sees("Newest")) throw Error("{} {}: no login", each.file, each.what);
  };
  inParallel([&](size_t processIndex, size_t processCount) {
    for (size_t i = processIndex; i < cases.size(); i += processCount) {
      const fs::path computer = dataFolder() / std::to_string(i);
      fs::copy(before, computer, fs::copy_options::recursive);
      EXPECT_NO_THROW(crashesAt(INT_MAX, [&] { damage(cases[i], computer); })) << cases[i].file << " " << cases[i].what;
      fs::remove_all(computer);
    }
  });
}

// A crash or a full disk during an update. The test repeats the update, and the fault happens at another change to the
// disk each time.
struct UpdateFault {
  const char* name;
  bool isDiskFull = false;
  bool hasUpdatedBefore = false;
};
void PrintTo(const UpdateFault& accident, std::ostream* out) { *out << accident.name; }

class UpdateFaultTest : public Updating, public testing::WithParamInterface<UpdateFault> {
protected:
  // Runs an update in which the fault happens at the given change to the client's files; 1 is the first change. Then
  // checks that the next start completes the update. Returns false if the update made fewer changes.
  bool failsAt(int change) {
    const fs::path computer = dataFolder() / std::to_string(change);
    if (GetParam().hasUpdatedBefore) fs::copy(dataFolder() / "before", computer, fs::copy_options::recursive);
    const auto crash = [&] { return crashesAt(change, [&] { play(computer); }, computer); };
    const auto fillDisk = [&] {  // the disk is full from the given change on
      return crashesAt(INT_MAX, [&] {
        if (withFullDisk(change, [&] { play(computer, 2); }, computer)) raise(SIGKILL);
      });
    };
    const bool happened = GetParam().isDiskFull ? fillDisk() : crash();
    crashesAt(INT_MAX, [&] { playUntilNew(computer, "Newest"); });
    fs::remove_all(computer);
    return happened;
  }
};

TEST_P(UpdateFaultTest, NextStartCompletesTheUpdate) {
  trustScripts();
  if (GetParam().hasUpdatedBefore) {
    offer(98, "New", messageBox(98));
    crashesAt(INT_MAX, [&] { playUntilNew(dataFolder() / "before", "New"); });
  }
  offer(99, "Newest", messageBox(99));

  inParallel([this](size_t processIndex, size_t processCount) {
    size_t change = processIndex + 1;
    while (failsAt(static_cast<int>(change))) change += processCount;
    EXPECT_GT(change, 20u);
  });
}

INSTANTIATE_TEST_SUITE_P(AtEveryChange, UpdateFaultTest,
    testing::Values(UpdateFault{.name = "CrashInTheFirstUpdate"},
        UpdateFault{.name = "CrashInALaterUpdate", .hasUpdatedBefore = true},
        UpdateFault{.name = "FullDisk", .isDiskFull = true}),
    [](const auto& info) { return info.param.name; });

// The player can close the client at any time, even while work is running in the background. The client must neither
// crash nor hang.
class ClientExitTest;
struct ExitMoment {
  const char* name;
  void (ClientExitTest::*begin)();  // the work that is running when the client is closed
};
void PrintTo(const ExitMoment& moment, std::ostream* out) { *out << moment.name; }

class ClientExitTest : public Updating, public testing::WithParamInterface<ExitMoment> {
public:
  void open() {}  // nothing to do: the client is already starting
  void update() { press("Dialog_MessageUI/Box/Buttons/Button_OK"); }
  void load() {
    logIn();
    press("Button_BeginGame");
  }
  void logOut() {
    load();
    waitFor(kLord);
    GameHelper::LogoutAndReloadLoginScene();
  }

protected:
  void logIn() {
    // Several processes run this test at the same time. Each process needs its own account, because a second login with
    // the same name ends the first one.
    enter("Panel_Login/Input_Name", std::to_string(getpid()));
    enter("Panel_Login/Input_Password", "pw");
    tap("进入游戏");
  }
  // Taps the button until it is hidden or covered, and then returns at once.
  void press(const std::string& button) {
    waitUntil([&] { return isInReach(button); }, button);
    for (; isInReach(button); step()) Finger().click(button);
  }
};

TEST_P(ClientExitTest, ClientClosesAtAnyMoment) {
  haveRole();
  if (GetParam().begin == &ClientExitTest::update) offer(99, "Newest");
  constexpr size_t kTimes = 100;
  // Maximum seconds for a round, in which one client ends and the next one starts; enough for busy machines.
  constexpr unsigned kLongest = 600;
  const auto visit = [&](size_t processIndex, size_t processCount) {
    for (size_t i = processIndex; i < kTimes; i += processCount) {
      alarm(kLongest);
      restart();
      ClientTest::start(dataFolder() / std::to_string(i));
      (this->*GetParam().begin)();
      for (size_t frame = 0; frame < i; ++frame) frames(1, 0.033);  // closes the client after 0 to 99 frames
    }
    restart();
    alarm(0);
    log.clear();
  };
#if __has_feature(thread_sanitizer)  // the thread sanitizer can't follow the threads of a forked process
  return visit(0, 4);
#endif
  inParallel(visit);
}

INSTANTIATE_TEST_SUITE_P(Updating, ClientExitTest,
    testing::Values(ExitMoment{"Starting", &ClientExitTest::open}, ExitMoment{"Updating", &ClientExitTest::update},
        ExitMoment{"Loading", &ClientExitTest::load}, ExitMoment{"LoggingOut", &ClientExitTest::logOut}),
    [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace Ostra
