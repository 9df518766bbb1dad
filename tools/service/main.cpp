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
    R"(The local service. It replaces the account centre, the file server and the game server on this computer.

  service [OPTIONS]
    --answers DIR       folder with the rows of answers; default: content/service
    --files DIR         folder with updates for download
    --memory FILE       stores accounts and cities; without it they are lost when the service ends
    --fight PROGRAM     the program `fight`, for raids on absent players
    --settings FILE     writes the client's resource "ServerPaths" for this service, with the verification text
    --verification TEXT text with which game connections must begin; default: a random text
    --web-port N, --game-port N   default: 0, any free port; the service prints both
    --quiet             prints only errors, not a line for each request
)";

}  // namespace

int main(int argc, char** argv) {
  using namespace Ostra;
  try {
    LocalService::Options options{.answers = "content/service"};
    options.verification = fmt::format("{:08x}", std::random_device()());
    options.tell = [](const std::string& line) { fmt::print("{}\n", line), std::fflush(stdout); };
    options.tellError = [](const std::string& line) { fmt::print(stderr, "{}\n", line); };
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
      if (option == kOptions.end()) throw Error("Unknown option '{}'. See --help.", name);
      if (++i == argc) throw Error("{} needs a value. See --help.", name);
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
