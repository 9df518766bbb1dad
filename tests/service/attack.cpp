// Attacks the local service with many connections and expensive requests, for 45 seconds if no other time is given.
// Meanwhile, honest players must be served, and no confirmed change may be lost.
//
//   attack [SECONDS]
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <optional>
#include <thread>

#include "UntrustedClient.h"
#include "values/Error.h"
#include "world/Random.h"

namespace Ostra {
namespace {

using Steady = std::chrono::steady_clock;
using std::chrono::milliseconds, std::chrono::seconds;

const LocalService::Options kOptions{
    .answers = "content/service", .memory = std::filesystem::temp_directory_path() / fmt::format("attack{}", getpid())};

void expect(bool isSo, const std::string& what) {
  if (!isSo) throw Error("{}", what);
}

// A player who plays honestly. The service runs in another process.
class HonestPlayer {
public:
  HonestPlayer(uint16_t web, uint16_t game, const std::string& name) : web_(web), game_(game), name_(name) {}

  void enter() {
    const Json account = parseJson(
        UntrustedClient(web_).get("/UserServer/dwr/jsonp/UserBean/regUserNewJSON?param2=" + name_ + ":x").body, name_);
    user_ = account.at("userId").to_number<int64_t>();
    UntrustedClient(web_).get(fmt::format("/server/1/jsonp/XqUserCenterDwr/login?param0={}&param2={}",
        user_ * 10'000'000 + 1, jsonText(account.at("checkId"))));
    line_.emplace(game_);
    line_->verify("");
    line_->say("1", user_, {"M1"});
    city_ = line_->hear();
    expect(city_.at("error") == 1, name_ + " can't enter: " + writeJson(city_));
  }
  // Moves the vault to the next of four positions.
  void move() {
    const int next = (place_ + 1) % 4;
    const int64_t time =
        std::chrono::duration_cast<milliseconds>(std::chrono::system_clock::now().time_since_epoch()).count();
    line_->say("C2S_Building_Move", user_, {"5", std::to_string(5 + next)}, time, 10003);
    expect(line_->hear().at("error") == 1, "A player couldn't move the vault");
    place_ = next;
  }
  // Pays for a battle and doesn't wait for the answer.
  void fight() { line_->say("C2S_PVE_Init", user_, {"Exp_Mission_1_Small_1"}); }
  std::string purse() const {  // the values that a battle changes, as they were at the player's last login
    const Json& city = city_.at("data").at("city");
    return fmt::format(
        "{} points, {} experience", jsonText(city.at("recoverAtts").at(0).at("curPoint")), jsonText(city.at("exp")));
  }
  int64_t vaultPosition() const {  // which of the four positions the vault had at the last login: 0 to 3
    for (const Json& each : city_.at("data").at("city").at("instances").as_array())
      if (each.at("instanceId") == 10003) return each.at("pos").at("y").to_number<int64_t>() - 5;
    throw Error("The login's answer has no vault (building 10003)");
  }
  int place() const { return place_; }

private:
  const uint16_t web_, game_;
  const std::string name_;
  std::optional<UntrustedClient> line_;
  int64_t user_ = 0;
  Json city_;
  int place_ = -1;
};

// Runs the service in a separate process, which can be killed. It may open only `handles` files and connections.
class ServiceProcess {
public:
  explicit ServiceProcess(rlim_t handles) {
    int told[2];
    expect(pipe(told) == 0, "Creating a pipe to the service failed");
    process_ = fork();
    if (process_ == 0) {
      const rlimit limit{handles, handles};
      setrlimit(RLIMIT_NOFILE, &limit);
      try {
        const LocalService service(kOptions);
        const uint16_t ports[] = {service.webPort(), service.gamePort()};
        if (write(told[1], ports, sizeof ports) == sizeof ports) pause();
      } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
      }
      _exit(1);
    }
    close(told[1]);
    uint16_t ports[2];
    expect(read(told[0], ports, sizeof ports) == sizeof ports, "The service doesn't start");
    close(told[0]);
    web = ports[0], game = ports[1];
  }
  ~ServiceProcess() {
    kill(process_, SIGKILL);
    waitpid(process_, nullptr, 0);
  }
  uint16_t web = 0, game = 0;

private:
  pid_t process_ = 0;
};

// Many systems allow a program 1024 file handles, or more if it asks for them. Each client uses four.
void raiseHandleLimit() {
  rlimit handles{};
  getrlimit(RLIMIT_NOFILE, &handles);
  handles.rlim_cur = handles.rlim_max;
  setrlimit(RLIMIT_NOFILE, &handles);
}

// Opens more connections than the service has file handles, and sends nothing through them.
void openTooManyConnections() {
  const ServiceProcess service(256);
  HonestPlayer ann(service.web, service.game, "ann");
  ann.enter();
  std::vector<std::unique_ptr<UntrustedClient>> silent;
  for (int i = 0; i < 400; ++i) {
    silent.push_back(std::make_unique<UntrustedClient>(i % 2 ? service.web : service.game));
    if (i % 20 == 0) ann.move();
  }
  HonestPlayer(service.web, service.game, "bob").enter();  // a login after 400 silent connections were opened
  ann.move();
  silent.clear();
  HonestPlayer(service.web, service.game, "cid").enter();  // a login after the 400 silent connections were closed
}

// Many clients guess passwords at once. That may keep a processor busy, but players must not wait.
void guessPasswords() {
  const ServiceProcess service(1024);
  HonestPlayer ann(service.web, service.game, "ann");
  ann.enter();
  std::vector<std::thread> guessing;
  for (int i = 0; i < 20; ++i)
    guessing.emplace_back([&, i] {
      try {
        UntrustedClient(service.web)
            .get(fmt::format("/UserServer/dwr/jsonp/UserBean/regUserNewJSON?param2=guess{}:{}", i % 4, i));
      } catch (const std::exception&) {
      }
    });
  Steady::duration longest{};
  for (int i = 0; i < 50; ++i) {
    const auto begin = Steady::now();
    ann.move();
    longest = std::max(longest, Steady::now() - begin);
  }
  for (std::thread& each : guessing) each.join();
  expect(longest < milliseconds(500), "Password guesses delay the requests of players");
}

// Sends random bytes, some of them as the address of a web request.
void sendRandomBytes(Steady::time_point end) {
  const ServiceProcess service(256);
  HonestPlayer ann(service.web, service.game, "ann");
  ann.enter();
  Random chance(7);
  while (Steady::now() < end) {
    try {
      UntrustedClient client(chance.whole(0, 2) ? service.web : service.game);
      std::string bytes(static_cast<size_t>(chance.whole(1, 400)), '\0');
      for (char& byte : bytes) byte = static_cast<char>(chance.whole(0, 256));
      if (chance.whole(0, 2)) bytes = "GET /UserServer/dwr/jsonp/UserBean/" + bytes + " HTTP/1.1\r\n\r\n";
      client.send(bytes);
    } catch (const std::exception&) {  // the service closed the connection
    }
    ann.move();
  }
}

// Kills the service while it handles requests. After a restart, all confirmed changes must still exist, and the price
// of the unfinished battle must be refunded.
void killService(Steady::time_point end) {
  Random chance(11);
  int64_t last = -1;
  std::string purse;
  while (Steady::now() < end) {
    const ServiceProcess service(256);
    HonestPlayer ann(service.web, service.game, "ann");
    ann.enter();
    expect(last < 0 || ann.vaultPosition() == last, "A confirmed change was lost when the service was killed");
    expect(last < 0 || ann.purse() == purse,
        fmt::format("The restart changed the player's values from {} to {}", purse, ann.purse()));
    for (int i = chance.whole(1, 30); i > 0; --i) ann.move();
    last = ann.place();
    purse = ann.purse();
    ann.fight();
    std::this_thread::sleep_for(std::chrono::microseconds(chance.whole(0, 4000)));
  }
}

}  // namespace
}  // namespace Ostra

int main(int argc, char** argv) {
  using namespace Ostra;
  const auto begin = Steady::now();
  const seconds all(argc > 1 ? std::stoi(argv[1]) : 45);
  int result = 0;
  try {
    raiseHandleLimit();
    openTooManyConnections();
    guessPasswords();
    sendRandomBytes(begin + all / 2);
    killService(begin + all);
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    result = 1;
  }
  for (const char* const part : {"", ".lock", ".cities", ".cities-wal", ".cities-shm", ".cities.last"})
    std::filesystem::remove(kOptions.memory.string() + part);
  return result;
}
