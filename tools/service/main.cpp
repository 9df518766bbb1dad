#include <fmt/format.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/signal_set.hpp>
#include <cstdio>
#include <functional>
#include <map>
#include <random>

#include "LocalService.h"
#include "values/Error.h"
#include "values/Json.h"
#include "world/Files.h"

namespace {

constexpr const char* kHelp =
    R"(The service that the client plays against on this machine: account centre, files, game server.

  service [OPTIONS]
    --answers DIR       the rows that say what it answers (content/service)
    --files DIR         a folder to hand out, for updates
    --memory FILE       keeps accounts and roles over restarts
    --fight PROGRAM     plays raids on cities whose players are away
    --settings FILE     writes where it is to be found, as the client's resource "ServerPaths" says it
    --verification TEXT what a game connection must begin with; a random text, told in FILE, when not given
    --web-port N, --game-port N   0, the default, takes a free one; they are printed first
    --quiet             no line for each request
)";

}  // namespace

int main(int argc, char** argv) {
  using namespace Ostra;
  try {
    LocalService::Options options{.answers = "content/service"};
    options.verification = fmt::format("{:08x}", std::random_device()());
    options.tell = [](const std::string& line) { fmt::print("{}\n", line), std::fflush(stdout); };
    std::filesystem::path settings;
    const auto port = [](const std::string& text) { return static_cast<uint16_t>(std::stoi(text)); };
    const std::map<std::string_view, std::function<void(const std::string&)>> kOptions = {
        {"--answers", [&](const std::string& value) { options.answers = value; }},
        {"--files", [&](const std::string& value) { options.files = value; }},
        {"--fight", [&](const std::string& value) { options.fight = value; }},
        {"--memory", [&](const std::string& value) { options.memory = value; }},
        {"--settings", [&](const std::string& value) { settings = value; }},
        {"--verification", [&](const std::string& value) { options.verification = value; }},
        {"--web-port", [&](const std::string& value) { options.webPort = port(value); }},
        {"--game-port", [&](const std::string& value) { options.gamePort = port(value); }},
    };
    for (int i = 1; i < argc; ++i) {
      const std::string_view name = argv[i];
      if (name == "--help") return std::fputs(kHelp, stdout), 0;
      if (name == "--quiet") {
        options.tell = nullptr;
        continue;
      }
      const auto option = kOptions.find(name);
      if (option == kOptions.end()) throw Error("There is no option {}; see --help", name);
      if (++i == argc) throw Error("{} needs a value; see --help", name);
      option->second(argv[i]);
    }

    const LocalService service(options);
    if (!settings.empty()) replaceFile(settings, service.clientSettings());
    fmt::print("{} game port {}\n", service.address(), service.gamePort());
    std::fflush(stdout);

    boost::asio::io_context waiting;
    boost::asio::signal_set signals(waiting, SIGINT, SIGTERM);
    signals.async_wait([](auto, auto) {});
    waiting.run();
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
