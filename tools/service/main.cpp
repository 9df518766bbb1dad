#include <fmt/format.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/signal_set.hpp>
#include <cstdio>

#include "LocalService.h"
#include "values/Error.h"

namespace {

constexpr const char* kHelp =
    R"(The service that the client plays against on this machine: account centre, files, game server.

  service [OPTIONS]
    --answers DIR       the rows that say what it answers (content/service)
    --files DIR         a folder to hand out, for updates
    --memory FILE       keeps accounts and roles over restarts
    --verification TEXT what a game connection must begin with (also OSTRA_VERIFICATION)
    --web-port N, --game-port N   0, the default, takes a free one; they are printed first
    --quiet             no line for each request
)";

}  // namespace

int main(int argc, char** argv) {
  try {
    Ostra::LocalService::Options options{.answers = "content/service"};
    options.tell = [](const std::string& line) { fmt::print("{}\n", line), std::fflush(stdout); };
    if (const char* text = std::getenv("OSTRA_VERIFICATION")) options.verification = text;
    for (int i = 1; i < argc; ++i) {
      const std::string_view option = argv[i];
      if (option == "--help") return std::fputs(kHelp, stdout), 0;
      if (option == "--quiet") {
        options.tell = nullptr;
        continue;
      }
      if (++i == argc) throw Ostra::Error("{} needs a value; see --help", option);
      const std::string value = argv[i];
      if (option == "--answers")
        options.answers = value;
      else if (option == "--files")
        options.files = value;
      else if (option == "--memory")
        options.memory = value;
      else if (option == "--verification")
        options.verification = value;
      else if (option == "--web-port")
        options.webPort = static_cast<uint16_t>(std::stoi(value));
      else if (option == "--game-port")
        options.gamePort = static_cast<uint16_t>(std::stoi(value));
      else
        throw Ostra::Error("There is no option {}; see --help", option);
    }
    const Ostra::LocalService service(std::move(options));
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
