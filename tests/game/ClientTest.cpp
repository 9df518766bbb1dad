#include "ClientTest.h"

#include <unistd.h>

#include <thread>

#include "../service/UntrustedClient.h"
#include "Finger.h"
#include "app/Window.h"
#include "assets/VersionRecords.h"
#include "boot/Client.h"
#include "canvas/EventSystem.h"
#include "canvas/InputField.h"
#include "canvas/Text.h"
#include "core/Md5Util.h"
#include "core/Session.h"
#include "drawing/PictureFile.h"
#include "drawing/Shapes.h"
#include "field/BattleScene.h"
#include "net/HttpRequestManager.h"
#include "net/SendHeartMessageManager.h"
#include "net/SendJsonDataToServerHelper.h"
#include "net/SocketManager.h"
#include "objects/Camera.h"
#include "objects/RectTransform.h"
#include "reflection/Type.h"
#include "resources/Archive.h"
#include "resources/ArchiveThread.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"
#include "tables/ExcelData.h"
#include "ui/UIManager.h"
#include "ui/UIRootScript.h"
#include "world/Files.h"
#include "world/Global.h"

namespace Ostra {

namespace fs = std::filesystem;

namespace {

constexpr double kFrame = 1. / 30;
constexpr double kLongestWait = 60;                         // seconds of game time; longer than any time-out
constexpr auto kLongestRealWait = std::chrono::minutes(5);  // for busy machines
constexpr int kFramesOfAPromptAnswer = 20;
constexpr int kFramesToAim = 3;
constexpr int kFramesBetweenTaps = 10;  // a click blocks all buttons for a moment
constexpr float kOutOfSight = 10000;    // height of a new screen until it has its layout and its content

// Waits until all requested archives are open, so that a slow disk takes no game time.
// It always waits for another thread. So on a busy machine, the service also gets more time for each frame.
void letFilesOpen() {
  try {
    // The archive "nowhere" doesn't exist. Its error arrives only when all earlier archives are open.
    ArchiveOpening("nowhere").result();
  } catch (const Error&) {
  }
}

// Models are loaded once and shared by all clients of the test program.
const SharedShapeCache& models() {
  static const auto models = std::make_shared<ModelShapeCache>();
  return models;
}

std::vector<Ref<Object>> inSight() {
  std::vector<Ref<Object>> found;
  for (const Ref<Object>& root : rootObjects())
    root->walk([&](const Object& object) {
      if (object.activeInTree()) found.emplace_back(const_cast<Object*>(&object));
      return object.activeInTree();
    });
  return found;
}

// Returns true if the object has the last name of the path, and objects above it have the other names, in this order.
// Example: "Panel_Login/Button_OK".
bool isNamed(const Object& object, std::string_view path) {
  const size_t slash = path.rfind('/');
  if (object.name != path.substr(slash + 1)) return false;
  if (slash == std::string_view::npos) return true;
  for (Ref<Object> above = object.parent(); above; above = above->parent())
    if (isNamed(*above, path.substr(0, slash))) return true;
  return false;
}

std::string writtenOn(const Object& object) {
  if (const Ref<InputField> field = object.component<InputField>()) return field->text();
  const Ref<Text> text = object.component<Text>();
  return text ? text->text : "";
}

// Returns false for an object on a screen that has been created, but isn't visible yet.
bool isOnScreen(const Object& object) {
  const Ref<Object> parent = object.parent();
  return object.transform.localPosition().y < kOutOfSight && (!parent || isOnScreen(*parent));
}

// Returns the object that handles a touch on this object.
Ref<Object> listenerAt(Ref<Object> object) { return handlerOf(object, PointerEventKind::Down); }

// Returns all visible texts, for the error message if the test has waited too long.
std::string everythingToRead() {
  std::string texts;
  for (const Ref<Object>& object : inSight())
    if (const std::string text = writtenOn(*object); !text.empty()) texts += "\n  " + object->path() + ": " + text;
  return texts;
}

}  // namespace

// The packed content lies beside the test program. `pack` writes it only if content/ or `pack` itself has changed.
const fs::path& ClientTest::packedContent() {
  static const fs::path packed = [] {
    const fs::path programs = fs::canonical("/proc/self/exe").parent_path();
    const fs::path made = programs / "packed";
    const std::string pack = fmt::format("'{}' content '{}'", (programs / "pack").string(), made.string());
    if (std::system(pack.c_str()) != 0) throw Error("The content can't be packed");
    return made;
  }();
  return packed;
}

ClientTest::ClientTest(std::function<void(const std::string&)> tell, const fs::path& fight)
    : now_(std::make_shared<std::atomic<WallTime>>(wallTime)),
      service_{.answers = "content/service",
          .files = packedContent(),
          .fight = fight,
          .verification = "0badcafe",
          .keepsRequests = true,
          .tell = std::move(tell),
          .clock = [now = now_] { return now->load(); }},
      local_(std::make_unique<LocalService>(service_)) {
  replaceFile(dataFolder() / "settings/ServerPaths.json", local().clientSettings());
  followGuide(false);
}
ClientTest::~ClientTest() = default;

void ClientTest::followGuide(bool isOn) {
  followsGuide_ = isOn;
  Json config = parseJson(*readFile("content/resources/GameConfig.json"), "the configuration");
  config.as_object()["JumpOverGuide"] = !isOn;
  replaceFile(dataFolder() / "settings/GameConfig.json", writeJson(config));
}

void ClientTest::offerUpdate(int version, const std::map<std::string, std::string>& files) {
  const fs::path folder = dataFolder() / "offered";
  GameVersion::VersionManifest list;
  list.FilesData.emplace();
  for (const auto& [path, bytes] : files) {
    replaceFile(folder / path, bytes);
    list.FilesData->push_back({path, static_cast<int64_t>(bytes.size()), GenUtil::Util::Md5Util::Md5Sum(bytes)});
  }
  replaceFile(folder / "VersionManifest.txt", writeJson(TypeConverter<GameVersion::VersionManifest>::write(list)));
  replaceFile(
      folder / "VersionData.txt", writeJson(TypeConverter<GameVersion::VersionData>::write({"1.2.0", version})));
  local().add(fmt::format(R"([
    {{"when": {{"path": "*/checkAllVersion"}}, "with": {{"versCode": "{{json:{0}/VersionData.txt}}"}}}},
    {{"when": {{"path": "/files/*"}}, "folder": "{0}"}}
  ])",
      folder.string()));
}

void ClientTest::restartService() {
  service_.memory = dataFolder() / "service.json";
  service_.webPort = local().webPort();
  service_.gamePort = local().gamePort();
  local_.reset();
  local_ = std::make_unique<LocalService>(service_);
}

void ClientTest::start(const fs::path& data) {
  if (std::exchange(isRunning_, true)) restart();
  service<SharedShapeCache>() = models();
  World::current().clock.wallClock = [this, now = now_] { return *now = std::atomic_ref(wallTime).load(); };
  startClient({.data = data, .package = packedContent(), .settings = dataFolder() / "settings", .platform = platform});
}

// Returns true while the client waits for an answer or reads tables, and whenever the wait mask is shown.
bool ClientTest::isWaiting() const {
  const Ref<UIRootScript> root = KvLib::UIManager::Instance().GetUIRootScript();
  // Another thread reads the tables while frames go on.
  const bool readsTables = ExcelData::IsInit() && !ExcelData::IsLoadData();
  return readsTables || OstraHttp::HttpRequestManager::Instance().Running() > 0 || (root && root->WaitMask->IsShow());
}

// While the client waits for an answer, each frame takes more real time than the one before, up to
// `longestFrameOfWaiting`. Most answers arrive at once, but on a busy machine the service may need longer. The client's
// time-outs count game time, so they would end too early if the frames took no time.
void ClientTest::step(int frames) {
  for (; frames > 0; --frames) {
    if (!followsGuide_) battleHooks().firstBattle = {};  // the client assigns it some frames after its start
    WorldTest::frames(1, kFrame);
    if (isHasty)
      finishOpeningArchives();
    else
      letFilesOpen();
    framesOfWaiting_ = isWaiting() ? framesOfWaiting_ + 1 : 0;
    if (framesOfWaiting_ > kFramesOfAPromptAnswer) UntrustedClient::letAnswer(*local_);
    std::this_thread::sleep_for(std::chrono::milliseconds(std::min(framesOfWaiting_, longestFrameOfWaiting)));
  }
}

void ClientTest::pass(std::chrono::minutes time) {
  using enum SocketManager::SocketStatus;
  const auto isConnected = [] {
    const auto status = SocketManager::Instance().socketStatus();
    return status == Idle || status == Sending;
  };
  bool isAnswered = false;
  const Subscription hearing =
      SendHeartMessageManager::Instance().OnC2S_PINGResponse.add([&](int64_t) { isAnswered = true; });
  if (isConnected() && session().isLogin())
    SendHeartMessageManager::Instance().sendHeart();
  else if (isConnected())
    SendJsonDataToServerHelper::Instance().SendParam("C2S_PING", "", 0);
  waitUntil([&] { return isAnswered || !isConnected(); }, "the answers to all requests");
  std::atomic_ref(wallTime).store(wallTime + time);
}

void ClientTest::waitUntil(const std::function<bool()>& isSo, const std::string& what) {
  using Clock = std::chrono::steady_clock;
  const Clock::time_point end = Clock::now() + kLongestRealWait;
  for (double waited = 0; !isSo(); waited += kFrame) {
    if (waited > kLongestWait && Clock::now() > end) {
      const fs::path picture = fs::temp_directory_path() / fmt::format("waited-too-long-{}.png", getpid());
      savePicture(picture);
      throw Error("Waited too long for {}. The screen (see {}) shows:{}", what, picture.string(), everythingToRead());
    }
    step();
    if (!listens) skipTalk();
  }
}

void ClientTest::skipTalk() const {
  constexpr const char* kTalk = "Panel_Conversation";
  auto& screens = KvLib::UIManager::Instance();
  if (KvLib::GameSceneManager::Instance().Cur<BattleScene>() && screens.IsShow(kTalk)) screens.Close(kTalk);
}

Ref<Object> ClientTest::find(const std::string& thing) const {
  const std::vector<Ref<Object>> all = inSight();
  const auto last = [&](const auto& fits) {
    const auto found = std::find_if(all.rbegin(), all.rend(), [&](const Ref<Object>& each) { return fits(*each); });
    return found == all.rend() ? nullptr : *found;
  };
  if (const Ref<Object> named = last([&](const Object& object) { return isNamed(object, thing); })) return named;
  return last([&](const Object& object) { return writtenOn(object) == thing; });
}

bool ClientTest::isReached(const Object& thing) {
  const auto met = service<EventSystem>().under(Finger::middleOf(thing));
  if (met.empty()) return false;
  Object& front = met.front()->object();
  return front.isBelow(thing) || (listenerAt(&front) && listenerAt(&front) == listenerAt(const_cast<Object*>(&thing)));
}

bool ClientTest::isInReach(const std::string& thing) const {
  const Ref<Object> found = find(thing);
  return found && isReached(*found);
}

void ClientTest::waitFor(const std::string& thing) {
  const auto isThere = [&] {
    const Ref<Object> found = find(thing);
    return found && isOnScreen(*found);
  };
  waitUntil(isThere, thing);
}

vec2 ClientTest::aim(const std::function<Ref<Object>()>& find, const std::string& what) {
  vec2 place{0};
  int framesThere = 0;
  const auto standsStill = [&] {  // dialogs may still grow, and lists may still change their layout
    const Ref<Object> found = find();
    if (!found || !isReached(*found)) return false;
    const vec2 before = std::exchange(place, Finger::middleOf(*found));
    framesThere = place == before ? framesThere + 1 : 0;
    return framesThere == kFramesToAim;
  };
  waitUntil(standsStill, fmt::format("{} to be in reach", what));
  return place;
}

void ClientTest::tap(const std::string& thing) {
  Finger().click(aim(thing));
  frames(kFramesBetweenTaps, kFrame);
}

void ClientTest::tapFirst(const std::string& list, const std::string& button) {
  const auto first = [&]() -> Ref<Object> {
    const Ref<Object> shown = find(list), found = shown ? shown->child("Content/Cell/" + button) : nullptr;
    return found && found->activeInTree() ? found : nullptr;
  };
  Finger().click(aim(first, list + "/" + button));
  frames(10, 0.1f);
}

void ClientTest::enter(const std::string& field, const std::string& text) {
  tap(field);
  const Ref<InputField> input = find(field)->component<InputField>();
  if (!input || !input->isSelected()) throw Error("{} isn't a text field, or can't be selected", field);
  while (!input->text().empty()) press(Key::Backspace);
  type(text);
}

std::string ClientTest::read(const std::string& thing) {
  waitFor(thing);
  return writtenOn(*find(thing));
}

std::string ClientTest::message() {
  std::string box;
  const auto isOpen = [&] {
    for (const char* name : {"Dialog_MessageUI", "Dialog_MessageUI_01", "Dialog_Notice"})
      if (sees(name)) box = name;
    return !box.empty();
  };
  waitUntil(isOpen, "a message");
  aim(box + "/Button_OK");
  std::string said = fmt::format("{}: {}", read(box + "/Text_Title"), read(box + "/Text_Context"));
  for (const char* button : {"/Button_Cancel/Text", "/Button_OK/Text"})
    if (sees(box + button)) said += fmt::format(" [{}]", read(box + button));
  return said;
}

void ClientTest::savePicture(const fs::path& file, int width) {
  const bool isOther = service<ScreenSize>().width != width;
  const Window window("Ostra", width, 640, Window::Kind::Offscreen);
  if (isOther) step(3);  // lets the screens adapt to the new size of the window
  if (const auto picture = window.picture()) replaceFile(file, writePng(*picture));
}

}  // namespace Ostra
